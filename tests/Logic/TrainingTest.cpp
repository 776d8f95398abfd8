// How soldiers are trained: the queues of the drill yards.
#include "Classes/Data/UnitKinds.h"
#include "Classes/Logic/Object/Building.h"
#include "Classes/Logic/Object/INode.h"
#include "Classes/Logic/Object/Soldier.h"
#include "Classes/Logic/Town/Training.h"
#include "Classes/Net/BaseRecords.h"
#include "Classes/Net/NetCenter/TownMessages.h"
#include "Classes/Net/SoldierRecords.h"
#include "Classes/UI/Barracks/BarracksFrame.h"
#include "Classes/Widgets/D_ListBox.h"
#include "tests/support/GameTest.h"

namespace {

enum : uint16_t { Queued = 1404, Cancelled = 1406, Trained = 1407 };  // numbers of messages

struct TrainingTest : GameTest {
    TrainingTest() {
        enterMainCity();
        for (auto [id, building] : player->GetBuildingList())
            if (building->isA(HouseKind::DrillYard)) yard = id;
        until([this] { return player->GetTrainedSoldiers().count(yard); });
        // Removes all Pebblers, so that there is room.
        constexpr int pebblers = 12;
        for (int i = 0; i < pebblers; ++i) player->AddTrainedSoldiers(yard, Pebbler, -1);
    }
    void answer(Number<MSG_RESP_SOLDIER> id, int soldier, int seconds = 0, int count = 0) {
        auto m = blank<MSG_RESP_SOLDIER>(id);
        m.barracks = yard;
        m.soldier = soldier;
        m.seconds = seconds;
        m.count = uint8_t(count);
        receive(m);
    }
    const BuildSoldier& first() { return playerTraining->GetBuildSoldierList(yard)->front(); }

    int yard = 0;
};

TEST_F(TrainingTest, a_queue_waits_for_the_server_after_each_soldier) {
    Training& training = *playerTraining;
    answer(Queued, Panhead, 0, 1);
    const int each = first().each;
    ASSERT_GT(each, 0);
    answer(Queued, Panhead, 3 * each);  // a count of 0 changes nothing
    EXPECT_EQ(first().seconds, 0);
    answer(Queued, Panhead, 3 * each, 2);
    EXPECT_EQ(first().seconds, 3 * each);

    training.update(float(each) / 2);
    EXPECT_EQ(first().seconds, 2.5f * float(each));
    answer(Cancelled, Panhead);  // cancels one of three soldiers; the first one stays half trained
    EXPECT_EQ(first().count, 2);
    EXPECT_NEAR(first().seconds, 1.5f * float(each), 1);
    training.update(1000);
    EXPECT_EQ(first().seconds, each);

    const int there = player->GetTrainedSoldiers().at(yard).at(Panhead);
    answer(Trained, Panhead);
    EXPECT_EQ(player->GetTrainedSoldiers().at(yard).at(Panhead), there + 1);
    EXPECT_EQ(first().count, 1);
    answer(Trained, Panhead);
    EXPECT_FALSE(training.GetBuildSoldierList(yard));
    answer(Cancelled, Panhead);
}

TEST_F(TrainingTest, training_stops_while_the_drill_yard_is_full) {
    answer(Queued, Panhead, 100, 2);
    while (playerTraining->CheckSoldierSpace(yard, Panhead)) player->AddTrainedSoldiers(yard, Panhead, 1);
    const float before = first().seconds;
    playerTraining->update(5);
    EXPECT_EQ(first().seconds, before);
    EXPECT_FALSE(playerTraining->CheckSpeedSoldier(yard));
}

TEST_F(TrainingTest, the_number_of_soldiers_around_a_drill_yard_is_limited) {
    MSG_RESP_SOLDIERINFO many{.head = {1401}, .barracks = uint16_t(yard), .last = 1};
    many.userId = player->GetUserId();
    many.count = 2;
    many.soldiers[0] = {Panhead, UINT16_MAX};
    many.soldiers[1] = {BigLadle, UINT16_MAX};
    receive(many);
    EXPECT_GT(player->GetSoldiersList(yard).size(), 0u);
    EXPECT_LT(player->GetSoldiersList(yard).size(), 500u);
}

TEST_F(TrainingTest, soldiers_keep_their_places_when_their_kind_is_upgraded) {
    const Soldier* figure = player->GetSoldiersList(yard).front();
    const auto soldier = uint16_t(figure->GetBaseID());
    const engine::Point place = figure->GetNode()->getPosition();
    const int level = player->GetSoldierLevel(soldier);
    receive(MSG_RESP_UPGRADESOLDIER{.head = {1413}, .soldier = soldier});
    EXPECT_EQ(player->GetSoldierLevel(soldier), level + 1);
    ASSERT_EQ(player->GetSoldiersList(yard).front(), figure);
    EXPECT_EQ(figure->GetNode()->getPosition(), place);
}

TEST_F(TrainingTest, cancelling_a_soldier_refunds_his_price) {
    auto* screen = BarracksFrame::Instance();
    screen->Show(yard);
    auto* cards = control<D_ListBox>(screen, "CanvasMain.CanvasSoldier.ListBoxSoldier");
    EXPECT_EQ(cards->Count(), 8);
    const int crystal = player->GetCrystal();
    screen->_createSoldierClick(Panhead);
    ASSERT_TRUE(until([this] { return playerTraining->GetBuildSoldierList(yard); }));
    auto* queue = control<D_ListBox>(screen, "CanvasMain.CanvasTop.CanvasPro.ListBoxPro");
    EXPECT_EQ(queue->Count(), 1);
    EXPECT_LT(player->GetCrystal(), crystal);
    tap(queue->Data(0)->Find("ItemCanvas"));
    ASSERT_TRUE(until([this] { return !playerTraining->GetBuildSoldierList(yard); }));
    EXPECT_EQ(queue->Count(), 0);
    EXPECT_EQ(player->GetCrystal(), crystal);
    screen->ShowSoldier(BigLadle);
    EXPECT_EQ(textOf(screen, "CanvasInfo.CanvasLeft.NameLabel"), "Big Ladle");
    tap(screen, "CanvasInfo.CanvasAttackRatio.ImageAttackRatio_2");
    EXPECT_THAT(textOf(screen, "CanvasPop.Label"), testing::EndsWith("against wings"));
    screen->Close();
}

}  // namespace
