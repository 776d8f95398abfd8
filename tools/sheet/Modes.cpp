#include "tools/sheet/Modes.h"

#include "Classes/Battle/BattleHub.h"
#include "Classes/Data/Heroes.h"
#include "Classes/Logic/Camp/CampTeams.h"
#include "Classes/Logic/Championship/Player_HeroChampionship.h"
#include "Classes/Logic/GameLogic.h"
#include "Classes/Logic/Guild/Guild.h"
#include "Classes/Logic/GuildBattle/GuildBattle.h"
#include "Classes/Logic/HeroTeams/CHeroTeamMgr.h"
#include "Classes/Logic/LocalData/UserLocalData.h"
#include "Classes/Logic/Player/Own.h"
#include "Classes/Logic/Uncharted/UnchartedPlayer.h"
#include "Classes/Logic/WorldBoss/WorldBossMgr.h"
#include "Classes/Logic/scene/ArenaScene.h"
#include "Classes/Logic/scene/SceneManager.h"
#include "Classes/Net/NetCenter/CoopMessages.h"
#include "Classes/Platform/base/Screens.h"
#include "Classes/Platform/base/Shortcuts.h"
#include "Classes/UI/Base/FrameManager.h"
#include "Classes/UI/Guide/GuideSteps.h"
#include "Classes/UI/Racing/ArenaFrame.h"
#include "engine/scene/Keys.h"
#include "tools/sheet/ModeSteps.h"
#include "tools/sheet/Play.h"
#include "tools/sheet/Samples.h"

using namespace engine;
using namespace steps;

namespace {

// Numbers of shortcuts, by their rows in Shortcuts.cpp.
constexpr int NightsDoor = 31371, SandTableDoor = 31744, TeamDungeonDoor = 34593, TeamDefendDoor = 34594,
              InvasionTicket = 57, ContestGreen = 8;

int state() { return GameLogic::Instance()->GetState(); }

// If a guide is shown, taps where it points, since nothing else can be done meanwhile. Returns whether there
// was one.
bool listens() {
    bool isTold = false;
    for (int guide = 0; guide < int(Guide::Count); ++guide)
        isTold = isTold || Screens::isShown(Guides::screenName(Guide(guide)));
    if (!isTold) return false;
    tapWhereGuided();
    return true;
}

HeroIds fighters(size_t most) {
    HeroIds heroes;
    for (const auto& [id, hero] : ownHeroes())
        if (heroes.size() < most && hero->GetHeroInfo() && !hero->GetHeroInfo()->UnFight)
            heroes.push_back(int32_t(id));
    return heroes;
}

// --- Playing a mode, and returning to the town

// Puts heroes on the squares of the Contest Green, and starts the race.
void startRace() {
    auto* arena = ArenaFrame::Instance();
    const auto* green = SceneManager::GetInstance()->FindScene<ArenaScene>(SceneKind::Arena);
    if (arena->status() != ArenaFrame::AttackIsPlaced || !green) return;
    for (int cell = 0; cell < 60; ++cell) {
        const CellTypeInfo* square = green->GetCellTypeInfoByCamp(MapSide::Left, cell);
        if (!square || !pressRow("ArenaFrame", "CanvasHero.ListBoxHero", "CanvasItem")()) continue;
        arena->SendHero(green->GetMapLayer()->grid().GetMapPositionByCell(MainArea, square->x, square->y,
                                                                          CellPoint::Centre),
                        square);
    }
    press("ArenaFrame", "CanvasTop.CanvasStart")();
}

D_Control* find(Node* node, const std::string& name) {
    if (!node->isVisible()) return nullptr;
    if (auto* control = dynamic_cast<D_Control*>(node);
        control && control->GetName() == name && canBeTouched(control))
        return control;
    for (Node* child : std::vector(node->children()))
        if (D_Control* found = find(child, name)) return found;
    return nullptr;
}
// The exit button of the screen that was opened last, of those that have one.
D_Control* exit() {
    static const std::vector<std::string> names = {
        "ExitBtn",    "CanvasReportExit", "BtnReturnHome", "FailBtnReturnHome", "BtnExit",
        "HomeBtn",    "HomeCanvas",       "BtnEndBattle",  "BtnBattleEnd",      "CanvasExit",
        "CanvasBack", "BtnClose",         "CloseImg"};
    std::vector<BaseFrame*> shown = FrameManager::Instance()->GetShownFrames();
    for (auto screen = shown.rbegin(); screen != shown.rend(); ++screen)
        if ((*screen)->IsShow() && (*screen)->layout())
            for (const std::string& name : names)
                if (D_Control* way = find((*screen)->layout()->GetRoot(), name)) return way;
    return nullptr;
}

}  // namespace

