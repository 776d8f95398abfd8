// The battle of a team in a dungeon, and its reward boxes.
#include "Classes/Data/GameStates.h"
#include "Classes/Data/Modes.h"
#include "Classes/Logic/Dungeons/DungePlayer.h"
#include "Classes/Logic/GameStateMgr.h"
#include "Classes/Net/NetCenter/HeroesMessages.h"
#include "Classes/Net/NetCenter/PetsMessages.h"
#include "Classes/UI/Battle/BattleFrame.h"
#include "Classes/UI/TeamDungeon/TeamDungeonBattleReportFrame.h"
#include "Classes/Widgets/D_Canvas.h"
#include "Classes/Widgets/D_ListBox.h"
#include "server/Purse.h"
#include "server/Raid.h"
#include "server/ServerBattle.h"
#include "tests/UI/TeamDungeonTest.h"

namespace {

struct TeamDungeonBattleTest : TeamDungeonTest {
    bool isInReport(const std::string& path) const {
        return report->layout()->GetControl(path)->IsVisibleEx();
    }
    // Runs the battle until its report is shown, which can take longer than `until` waits.
    bool endsWithReport() {
        for (int i = 0; i < 3 && !report->IsShow(); ++i) until([this] { return report->IsShow(); });
        return report->IsShow();
    }

    TeamDungeonBattleReportFrame* report = TeamDungeonBattleReportFrame::Instance();
    BattleFrame* battle = BattleFrame::Instance();
};

TEST_F(TeamDungeonBattleTest, a_team_wins_a_dungeon_and_opens_its_reward_boxes) {
    const std::string back = lobby + "BtnLastDungeonGroup";
    if (isShown(screen, back)) tap(screen, back);
    seconds(2);
    openRoom();
    EXPECT_TRUE(rooms->isLeader());
    EXPECT_TRUE(screen->InviteEnable());
    for (int i = 0; i < 3; ++i) screen->Invite(Neighbour + i);
    tap(screen, bottom + "ConsortiaInviteCanvs");
    untilMembers(TeamSize);
    EXPECT_GT(rooms->members().size(), 1u);

    const int tries = player->GetTeamDungeonEnterNum();
    const uint16_t stage = rooms->stage()->Id;
    // The battle of the team begins even if another request of the player is unanswered.
    server.answer(Requests::RaidTown, [](const auto&) {});
    player->AttackPlayer(Neighbour);
    EXPECT_TRUE(player->GetBattleRequest());
    tap(screen, bottom + "BeginBattleCanvs");
    ASSERT_TRUE(until([this] { return game->GetState() == StateTeamDungeon; }));
    EXPECT_EQ(player->GetTeamDungeonEnterNum(), tries - 1);
    EXPECT_EQ(battle->GetStatus(), BattleRuns);
    ASSERT_FALSE(DungePlayer::Instance()->GetHeroList().empty());
    for (auto [id, defender] : DungePlayer::Instance()->GetHeroList())
        EXPECT_TRUE(defender->GetNode()) << "nobody sees who strikes";

    // In the strip of heroes, a hero who dies gets a mark.
    auto* first =
        control<D_ListBox>(battle, "CanvasSoldier.ListBoxSoldier")->Data(0)->Find<D_Canvas>("ItemCanvas");
    player->BattleLosingHero(uint16_t(first->getTag()));
    EXPECT_TRUE(first->Find("ImgDead")->IsVisibleEx());

    server.account().get<sample::Raid>().percent = 100;
    battle->RequestFinishBattle();
    ASSERT_TRUE(until([this] { return report->IsShow(); }));
    // The reward for a first victory has to be taken first. The boxes are shown after the server's answer.
    EXPECT_TRUE(isInReport("Pane.RewardCanvas.FirstRewardCanvas"));
    tap(report, "ButtonCa.ExitBtn");
    ASSERT_TRUE(until([this] { return isInReport("Pane.RewardCanvas.CanvasItem_1"); }));
    EXPECT_FALSE(isInReport("ButtonCa.ExitBtn"));
    EXPECT_TRUE(isInReport("Pick"));
    constexpr int untilABoxOpensByItself = 5;  // seconds
    for (int second = 0; second < untilABoxOpensByItself; ++second) report->Update(1);
    EXPECT_FALSE(isInReport("Pick"));
    EXPECT_TRUE(isInReport("ButtonCa.DoubleBtn"));

    const int claims = server.count(Requests::ClaimTeamPrize);
    frame(30);  // a pause, since quick taps are ignored
    tap(report, "ButtonCa.ExitBtn");
    ASSERT_TRUE(until([this] { return game->GetState() == StateMainCity; }));
    until([&] { return server.count(Requests::ClaimTeamPrize) > claims; });
    EXPECT_EQ(server.count(Requests::ClaimTeamPrize), claims + 1);
    EXPECT_TRUE(screen->IsShow());
    EXPECT_TRUE(isShown(screen, "DungeonSelectCanvas"));
    EXPECT_FALSE(rooms->firstRewardWaits(stage));
}

// A team's victory and reward depend on the servers' simulation.
TEST_F(TeamDungeonBattleTest, game_and_server_compute_the_same_fight) {
    constexpr int untilPetAndGuardianHaveCome = 200, untilTheTownIsBack = 10;  // frames
    constexpr uint16_t pet = 40001;
    constexpr uint8_t hero = 1, anyRace = 1;
    sample::Account& me = server.account();
    RequestPetPossessionHero(pet, hero);
    RequestProtectorActivate(anyRace);
    frame(untilPetAndGuardianHaveCome);
    for (uint16_t stage : {1001, 1002, 1004, 2002}) {
        SCOPED_TRACE(stage);
        sample::TeamRoom& room = sample::openRoom(me, sample::TeamDungeons, stage);
        for (int neighbour : {1, 5, 9})
            sample::joinRoom(server.world, room, sample::FirstSimulated + neighbour);
        ASSERT_TRUE(untilMembers(TeamSize));
        RequestTeamDungeonRoomReady();
        ASSERT_TRUE(until([this] { return game->GetState() == StateTeamDungeon; }));
        const std::shared_ptr<sample::ServerBattle> again = me.get<sample::Raid>().simulation;
        ASSERT_TRUE(again);
        ASSERT_TRUE(endsWithReport());
        EXPECT_TRUE(again->checksumsMatch());
        EXPECT_EQ(me.get<sample::Raid>().percent, battle->damage());
        EXPECT_EQ(me.get<sample::Purse>()[sample::Coins], player->GetMoney());
        report->Close();
        GameStateMgr::Instance()->PopGameState(StateTeamDungeon);
        frame(untilTheTownIsBack);
    }
}

TEST_F(TeamDungeonBattleTest, after_a_refused_first_reward_the_report_can_be_closed) {
    MSG_RESP_ROOM_RESULT result{2630};
    result.won = result.isFirst = 1;
    result.stage = FirstStage;
    receive(result);  // for a battle that the player has left
    EXPECT_FALSE(report->IsShow());
    game->SetGameState(StateTeamDungeon);
    receive(result);
    tap(report, "ButtonCa.ExitBtn");
    EXPECT_TRUE(until([this] { return server.count(Requests::ClaimTeamPrize) == 1; }));
    frame(5);  // the servers know of no victory, and refuse the reward
    EXPECT_TRUE(report->IsShow());
    tap(report, "ButtonCa.ExitBtn");
    EXPECT_FALSE(report->IsShow());
    EXPECT_EQ(server.count(Requests::ClaimTeamPrize), 1);
}

}  // namespace
