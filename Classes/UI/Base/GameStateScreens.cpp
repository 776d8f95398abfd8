// Closes and opens screens when the game enters a state. For everything else, features use
// FrameManager::onState.
#include "Classes/UI/Base/GameStateScreens.h"

#include "Classes/Logic/BestOfThree/BestOfThree.h"
#include "Classes/Logic/GameLogic.h"
#include "Classes/Logic/Player/Entrances.h"
#include "Classes/Logic/Player/Player.h"
#include "Classes/Logic/Player/PlayerNews.h"
#include "Classes/Platform/base/Screens.h"
#include "Classes/UI/Base/FrameManager.h"
#include "Classes/UI/Base/ShadeFrame.h"

namespace {

enum Flags {
    CityDisplay = 1,  // closes the main city's screen
    PropRoom = 2,     // closes the spell kitchen
    Shade = 4,
    Dial = 8,        // closes the friendship dial
    CloseAll = 16,   // closes the open screens, except short messages
    PowerGain = 32,  // shows a rise of the battle power that had to wait
    Common = CityDisplay | PropRoom | Shade | Dial,
    Apart = CityDisplay | Shade | Dial,
};

struct Row {
    std::vector<int> states;
    int flags = 0;
    std::vector<const char*> leave;  // other screens that close
    const char* show = nullptr;
};

const Row rows[] = {
    {{StateAccountLogin}, 0, {}, "VekLoginFrame"},
    {{StateLogin}, CityDisplay, {"VekLoginFrame", "CreateRoleFrame"}, "LoginFrame"},
    {{StateLoading}, CloseAll, {}, "LoadFrame"},
    {{StateMainCity},
     PowerGain,
     {"LoadFrame", "CreateRoleFrame", "BattleFrame", "VisitFrame", "DefendsiveBattleWatchFrame",
      "HeroBattleWatchFrame", "SandTableMonsterBattleFrame", "FlameBattleFrame", "Best3BattleFrame",
      "ConsortiaBattleWatchFrame", "ArenaFrame", "WorldBossOneBattleFrame", "MultiPveBattleFrame",
      "CampBattleFrame"}},
    {{StateVisit}, Common, {}, "VisitFrame"},
    {{StateRaid, StateRaidReplay, StateDungeon, StateGuildBoss, StateLeague, StateTeamDungeon,
      StateDungeonHard, StateTeamDefendBattle, StateWorldBossLegion, StateDungeonElite, StateUnchartedBoss,
      StateFriendBattle},
     Common,
     {"LoadFrame", "TeamDefendFrame", "WorldBossTrickFrame", "WorldBossFrame", "DefensiveBattleReportFrame"},
     "BattleFrame"},
    {{StateCoopRoom},
     Common,
     {"LoadFrame", "MultiBattleFrame", "InviteMultiPveFrame"},
     "MultiPveBattleFrame"},
    {{StateArena, StateRacingSetup, StateArenaReplay, StateFriendRacing}, Apart},
    {{StateUpdate}, 0, {"VekLoginFrame", "LoadFrame"}, "UpdateFrame"},
    {{StateDefence}, Common | CloseAll, {}, "DefendsiveBattleWatchFrame"},
    {{StateLayoutEdit}, Common, {}, "EditFrame"},
    {{StateHeroInvasion},
     Common | CloseAll,
     {"ConsortiaWelfareHouseFrame", "HeroBattleFrame", "EventHelpFrame"},
     "HeroBattleWatchFrame"},
    {{StateFlame}, Apart, {"FlameFrame"}},
    {{StateSandTableMonster, StateSandTablePlayer, StateSandTableBoss},
     Common,
     {"STMainFrame", "SandTableMonsterFrame", "ST_BossFrame"},
     "SandTableMonsterBattleFrame"},
    {{StateSandTable}, Apart | PowerGain, {"STMainFrame", "ST_BossFrame", "SandTableMonsterBattleFrame"}},
    {{StateTeamDefend}, CityDisplay | Dial},
    {{StateBestOfThree}, Common, {"Best3RacingFrame", "Best3TeamFrame"}, "Best3BattleFrame"},
    {{StateGuildBattle}, Common, {}, "ConsortiaBattleWatchFrame"},
    {{StateTerritory}, Apart, {"TerritoryFrame", "CD_MainFrame"}, "TerritoryFormationFrame"},
    {{StateTerritoryWatch}, Apart, {"TerritoryFrame", "CD_MainFrame"}, "TerritoryBattleWatchFrame"},
    {{StateWorldBossMap}, Apart, {"WorldBossFrame"}, "WorldBossOneBattleFrame"},
    {{StateGuildDomain}, Apart},
    {{StateChampionship}, Apart, {"HeroChampionshipFrame"}, "HeroChampionshipBattleFrame"},
    {{StateChampionshipLineup}, Apart, {}, "HeroChampionshipEditFrame"},
    {{StateUnchartedMonster}, 0, {"UNC_MainFrame"}, "SandTableMonsterBattleFrame"},
    {{StateUnchartedMap}, Apart, {"BattleFrame", "SandTableMonsterBattleFrame"}},
    {{StateCampDungeon, StateCampBoss},
     Apart,
     {"CampBossFrame", "CampBossTeamFrame", "CampDungeonFrame"},
     "CampBattleFrame"},
    {{StateGuildDefend}, CloseAll, {}, "CD_GuildDefendBattleFrame"},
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

// The screens that open after a visit or raid, by the entrance through which it began. If it began elsewhere,
// such as in the chat, no screen opens.
const std::map<int, std::vector<const char*>> entrances = {
    {EntranceMail, {"EmailFrame"}},
    {EntranceRanks, {"RankFrame"}},
    {EntranceGuild, {"MyConsortiaFrame"}},
    {EntranceDefence, {"DefensiveBattleFrame"}},
    {EntranceInvasion, {"HeroBattleFrame"}},
    {EntranceLeague, {"LeagueFrame"}},
    {EntranceCamp, {"CampDungeonFrame", "CampRankFrame"}},
    {EntranceFriends, {"InvitationNotifysFrame"}},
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
        if (state == StateMainCity) {
            Screens::show("GameFrame");
            headUpDisplay("GameFrame")->RefreshTipBtn(false);
        }
        if (row->show && !Screens::isShown(row->show)) Screens::show(row->show);
        int& gain = GetMainPlayer()->pendingBattlePower;
        // If a guide runs, the gain is stored again.
        if (has(PowerGain) && gain > 0) PlayerNews::battlePowerAdded(std::exchange(gain, 0));
    }
    if (auto own = m_onState.find(state); own != m_onState.end()) own->second();
    if (state == StateMainCity) returnToCity();
}

// Opens the screens again from which the player had left the town.
void FrameManager::returnToCity() {
    switch (GameLogic::Instance()->GetPreviousState()) {
        case StateVisit:
        case StateRaid:
        case StateFriendBattle: {
            auto screens = entrances.find(GetMainPlayer()->entrance);
            if (screens != entrances.end())
                for (const char* name : screens->second) Screens::showAgain(name);
            break;
        }
        case StateLeague: Screens::show("LeagueFrame"); break;
        case StateBestOfThree: BestOfThree::Instance()->GoToBest3Racing(); break;
        default: break;
    }
}