namespace modes {

void prepare() {
    until([] { return !fighters(1).empty(); });
    constexpr size_t many = 15;
    UserLocalData* choices = UserLocalData::Instance();
    const HeroIds heroes = fighters(many);
    LocalData_Racing& races = choices->GetRacingHeroInfo();
    races.first = races.second = fighters(5);
    choices->heroGroups(LocalCampDungeon) = {heroes, {}, {}};
    for (int32_t id : heroes)
        if (CampTeams::mayFaceBoss(*ownHero(uint32_t(id)))) choices->heroes(LocalCampBoss).push_back(id);
    choices->heroGroups(LocalUnchartedBoss) = {heroes, {}, {}};
    choices->heroes(LocalLeague) = heroes;
    choices->heroes(LocalGuildBoss) = heroes;
    choices->heroes(LocalWorldBoss) = fighters(WorldBossMgr::MostHeroes);
    choices->heroes(LocalCoop) = fighters(CoopTeam::Heroes);
    HeroLineups teams{};
    size_t cell = 0;
    for (int32_t id : fighters(5)) teams[0][cell++] = id;
    for (EType_Team kind : {TeamInDungeon, TeamUncharted})
        CHeroTeamMgr::Instance()->UpdateTeam(kind, teams, false);
    CHeroTeamMgr::Instance()->SetTeamDungeonTeam(1);
    until([] { return Guild::record().guildId != GuildNotKnownYet; });
    if (Guild::isMember()) return;
    foundGuild();
    until([] { return Guild::isMember(); });
}

void deploy() {
    if (state() == StateArena) return startRace();
    const NormalMap* map = SceneManager::GetInstance()->GetCurMap();
    if (!map || gameState(state()).battle != BattleKind::Scene) return;
    for (BattleScreen* screen : BattleHub::get().screens) {
        if (screen->GetStatus() != BattlePrepares && screen->GetStatus() != BattleRuns) continue;
        for (int cell = 4; cell < 80; cell += 6) {
            const Point place = map->grid().GetMapPositionByCell(MainArea, cell, 78, CellPoint::Centre);
            battle::Point at{place.x, place.y};
            if (screen->Deploy(at)) return;
        }
    }
}

bool hasBegun() { return state() != StateArena || BattleHub::get().arenaFights(); }

bool answer() { return press("AlertFrame", "CanvasMain.SubMitCanvas")(); }

bool hasReached(int wanted) {
    answer();
    return state() == wanted;
}

bool goHome() {
    const auto isHome = [] {
        return state() == StateMainCity && !Screens::isShown("InterludeFrame") &&
               !FrameManager::Instance()->GetCurPopFrame() && !exit();
    };
    constexpr int most = 200;
    int quiet = 0;
    for (int i = 0; i < most && quiet < 3; ++i) {
        quiet = isHome() ? quiet + 1 : 0;
        if (listens() || answer() || press("InterludeFrame", "CanvasBack")() ||
            press("InterludeFrame", "CanvasMultiPveBack")()) {
            quiet = 0;
        } else if (!quiet) {
            if (D_Control* way = exit())
                guide::press([=] { return way; })();
            else
                hostKey(KeyDispatcher::Back);
        }
        for (int n = 0; n < 10; ++n) {
            frames(2);
            rest(Pause);
        }
    }
    return quiet;
}

const std::vector<Mode>& all() {
    static const std::vector<Mode> modes = {
        {"visit",
         StateVisit,
         {press("GameFrame", "CanvasShop.EmailCanvas"),
          pressRow("EmailFrame", "EMailCanvss.CanvasMain.BattleListBox", "ItemCanvas.CenterCanvas"),
          press("EmailFrame", "EMailCanvss.CanvasMenu.CanvasVisit")}},
        {"revenge",
         StateRaid,
         {press("GameFrame", "CanvasShop.EmailCanvas"),
          pressRow("EmailFrame", "EMailCanvss.CanvasMain.BattleListBox", "ItemCanvas.CenterCanvas"),
          press("EmailFrame", "EMailCanvss.CanvasMenu.CanvasAttack")}},
        {"raid",
         StateRaid,
         {press("GameFrame", "AttackCanvas.AttackImg"),
          press("GameFrame", "ShowAttackMoreBtnCanvas.AttackCanvas")}},
        {"replay",
         StateRaidReplay,
         {press("GameFrame", "CanvasShop.EmailCanvas"),
          pressRow("EmailFrame", "EMailCanvss.CanvasMain.BattleListBox", "ItemCanvas.ImgPlay")}},
        {"dungeon", StateDungeon, toDungeon("CanvasTab_1")},
        {"hard dungeon", StateDungeonHard, toDungeon("CanvasTab_2")},
        {"hardest dungeon", StateDungeonElite, toDungeon("CanvasTab_3")},
        {"league",
         StateLeague,
         {menu("LeagueCanvas"), press("LeagueFrame", "CanvsMain.CanvasPage_1.ButtomCanvas.SelectHero"),
          press("LeagueFrame", "CanvsMain.CanvasPage_1_2.CanvsTop.CanvasRight.CanvasStart")}},
        {"friend",
         StateFriendBattle,
         {open("InvitationNotifysFrame", 0), press("InvitationNotifysFrame", "CanvasTab_2"),
          pressRow("InvitationNotifysFrame", "CanvasFriend.ListBox", "ItemCanvas"),
          press("InvitationNotifysFrame", "PersonMenu.Canvas_2")}},
        {"race",
         StateArena,
         {go(From::HouseMain, ContestGreen),
          pressRow("RacingFrame", "CanvasMain.CanvasEnemy.ListBoxEnemy", "CanvasItem"),
          pressRow("RacingFrame", "CanvasMain.CanvasEnemy.ListBoxEnemy", "CanvasItem")}},
        {"race replay",
         StateArenaReplay,
         {go(From::HouseMain, ContestGreen), press("RacingFrame", "CanvasMain.CanvsTop.Tab_2"),
          pressRow("RacingFrame", "CanvasMain.CanvsTop.TabCanvas_2.ListBoxReport", "CanvasItem.ImgPlay")}},
        {"race set-up",
         StateRacingSetup,
         {go(From::HouseMain, ContestGreen), press("RacingFrame", "CanvasMain.CanvasRight.CanvasSet"),
          press("RacingSetting", "CanvasTab_2"),
          press("RacingSetting", "CanvsMain.CanvasPage_2.CanvasStart")}},
        {"defence",
         StateDefence,
         {go(From::Help, NightsDoor), press("DefensiveBattleFrame", "CanvsMain.CanvasPage_1.ButtonStart")}},
        {"hero invasion",
         StateHeroInvasion,
         {go(From::Bag, InvasionTicket),
          pressRow("HeroBattleFrame", "CanvsMain.CanvasPageHero.ListBoxBattleHero", "CanvasItem"),
          press("HeroBattleFrame", "CanvsMain.CanvasPage_1.ButtonStart")}},
        {"layout editor",
         StateLayoutEdit,
         {press("GameFrame", "ShowHiddenBtn"), press("GameFrame", "HiddenBtnCanvas.EditHomeCanvas")}},
        {"camp floor",
         StateCampDungeon,
         {go(From::House, BtnCampDungeon), press("CampDungeonFrame", "AttackBtn")}},
        {"camp boss",
         StateCampBoss,
         {go(From::House, BtnCampDungeon), press("CampDungeonFrame", "BossBtn"),
          press("CampBossFrame", "InfoCanvs.BottomCanvs.Challenge")}},
        {"best of three",
         StateBestOfThree,
         {go(From::House, BtnBest3), lineUpThree,
          pressRow("Best3RacingFrame", "CanvasMain.CanvasEnemy.ListBoxEnemy", "CanvasItem"),
          press("Best3TeamFrame", "OrderCanvas.BtnCanvas.BtnAttack")}},
        {"championship line-up",
         StateChampionshipLineup,
         {menu("ChampionshipCanvas"), [] { return playerChampionship->IsHeroChampionshipOpen(); },
          press("HeroChampionshipFrame", "CanvasMain.BtnFormation"), lineUpChampionship,
          press("HeroChampionshipEditFrame", "CanvasCenter.CanvasSave")}},
        {"championship",
         StateChampionship,
         {menu("ChampionshipCanvas"), press("HeroChampionshipFrame", "CanvasMain.BtnBattle")}},
        {"together",
         StateCoopRoom,
         {menu("MultiPveCanvas"), press("MultiBattleFrame", "CanvsMain.CanvasPageReward.CanvasAutoMatch")}},
        {"team dungeon",
         StateTeamDungeon,
         {go(From::Help, TeamDungeonDoor),
          press("TeamDungeonFrame", "DungeonSelectCanvas.BottomCanvs.CreateCanvs"),
          press("TeamDungeonFrame", "RoomCanvas.BottomCanvs.BeginBattleCanvs")}},
        {"team defend editor",
         StateTeamDefendGuard,
         {go(From::Help, TeamDefendDoor),
          press("TeamDefendFrame", "LobbyCanvas.DungeonSelectCanvas.BottomCanvs.HeroTeamCanvs")}},
        {"team defend",
         StateTeamDefendBattle,
         {go(From::Help, TeamDefendDoor), planDefence,
          press("TeamDefendFrame", "LobbyCanvas.DungeonSelectCanvas.BottomCanvs.CreateCanvs"),
          press("TeamDefendFrame", "RoomCanvas.BottomCanvs.BeginBattleCanvs")}},
        {"sand table", StateSandTable, {go(From::Help, SandTableDoor)}},
        {"sand table monster",
         StateSandTableMonster,
         {go(From::Help, SandTableDoor), [] { return meetAtTable(SandTableField::Monster); },
          [] {
              // The hero may be at the monster already.
              return Screens::isShown("SandTableMonsterFrame") ||
                     press("STMainFrame", "ButtomCanvas.AttackBtn")();
          },
          press("SandTableMonsterFrame", "BtnCanvas.BtnAttack")}},
        {"sand table player",
         StateSandTablePlayer,
         {go(From::Help, SandTableDoor), [] { return meetAtTable(SandTableField::Shared); },
          press("STMainFrame", "ButtomCanvas.AttackBtn")}},
        {"sand table boss",
         StateSandTableBoss,
         {go(From::Help, SandTableDoor), press("STMainFrame", "CanvasBoss"),
          press("ST_BossFrame", "CanvasMain.InfoCanvs.CanvasEnter"),
          pressRow("ST_BossFrame", "CanvsMember.MemberListBox", "ItemCanvs.CheckCanvs"),
          press("ST_BossFrame", "CanvsMember.PageCanvs.ChallengeCanvs.ChallengeBtn")}},
        {"uncharted lands", StateUnchartedMap, {menu("UnchartedCanvas")}},
        {"uncharted monster",
         StateUnchartedMonster,
         {menu("UnchartedCanvas"), [] { return meetOnMoor(UnchartedField::Monster); },
          [] {
              return Screens::isShown("UNC_MonsterFrame") ||
                     press("UNC_MainFrame", "ButtomCanvas.AttackBtn")();
          },
          press("UNC_MonsterFrame", "BtnCanvas.BtnAttack")}},
        {"uncharted boss",
         StateUnchartedBoss,
         {menu("UnchartedCanvas"), [] { return meetOnMoor(UnchartedField::Boss); },
          press("UNC_BossFrame", "CanvasPage_Main.InfoRight.BtnAttack")}},
        {"world boss",
         StateWorldBossMap,
         {menu("WorldBossCanvas"), press("WorldBossFrame", "BossCanvas.CanvasBossActivity2"),
          press("WorldBossActivityOneFrame", "BtnChallenge")}},
        {"world boss battle",
         StateWorldBossBattle,
         {menu("WorldBossCanvas"), press("WorldBossFrame", "BossCanvas.CanvasBossActivity2"),
          press("WorldBossActivityOneFrame", "BtnChallenge"),
          press("WorldBossOneBattleFrame", "EditCanvas.BtnAttr")}},
        {"world boss leader",
         StateWorldBossLegion,
         {menu("WorldBossCanvas"), press("WorldBossFrame", "BossCanvas.CanvasBossActivity4"),
          press("WorldBossActivityLeaderFrame", "CanvasPage_Main.InfoRight.SelectHero"),
          press("WorldBossActivityLeaderFrame", "CanvasPage_Hero.CanvasStart")},
         8,
         true},
        {"guild hill", StateGuildDomain, {go(From::House, BtnGuildDomain)}},
        {"guild defence",
         StateGuildDefend,
         {go(From::House, BtnGuildDomain), open("CD_GuildDefendFrame", 0), fightAtNight}},
        {"guild boss",
         StateGuildBoss,
         {open("ConsortiaActivityFrame", 1), press("ConsortiaActivityFrame", "DetailCanvas.CanvasEnter"),
          wakeBoss, pressRow("ConsortiaBossFrame", "BossListBox_1", "ItemCanvas.CanvasTime.CanvasEnter")}},
        {"flame",
         StateFlame,
         {open("ConsortiaActivityFrame", 2), press("ConsortiaActivityFrame", "DetailCanvas.CanvasEnter"),
          press("FlameFrame", "CanvasTab_3"),
          pressRow("FlameFrame", "DefendListCanvas.DefendListBox", "ItemCanvas.DefendCanvs"),
          pressRow("FlameFrame", "InfoCanvas.HeroListBox", "HeroCanvs"),
          press("FlameFrame", "InfoCanvas.CanvasBegin")}},
        {"guild battle",
         StateGuildBattle,
         {open("ConsortiaActivityFrame", 3), press("ConsortiaActivityFrame", "DetailCanvas.CanvasEnter"),
          [] { return playerGuildBattle->IsConsortiaBattleValid(); },
          press("ConsortiaBattleFrame", "CanvasMain.CanvasItem_1"),
          press("ConsortiaBattleFrame", "CanvasMain.CanvasItem_1"),
          press("ConsortiaBattleMemberFrame", "CanvasItem1"),
          press("ConsortiaBattleMemberFrame", "BtnChallenge")}},
        {"territory",
         StateTerritory,
         {open("ConsortiaActivityFrame", 4), press("ConsortiaActivityFrame", "DetailCanvas.CanvasEnter"),
          press("TerritoryFrame", "TeamCanvas"), lineUpForts}},
        {"territory watch",
         StateTerritoryWatch,
         {open("ConsortiaActivityFrame", 4), press("ConsortiaActivityFrame", "DetailCanvas.CanvasEnter"),
          [] { return until(watchFort, 2 * Patience, Pause); }}},  // there are two roads to march
    };
    return modes;
}

}  // namespace modes
