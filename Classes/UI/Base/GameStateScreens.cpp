// Which screens close and open when the game enters a state. Features add what needs more than a name through
// FrameManager::onState.
#include "Classes/UI/Base/GameStateScreens.h"

#include "Classes/Logic/BestOfThree/BestOfThree.h"
#include "Classes/Logic/GameLogic.h"
#include "Classes/Logic/Player/Player.h"
#include "Classes/Platform/base/Screens.h"
#include "Classes/UI/Base/FrameManager.h"
#include "Classes/UI/Base/ShadeFrame.h"
#include "Classes/UI/Common/BattlePowerAddFrame.h"

namespace {

enum Flags {
    CityDisplay = 1,  // the main city's display leaves
    PropRoom = 2,     // and the spell kitchen
    Shade = 4,
    Dial = 8,        // the friendship dial
    CloseAll = 16,   // every window
    PowerGain = 32,  // a rise of the battle power that waited is shown now
    Common = CityDisplay | PropRoom | Shade | Dial,
    Apart = CityDisplay | Shade | Dial,
};

struct Row {
    std::vector<int> states;
    int flags = 0;
    std::vector<const char*> leave;  // the rest of what closes
    const char* show = nullptr;
};

const Row rows[] = {
    {{1}, 0, {}, "VekLoginFrame"},
    {{2}, CityDisplay, {"VekLoginFrame", "CreateRoleFrame"}, "LoginFrame"},
    {{3}, CloseAll, {}, "LoadFrame"},
    {{4},
     PowerGain,
     {"LoadFrame", "CreateRoleFrame", "BattleFrame", "VisitFrame", "DefendsiveBattleWatchFrame",
      "HeroBattleWatchFrame", "SandTableMonsterBattleFrame", "FlameBattleFrame", "Best3BattleFrame",
      "ConsortiaBattleWatchFrame", "ArenaFrame", "WorldBossOneBattleFrame", "MultiPveBattleFrame",
      "CampBattleFrame"}},
    {{6}, Common, {}, "VisitFrame"},
    {{7, 8, 9, 10, 21, 23, 27, 32, 39, 43, 45, 50},
     Common,
     {"LoadFrame", "TeamDefendFrame", "WorldBossTrickFrame", "WorldBossFrame", "DefensiveBattleReportFrame"},
     "BattleFrame"},
    {{47}, Common, {"LoadFrame", "MultiBattleFrame", "InviteMultiPveFrame"}, "MultiPveBattleFrame"},
    {{11, 12, 13, 18}, Apart},
    {{15}, 0, {"VekLoginFrame", "LoadFrame"}, "UpdateFrame"},
    {{17}, Common | CloseAll, {}, "DefendsiveBattleWatchFrame"},
    {{19}, Common, {}, "EditFrame"},
    {{20},
     Common | CloseAll,
     {"ConsortiaWelfareHouseFrame", "HeroBattleFrame", "EventHelpFrame"},
     "HeroBattleWatchFrame"},
    {{22}, Apart, {"FlameFrame"}},
    {{24, 26, 28},
     Common,
     {"STMainFrame", "SandTableMonsterFrame", "ST_BossFrame"},
     "SandTableMonsterBattleFrame"},
    {{25}, Apart | PowerGain, {"STMainFrame", "ST_BossFrame", "SandTableMonsterBattleFrame"}},
    {{29}, CityDisplay | Dial},
    {{33}, Common, {"Best3RacingFrame", "Best3TeamFrame"}, "Best3BattleFrame"},
    {{34}, Common, {}, "ConsortiaBattleWatchFrame"},
    {{35}, Apart, {"TerritoryFrame", "CD_MainFrame"}, "TerritoryFormationFrame"},
    {{36}, Apart, {"TerritoryFrame", "CD_MainFrame"}, "TerritoryBattleWatchFrame"},
    {{38}, Apart, {"WorldBossFrame"}, "WorldBossOneBattleFrame"},
    {{40}, Apart},
    {{41}, Apart, {"HeroChampionshipFrame"}, "HeroChampionshipBattleFrame"},
    {{42}, Apart, {}, "HeroChampionshipEditFrame"},
    {{44}, 0, {"UNC_MainFrame"}, "SandTableMonsterBattleFrame"},
    {{46}, Apart, {"BattleFrame", "SandTableMonsterBattleFrame"}},
    {{48, 51}, Apart, {"CampBossFrame", "CampBossTeamFrame", "CampDungeonFrame"}, "CampBattleFrame"},
    {{52}, CloseAll, {}, "CD_GuildDefendBattleFrame"},
};

// Row n is how the battle screen looks in state n.
constexpr auto looks = [] {
    std::array<BattleLook, game_states::table.size()> all;
    all.fill(BattleLook());  // with all{}, g++ 12 forgets the defaults of rows that are changed below
    const auto heroesAlone = [](BattleLook& look) {
        look.ownStores = look.damage = look.robs = look.soldiers = false;
    };
    const auto watched = [](BattleLook& look, EnemyShown enemy) {
        look.beginsAtOnce = true;
        look.ownStores = look.damage = false;
        look.enemy = enemy;
    };

    all[StateRaid].advises = all[StateFriendBattle].advises = true;
    for (int dungeon : {StateDungeon, StateDungeonHard, StateDungeonElite}) {
        all[size_t(dungeon)].defeatCosts = false;
        all[size_t(dungeon)].advises = true;
        all[size_t(dungeon)].home = "DungenMainFrame";
    }
    all[StateDefence].home = "DefensiveBattleFrame";
    BattleLook& replay = all[StateRaidReplay];
    replay.fast = true;
    replay.ownStores = false;
    replay.enemy = EnemyShown::Nothing;
    replay.home = "EmailFrame";

    BattleLook& league = all[StateLeague];
    league.ownStores = league.soldiers = league.defeatCosts = false;
    league.enemy = EnemyShown::Prize;
    league.spells = SpellsShown::None;
    league.freshHeroes = league.advises = true;

    BattleLook& guildBoss = all[StateGuildBoss];
    heroesAlone(guildBoss);
    guildBoss.enemy = EnemyShown::Nothing;
    guildBoss.spells = SpellsShown::Guild;
    guildBoss.home = "ConsortiaBossFrame";

    BattleLook& guilds = all[StateGuildBattle];
    guilds.ownStores = guilds.robs = guilds.defeatCosts = false;
    guilds.enemy = EnemyShown::Name;
    guilds.spells = SpellsShown::None;

    BattleLook& legion = all[StateWorldBossLegion];
    heroesAlone(legion);
    legion.enemy = EnemyShown::Nothing;
    legion.spells = SpellsShown::WorldBoss;
    legion.freshHeroes = legion.reported = true;

    BattleLook& moorBoss = all[StateUnchartedBoss];
    heroesAlone(moorBoss);
    moorBoss.fast = moorBoss.bosses = true;
    moorBoss.enemy = EnemyShown::Name;
    moorBoss.spells = SpellsShown::None;

    for (int camp : {StateCampDungeon, StateCampBoss}) {
        BattleLook& look = all[size_t(camp)];
        heroesAlone(look);
        look.enemy = EnemyShown::Nothing;
        look.spells = SpellsShown::None;
        look.bosses = camp == StateCampBoss;
    }

    watched(all[StateTeamDungeon], EnemyShown::Name);
    watched(all[StateTeamDefendBattle], EnemyShown::Name);
    watched(all[StateCoopRoom], EnemyShown::Nothing);
    all[StateTeamDungeon].bosses = true;

    BattleLook& friendly = all[StateFriendBattle];
    friendly.ownStores = false;
    friendly.enemy = EnemyShown::Name;

    for (int state : {StateDefence, StateHeroInvasion, StateTeamDungeon, StateTeamDefendBattle,
                      StateSandTableBoss, StateWorldBossBattle})
        all[size_t(state)].fast = true;
    return all;
}();

const Row* rowOf(int state) {
    for (const Row& row : rows)
        if (std::find(row.states.begin(), row.states.end(), state) != row.states.end()) return &row;
    return nullptr;
}

enum { MainCity = 4, Visit = 6, Raid = 7, League = 21, Best3 = 33, FriendBattle = 50 };

// By the entrance through which a visit or raid began.
const std::map<int, std::vector<const char*>> entrances = {
    {1, {"EmailFrame"}},
    {2, {"RankFrame"}},
    {4, {"MyConsortiaFrame"}},
    {5, {"DefensiveBattleFrame"}},
    {7, {"HeroBattleFrame"}},
    {8, {"LeagueFrame"}},
    {13, {"CampDungeonFrame", "CampRankFrame"}},
    {14, {"InvitationNotifysFrame"}},
};

}  // namespace

