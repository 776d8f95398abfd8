// How soldiers are trained: the queues of the drill yards.
#include "Classes/Data/UnitKinds.h"
#include "Classes/Logic/Object/Building.h"
#include "Classes/Logic/Object/INode.h"
#include "Classes/Logic/Object/Soldier.h"
#include "Classes/Logic/Town/Training.h"
#include "Classes/Net/BaseRecords.h"
#include "Classes/Net/NetCenter/TownMessages.h"
#include "Classes/Net/NetMessage.h"
#include "Classes/Net/SoldierRecords.h"
#include "Classes/UI/Barracks/BarracksFrame.h"
#include "Classes/Widgets/D_ListBox.h"
#include "server/Barracks.h"
#include "tests/support/GameTest.h"

namespace {

// Numbers of messages.
enum : uint16_t { Listed = 1401, Queued = 1404, Cancelled = 1406, Trained = 1407, Upgraded = 1413 };

struct TrainingTest : GameTest {
    TrainingTest() {
        enterMainCity();
        for (auto [id, building] : player->GetBuildingList())
            if (building->isA(HouseKind::DrillYard)) yard = id;
        until([this] { return player->GetTrainedSoldiers().count(yard); });
        // Removes all Pebblers, so that there is room.
        while (player->AddTrainedSoldiers(yard, Pebbler, -1)) continue;
    }
    // Lets the game handle the server's answer about `yard`.
    void answer(MSG_RESP_SOLDIER m) {
        m.barracks = yard;
        receive(m);
    }
    const BuildSoldier& first() { return playerTraining->GetBuildSoldierList(yard)->front(); }
    int trainedPanheads() { return player->GetTrainedSoldiers().at(yard).at(Panhead); }

