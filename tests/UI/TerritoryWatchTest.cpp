// Battles for a fort that the player watches as videos.
#include "Classes/Data/UnitKinds.h"
#include "Classes/UI/Territory/TerritoryBattleWatchFrame.h"
#include "Classes/UI/Territory/TerritoryFormationFrame.h"
#include "Classes/UI/Territory/TerritoryRankFrame.h"
#include "tests/UI/TerritoryTest.h"

namespace {

struct TerritoryWatchTest : TerritoryTest {
    // The player's guild attacks this fort.
    TerritoryWatchTest() { hold(OnTheWay, Nobody, own); }

    // Sends the video of a battle for the fort `OnTheWay`. If `number` is 0, there is no battle yet. Of
    // several videos in one answer, only the last one is `Last`.
    enum Part { MoreFollow, Last };
    void sendVideo(uint16_t number, Part part = Last) {
        MSG_RESP_TERRITORY_WATCHEX m{};
        m.attacker = own;
        m.fort = OnTheWay;
        m.count = number > 0;
        m.last = part == Last;
        m.video.number = number;
        m.video.lineup = 1;
        m.video.attackerCount = 1;
        m.video.attackers[0].kind = MartaRye;
        m.video.attackers[0].level = 20;
        m.video.attackers[0].position = 1;
        receive(m);
    }
    void finishBattle() {
        screen->ChangeStatus(TerritoryBattleWatchFrame::Fights);
        screen->FinishAttack();
    }
    // Runs some frames, so that a battle opens if it can.
    void look() { frame(5); }

    TerritoryBattleWatchFrame* screen = TerritoryBattleWatchFrame::Instance();
};

TEST_F(TerritoryWatchTest, of_two_waiting_battles_the_newer_one_is_shown) {
    war.MyRequestTerritoryWatch(Elsewhere);
    sendVideo(1);  // for another fort than the player wants to watch
    look();
    EXPECT_NE(game->GetState(), StateTerritoryWatch);
    war.MyRequestTerritoryWatch(OnTheWay);
    sendVideo(1, MoreFollow);
    sendVideo(2);
    ASSERT_TRUE(until([this] { return screen->IsShow(); }));
    EXPECT_EQ(game->GetState(), StateTerritoryWatch);
    EXPECT_EQ(war.GetTyCurBattleVideo()->number, 2);
    finishBattle();
    EXPECT_EQ(war.GetTyCurBattleVideo(), nullptr);
    EXPECT_EQ(screen->GetStatus(), TerritoryBattleWatchFrame::WaitsForNext);
    // If the player has waited for the next battle in vain three times, the game reports this to the servers,
    // but only once.
    for (int i = 0; i < 4; ++i) war.LogWaitNextBattleTimeOver();
    EXPECT_TRUE(until([this] { return server.count(Requests::AskForWatchedFight) == 1; }));
    war.ReturnHomeFromTyBattle();
    frame(3);
    EXPECT_EQ(game->GetState(), StateMainCity);
    EXPECT_TRUE(map->IsShow());
}

TEST_F(TerritoryWatchTest, no_battle_opens_over_another_screen) {
    arrive(OwnCamp);
    war.MyRequestTerritoryWatch(OnTheWay);
    tap(map, "RankCanvas");
    sendVideo(1);
    look();
    EXPECT_TRUE(TerritoryRankFrame::Instance()->IsShow());
    tap(TerritoryRankFrame::Instance(), "CloseImg");
    sendVideo(2);
    ASSERT_TRUE(until([this] { return game->GetState() == StateTerritoryWatch; }));

    // Once the player watches, he sees each battle.
    finishBattle();
    sendVideo(3, MoreFollow);
    sendVideo(4);
    EXPECT_EQ(war.GetTyCurBattleVideo()->number, 3);
    war.ReturnHomeFromTyBattle();
    frame(3);

    // While the player edits a line-up, no battle opens either.
    war.MyRequestTerritoryWatch(OnTheWay);
    war.GotoTerritoryFormation();
    frame(3);
    sendVideo(3);
    look();
    EXPECT_EQ(game->GetState(), StateTerritory);
    TerritoryFormationFrame::Instance()->Close();
}

TEST_F(TerritoryWatchTest, no_battle_is_shown_after_the_player_has_gone_home) {
    constexpr float untilNextRequest = 11;  // seconds
    war.MyRequestTerritoryWatch(OnTheWay);
    sendVideo(0);
    tap(map, "HomeCanvas");
    frame(3);
    war.Update(untilNextRequest);
    sendVideo(1);
    look();
    EXPECT_EQ(game->GetState(), StateMainCity);
    EXPECT_FALSE(map->IsShow());
}

}  // namespace