const BattleLook& battleLook(int state) {
    return looks[state > 0 && state < int(looks.size()) ? size_t(state) : size_t(StateRaid)];
}

void FrameManager::SetGameState(int state) {
    const Row* row = rowOf(state);
    if (row) {
        auto has = [row](int flag) { return (row->flags & flag) != 0; };
        if (has(CloseAll)) CloseAllFrame();
        if (has(CityDisplay)) Screens::close("GameFrame", false);
        if (has(PropRoom)) Screens::close("PropRoomFrame", true);
        if (has(Shade)) ShadeFrame::Instance()->Close();
        if (has(Dial)) Screens::close("FrdLoveDialFrame", false);
        for (const char* name : row->leave) Screens::close(name, false);
        if (state == MainCity) {
            Screens::show("GameFrame");
            headUpDisplay("GameFrame")->RefreshTipBtn(false);
        }
        if (row->show && !Screens::isShown(row->show)) Screens::show(row->show);
        int gain = GetMainPlayer()->pendingBattlePower;
        if (has(PowerGain) && gain > 0) BattlePowerAddFrame::Instance()->SetBattlePower(gain);
    }
    if (auto own = m_onState.find(state); own != m_onState.end()) own->second();
    if (state == MainCity) returnToCity();
}

// Back from elsewhere, the player finds the screen again from which he left.
void FrameManager::returnToCity() {
    switch (GameLogic::Instance()->GetPreviousState()) {
        case Visit:
        case Raid:
        case FriendBattle: {
            auto screens = entrances.find(GetMainPlayer()->entrance);
            if (screens != entrances.end())
                for (const char* name : screens->second) Screens::showAgain(name);
            break;
        }
        case League: Screens::show("LeagueFrame"); break;
        case Best3: BestOfThree::Instance()->GoToBest3Racing(); break;
        default: break;
    }
}
