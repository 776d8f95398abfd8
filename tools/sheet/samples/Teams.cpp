// Modes in which several players fight together, or a player has several teams.
#include <set>

#include "Classes/Battle/kernel/SceneBattleProcessor.h"
#include "Classes/Data/Heroes.h"
#include "Classes/Data/RewardKinds.h"
#include "Classes/Logic/BestOfThree/BestOfThree.h"
#include "Classes/Logic/Championship/Player_HeroChampionship.h"
#include "Classes/Logic/Coop/CoopBattle.h"
#include "Classes/Logic/Coop/CoopLineup.h"
#include "Classes/Logic/Coop/CoopRoom.h"
#include "Classes/Logic/GameLogic.h"
#include "Classes/Logic/HeroTeams/CHeroTeamMgr.h"
#include "Classes/Logic/LocalData/UserLocalData.h"
#include "Classes/Logic/Object/Building.h"
#include "Classes/Logic/Player/Player.h"
#include "Classes/Logic/TeamDefend/GuardTown.h"
#include "Classes/Logic/TeamDefend/TeamDefend.h"
#include "Classes/Logic/TeamDungeon/TeamDungeon.h"
#include "Classes/Net/Messages.h"
#include "Classes/Net/NetCenter/BestOfThreeMessages.h"
#include "Classes/Net/NetCenter/TeamDungeonMessages.h"
#include "Classes/Platform/base/Screens.h"
#include "Classes/UI/BestOfThree/Best3BattleReportFrame.h"
#include "Classes/UI/Championship/HeroChampionshipEditFrame.h"
#include "Classes/UI/Coop/InviteMultiPveFrame.h"
#include "Classes/UI/Coop/MultiPveBattleFrame.h"
#include "Classes/UI/Coop/MultiPveReportFrame.h"
#include "Classes/UI/Guide/GuideSteps.h"
#include "Classes/UI/TeamDefend/TeamDefendFrame.h"
#include "Classes/UI/TeamDungeon/TeamDungeonBattleReportFrame.h"
#include "Classes/UI/TeamDungeon/TeamDungeonFrame.h"
#include "tools/sheet/ModeSteps.h"
#include "tools/sheet/Play.h"
#include "tools/sheet/samples/All.h"

namespace {

constexpr uint16_t FirstDungeon = 1001, FirstDefence = 2001;  // ids of stages

// Opens the line-up of the championship, with three heroes and a talent for the first one.
void layOutChampionship() {
    RequestHeroChampionshipInfo();
    until([] { return playerChampionship->IsHeroChampionshipOpen(); });
    playerChampionship->GotoEdit();
    HeroChampionshipEditFrame* editor = HeroChampionshipEditFrame::Instance();
    until([=] { return editor->IsShow(); });
    steps::lineUpChampionship();
    editor->equip(HeroChampionshipEditFrame::Talents, 0);
    editor->tapEntry(HeroChampionshipEditFrame::Talents, 0);
}

// Chooses the player's first heroes for team dungeons.
void gatherTeam() {
    HeroLineups teams{};
    size_t cell = 0;
    for (auto [id, hero] : GetMainPlayer()->GetHeroList())
        if (hero->GetHeroInfo() && !hero->GetHeroInfo()->UnFight && cell < 5) teams[0][cell++] = int32_t(id);
    CHeroTeamMgr::Instance()->UpdateTeam(TeamInDungeon, teams, false);
    CHeroTeamMgr::Instance()->SetTeamDungeonTeam(1);
}

// Starts the battle of a team room, and runs it for ten seconds.
void fightTogether(void (*ready)(), E_Game_State battle) {
    ready();
    until([=] { return GameLogic::Instance()->GetState() == battle; });
    waitFor(10);
}

// Waits for the end of the battle. It can't be ended early, since the server simulates it, too, and must have
// the same result.
void seeReport() {
    until([] { return TeamDungeonBattleReportFrame::Instance()->IsShow(); });
    waitFor(7);
}

// Opens best of three, with a hero on each card.
void lineUpThree() {
    BestOfThree* season = BestOfThree::Instance();
    season->GoToBest3Racing();
    until([=] { return season->GetBest3EmptyLineup() >= 0; }, 300);
    Best3Lineups teams{};
    std::set<int> families;  // heroes of the same family can't fight together
    for (auto [id, hero] : GetMainPlayer()->GetHeroList()) {
        const T_HeroInfo* kind = hero->GetHeroInfo();
        if (families.size() == teams.size() || !kind || kind->UnFight) continue;
        if (!families.insert(kind->Mark).second) continue;
        Best3Lineup& team = teams[families.size() - 1];
        team.count = 1;
        team.heroes[0].id = uint8_t(id);
        team.heroes[0].position = 5;
    }
    season->SetBest3Lineup(teams, true);
    until([=] { return season->info.rank != 0; }, 300);
    Screens::close("Best3TeamFrame", false);
    Screens::show("Best3RacingFrame");
}

}  // namespace

