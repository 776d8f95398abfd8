// Closes and opens screens when the game enters a state. For everything else, features use
// FrameManager::onState.
#include <algorithm>
#include <map>
#include <utility>
#include <vector>

#include "Classes/Data/GameStates.h"
#include "Classes/Logic/BestOfThree/BestOfThree.h"
#include "Classes/Logic/GameLogic.h"
#include "Classes/Logic/Player/Entrances.h"
#include "Classes/Logic/Player/Player.h"
#include "Classes/Logic/Player/PlayerNews.h"
#include "Classes/Platform/base/Screens.h"
#include "Classes/UI/Base/FrameManager.h"
#include "Classes/UI/Base/ShadeFrame.h"

namespace {

// Screens that close in many states.
enum Closes {
    TownDisplay = 1,  // also the territory map, which takes its place
    SpellKitchen = 2,
    Shade = 4,
    Dial = 8,         // the friendship dial
    Everything = 16,  // all open screens, except short messages
    ForAMap = TownDisplay | Shade | Dial,
    ForABattle = ForAMap | SpellKitchen,
};

struct Row {
    std::vector<int> states;                   // each `E_Game_State` is in one row at most
    int closes = 0;                            // bits of `Closes`
    std::vector<const char*> alsoCloses = {};  // names of screens
    const char* opens = nullptr;               // the name of a screen
    bool showsPowerGain = false;               // shows a rise of the battle power that had to wait
};

const Row rows[] = {
    {.states = {StateAccountLogin}, .opens = "VekLoginFrame"},
    {.states = {StateLogin},
     .closes = TownDisplay,
     .alsoCloses = {"VekLoginFrame", "CreateRoleFrame"},
     .opens = "LoginFrame"},
    {.states = {StateLoading}, .closes = Everything, .opens = "LoadFrame"},
    {.states = {StateMainCity},
     .alsoCloses = {"LoadFrame", "CreateRoleFrame", "BattleFrame", "VisitFrame", "DefendsiveBattleWatchFrame",
                    "HeroBattleWatchFrame", "SandTableMonsterBattleFrame", "FlameBattleFrame",
                    "Best3BattleFrame", "ConsortiaBattleWatchFrame", "ArenaFrame", "WorldBossOneBattleFrame",
                    "MultiPveBattleFrame", "CampBattleFrame"},
     .showsPowerGain = true},
    {.states = {StateVisit}, .closes = ForABattle, .opens = "VisitFrame"},
    {.states = {StateRaid, StateRaidReplay, StateDungeon, StateGuildBoss, StateLeague, StateTeamDungeon,
                StateDungeonHard, StateTeamDefendBattle, StateWorldBossLegion, StateDungeonElite,
                StateUnchartedBoss, StateFriendBattle},
     .closes = ForABattle,
     .alsoCloses = {"LoadFrame", "TeamDefendFrame", "WorldBossTrickFrame", "WorldBossFrame",
                    "DefensiveBattleReportFrame"},
     .opens = "BattleFrame"},
    {.states = {StateCoopRoom},
     .closes = ForABattle,
     .alsoCloses = {"LoadFrame", "MultiBattleFrame", "InviteMultiPveFrame"},
     .opens = "MultiPveBattleFrame"},
    {.states = {StateArena, StateRacingSetup, StateArenaReplay, StateFriendRacing}, .closes = ForAMap},
    {.states = {StateUpdate}, .alsoCloses = {"VekLoginFrame", "LoadFrame"}, .opens = "UpdateFrame"},
    {.states = {StateDefence}, .closes = Everything, .opens = "DefendsiveBattleWatchFrame"},
    {.states = {StateLayoutEdit}, .closes = ForABattle, .opens = "EditFrame"},
    {.states = {StateHeroInvasion}, .closes = Everything, .opens = "HeroBattleWatchFrame"},
    {.states = {StateFlame}, .closes = ForAMap, .alsoCloses = {"FlameFrame"}},
    {.states = {StateSandTableMonster, StateSandTablePlayer, StateSandTableBoss},
     .closes = ForABattle,
     .alsoCloses = {"STMainFrame", "SandTableMonsterFrame", "ST_BossFrame"},
     .opens = "SandTableMonsterBattleFrame"},
    {.states = {StateSandTable},
     .closes = ForAMap,
     .alsoCloses = {"STMainFrame", "ST_BossFrame", "SandTableMonsterBattleFrame"},
     .showsPowerGain = true},
    {.states = {StateTeamDefend}, .closes = TownDisplay | Dial},
    {.states = {StateBestOfThree},
     .closes = ForABattle,
     .alsoCloses = {"Best3RacingFrame", "Best3TeamFrame"},
     .opens = "Best3BattleFrame"},
    {.states = {StateGuildBattle}, .closes = ForABattle, .opens = "ConsortiaBattleWatchFrame"},
    {.states = {StateTerritory},
     .closes = ForAMap,
     .alsoCloses = {"CD_MainFrame"},
     .opens = "TerritoryFormationFrame"},
    {.states = {StateTerritoryWatch},
     .closes = ForAMap,
     .alsoCloses = {"CD_MainFrame"},
     .opens = "TerritoryBattleWatchFrame"},
    {.states = {StateWorldBossMap},
     .closes = ForAMap,
     .alsoCloses = {"WorldBossFrame"},
     .opens = "WorldBossOneBattleFrame"},
    {.states = {StateGuildDomain}, .closes = ForAMap},
    {.states = {StateChampionship},
     .closes = ForAMap,
     .alsoCloses = {"HeroChampionshipFrame"},
     .opens = "HeroChampionshipBattleFrame"},
    {.states = {StateChampionshipLineup}, .closes = ForAMap, .opens = "HeroChampionshipEditFrame"},
    {.states = {StateUnchartedMonster},
     .alsoCloses = {"UNC_MainFrame"},
     .opens = "SandTableMonsterBattleFrame"},
    {.states = {StateUnchartedMap},
     .closes = ForAMap,
     .alsoCloses = {"BattleFrame", "SandTableMonsterBattleFrame"}},
    {.states = {StateCampDungeon, StateCampBoss},
     .closes = ForAMap,
     .alsoCloses = {"CampBossFrame", "CampBossTeamFrame", "CampDungeonFrame"},
     .opens = "CampBattleFrame"},
    {.states = {StateGuildDefend}, .closes = Everything, .opens = "CD_GuildDefendBattleFrame"},
};

const Row* rowOf(int state) {
    for (const Row& row : rows)
        if (std::ranges::count(row.states, state)) return &row;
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

void FrameManager::SetGameState(int state) {
    const Row* row = rowOf(state);
    if (row) {
        const auto closes = [row](Closes what) { return (row->closes & what) != 0; };
        if (closes(Everything)) CloseAllFrame();
        if (closes(TownDisplay))
            for (const char* name : {"GameFrame", "TerritoryFrame"}) Screens::close(name, false);
        if (closes(SpellKitchen)) Screens::close("PropRoomFrame", true);
        if (closes(Shade)) ShadeFrame::Instance()->Close();
        if (closes(Dial)) Screens::close("FrdLoveDialFrame", false);
        for (const char* name : row->alsoCloses) Screens::close(name, false);
        if (state == StateMainCity) {
            Screens::show("GameFrame");  // even if it is shown, since its data may be old
            headUpDisplay("GameFrame")->RefreshTipBtn(false);
        }
        if (row->opens && !Screens::isShown(row->opens)) Screens::show(row->opens);
        // If the gain can't be shown now, it is stored again.
        int& gain = GetMainPlayer()->pendingBattlePower;
        if (row->showsPowerGain && gain > 0) PlayerNews::battlePowerAdded(std::exchange(gain, 0));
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