    int yard = 0;  // the last drill yard of the town
};

TEST_F(TrainingTest, a_queue_waits_for_the_server_after_each_soldier) {
    Training& training = *playerTraining;
    answer({.head = {Queued}, .soldier = Panhead, .count = 1});
    const int each = first().each;
    ASSERT_GT(each, 0);
    // Nothing changes, since the count is missing.
    answer({.head = {Queued}, .soldier = Panhead, .seconds = 3 * each});
    EXPECT_EQ(first().seconds, 0);
    answer({.head = {Queued}, .soldier = Panhead, .seconds = 3 * each, .count = 2});
    EXPECT_EQ(first().seconds, 3 * each);

    training.update(float(each) / 2);
    EXPECT_EQ(first().seconds, 2.5f * float(each));
    // One of three soldiers is cancelled. The first one stays half trained.
    answer({.head = {Cancelled}, .soldier = Panhead});
    EXPECT_EQ(first().count, 2);
    EXPECT_NEAR(first().seconds, 1.5f * float(each), 1);
    training.update(1000);
    EXPECT_EQ(first().seconds, each);

    const int before = trainedPanheads();
    answer({.head = {Trained}, .soldier = Panhead});
    EXPECT_EQ(trainedPanheads(), before + 1);
    EXPECT_EQ(first().count, 1);
    answer({.head = {Trained}, .soldier = Panhead});
    EXPECT_FALSE(training.GetBuildSoldierList(yard));
    answer({.head = {Cancelled}, .soldier = Panhead});  // without a queue there is nothing to cancel
}

TEST_F(TrainingTest, training_stops_while_the_drill_yard_is_full) {
    answer({.head = {Queued}, .soldier = Panhead, .seconds = 100, .count = 2});
    while (playerTraining->CheckSoldierSpace(yard, Panhead)) player->AddTrainedSoldiers(yard, Panhead, 1);
    const float before = first().seconds;
    playerTraining->update(5);
    EXPECT_EQ(first().seconds, before);
    EXPECT_FALSE(playerTraining->CheckSpeedSoldier(yard));
}

TEST_F(TrainingTest, the_number_of_soldiers_around_a_drill_yard_is_limited) {
    MSG_RESP_SOLDIERINFO many{.head = {Listed}, .barracks = uint16_t(yard), .last = 1};
    many.userId = player->GetUserId();
    many.count = 2;
    many.soldiers[0] = {Panhead, UINT16_MAX};
    many.soldiers[1] = {BigLadle, UINT16_MAX};
    receive(many);
    const size_t figures = player->GetSoldiersList(yard).size();
    EXPECT_GT(figures, 0u);
    EXPECT_LT(figures, 500u);
}

TEST_F(TrainingTest, soldiers_keep_their_places_when_their_kind_is_upgraded) {
    const Soldier* figure = player->GetSoldiersList(yard).front();
    const auto soldier = uint16_t(figure->GetBaseID());
    const engine::Point place = figure->GetNode()->getPosition();
    const int level = player->GetSoldierLevel(soldier);
    receive(MSG_RESP_UPGRADESOLDIER{.head = {Upgraded}, .soldier = soldier});
    EXPECT_EQ(player->GetSoldierLevel(soldier), level + 1);
    ASSERT_EQ(player->GetSoldiersList(yard).front(), figure);
    EXPECT_EQ(figure->GetNode()->getPosition(), place);
}

TEST_F(TrainingTest, cancelling_a_soldier_refunds_his_price) {
    auto* screen = BarracksFrame::Instance();
    screen->Show(yard);
    const int dew = player->GetCrystal();
    screen->_createSoldierClick(Panhead);
    ASSERT_TRUE(until([this] { return playerTraining->GetBuildSoldierList(yard); }));
    auto* queue = control<D_ListBox>(screen, "CanvasMain.CanvasTop.CanvasPro.ListBoxPro");
    EXPECT_EQ(queue->Count(), 1);
    EXPECT_LT(player->GetCrystal(), dew);
    tap(queue->Data(0)->Find("ItemCanvas"));
    ASSERT_TRUE(until([this] { return !playerTraining->GetBuildSoldierList(yard); }));
    EXPECT_EQ(queue->Count(), 0);
    EXPECT_EQ(player->GetCrystal(), dew);
    screen->Close();
}

TEST_F(TrainingTest, taps_without_a_connection_order_no_soldiers) {
    auto* screen = BarracksFrame::Instance();
    screen->Show(yard);
    server.hangUp();
    ASSERT_TRUE(until([] { return g_GameSrvConnetState == LinkLost; }));
    for (int taps = 0; taps < 4; ++taps) screen->_createSoldierClick(Panhead);
    ASSERT_TRUE(until([] { return g_GameSrvConnetState == LinkUp; }));
    frame(30);
    EXPECT_TRUE(server.account().get<sample::Barracks>().recruits.empty());
    screen->Close();
}

TEST_F(TrainingTest, a_soldier_is_ready_sooner_if_one_before_him_is_cancelled) {
    const auto queued = [this] {
        const auto* queue = playerTraining->GetBuildSoldierList(yard);
        return queue ? queue->size() : 0;
    };
    for (const int soldier : {Panhead, Pebbler}) playerTraining->CreatSoldier(yard, soldier, false, 1);
    ASSERT_TRUE(until([&] { return queued() == 2; }));
    playerTraining->CancelSoldier(yard, Panhead);
    ASSERT_TRUE(until([&] { return queued() == 1; }));
    const auto& recruits = server.account().get<sample::Barracks>().recruits;
    EXPECT_NEAR(sample::secondsUntil(recruits.back().ends), first().seconds, 1);
}

TEST_F(TrainingTest, the_drill_yard_lists_and_explains_all_soldiers) {
    auto* screen = BarracksFrame::Instance();
    screen->Show(yard);
    constexpr int kinds = 8;
    EXPECT_EQ(control<D_ListBox>(screen, "CanvasMain.CanvasSoldier.ListBoxSoldier")->Count(), kinds);
    screen->ShowSoldier(BigLadle);
    EXPECT_EQ(textOf(screen, "CanvasInfo.CanvasLeft.NameLabel"), "Big Ladle");
    tap(screen, "CanvasInfo.CanvasAttackRatio.ImageAttackRatio_2");
    EXPECT_THAT(textOf(screen, "CanvasPop.Label"), testing::EndsWith("against wings"));
    screen->Close();
}

}  // namespace