Samples teamsSamples() {
    return {
        {"MultiPveReportFrame", [] { MultiPveReportFrame::Instance()->ShowResult(); }},
        {"HeroChampionshipEditFrame", layOutChampionship},
        {"HeroChampionshipBattleFrame",
         [] {
             layOutChampionship();
             HeroChampionshipEditFrame::Instance()->SaveTeam();
             playerChampionship->ReturnHome();
             playerChampionship->AttackChampionshipBattle();
             until([] { return GameLogic::Instance()->GetState() == StateChampionship; });
             waitFor(12);
         }},
        {"Best3RacingFrame", lineUpThree},
        {"Best3BattleReportFrame",
         [] {
             Best3BattleReportFrame::Instance()->Show(120, 604, {{}, {1, 0, 1}, 0, 14, 20});
         }},
        {"TeamDungeonFrame", [] { gatherTeam(), TeamDungeonFrame::Instance()->Show(); }},
        {"TeamDungeonBattleReportFrame",
         [] {
             MSG_RESP_ROOM_RESULT won{2630};
             won.won = 1;
             won.stage = FirstDungeon;
             TeamDungeonBattleReportFrame::Instance()->Show(won, ReportDungeon);
         }},
    };
}

Pages teamsPages() {
    return {
        {"Best3RacingFrame",
         {"ranking", [] { guide::press("Best3RacingFrame", "CanvasMain.CanvsTop.CanvasLeft.Ranklist")(); }}},
        {"Best3RacingFrame",
         {"levels",
          [] {
              guide::press("Best3RacingFrame", "BackImg")(),
                  guide::press("Best3RacingFrame", "CanvasMain.CanvsTop.CanvasRight.LvlCanvs")();
          }}},
        {"TeamDungeonFrame",
         {"room",
          [] {
              playerTeamDungeon->enter(FirstDungeon, AnyRoom::OwnRoom);
              until([] { return playerTeamDungeon->room() != 0; });
              for (int64_t user = 2001; user < 2008; ++user) TeamDungeonFrame::Instance()->Invite(user);
              until([] { return playerTeamDungeon->members().size() > 1; });
          }}},
        {"TeamDungeonFrame",
         {"line-up",
          [] {
              RequesetRoomPlayerLineup(playerTeamDungeon->seats()[1]);
              until([] { return playerTeamDungeon->memberLineup().userId != 0; });
          }}},
        {"TeamDungeonFrame",
         {"battle", [] { fightTogether(RequestTeamDungeonRoomReady, StateTeamDungeon); }}},
        {"TeamDungeonFrame", {"report", seeReport}},
        {"TeamDefendFrame",
         {"plan",
          [] {
              TeamDefendFrame::Instance()->ChangeTab(DefendEditor);
              until([] { return !GuardTown::Instance()->GetHeroList().empty(); });
              steps::layHouses();
              TeamDefendFrame::Instance()->editor().refreshKinds();
          }}},
        {"TeamDefendFrame",
         {"house",
          [] { TeamDefendFrame::Instance()->SetSelBuilding(GuardTown::Instance()->GetBuilding(1)); }}},
        {"TeamDefendFrame",
         {"room",
          [] {
              GuardTown::Instance()->SaveMap();
              TeamDefendFrame::Instance()->ChangeTab(DefendLobby);
              playerTeamDefend->enter(FirstDefence, AnyRoom::OwnRoom);
              until([] { return playerTeamDefend->room() != 0; });
              for (int64_t user = 2001; user < 2008; ++user) TeamDefendFrame::Instance()->Invite(user);
              until([] { return playerTeamDefend->members().size() > 1; });
          }}},
        {"TeamDefendFrame",
         {"battle", [] { fightTogether(RequestTeamDefendRoomReady, StateTeamDefendBattle); }}},
        {"TeamDefendFrame", {"report", seeReport}},
        {"MultiBattleFrame",
         {"room",
          [] {
              HeroIds& heroes = UserLocalData::Instance()->heroes(LocalCoop);
              heroes.clear();
              for (auto [id, hero] : GetMainPlayer()->GetHeroList())
                  if (heroes.size() < CoopTeam::Heroes && !hero->GetHeroInfo()->UnFight)
                      heroes.push_back(int32_t(id));
              MultiPve_RequestCreateRoom(CoopLineup::team());
              until([] { return InviteMultiPveFrame::Instance()->IsShow(); });
              MultiPve_RequestInviteFriend(coopRoom->id, 2005, 0, false);
              until([] { return coopRoom->mayStart(); });
          }}},
        {"MultiBattleFrame",
         {"battle",
          [] {
              MultiPve_RequestRoomBattleReady(true);
              until([] { return CoopBattle::Instance()->releasedFrame() > 0; });
              for (int i = 0; i < 5; ++i) {
                  battle::Point at = SceneBattleProcessor::Instance()->region.stage.GetMapPositionByCell(
                      15 + 8 * i, 5, true);
                  MultiPveBattleFrame::Instance()->Deploy(at);
                  waitFor(2);
              }
          }}},
        {"MultiBattleFrame",
         {"report",
          [] {
              MSG_RESP_MPVE_REWARD_LIST prizes{.count = 6};
              for (uint8_t i = 0; i < 6; ++i)
                  prizes.rewards[i] = {uint16_t(i + 1), uint16_t(101 + i), RewardItem, i == 0};
              MSG_RESP_MPVE_BATTLE_END end{.rounds = CoopRounds};
              Messages::dispatch(Message(prizes));
              Messages::dispatch(Message(end));
              until([] { return MultiPveReportFrame::Instance()->IsShow(); });
              frames(60);
          }}},
    };
}
