// The player's progress on the Fog Road: stars, open stages and valleys, and rewards.
#include "Classes/Data/Modes.h"
#include "Classes/Logic/Dungeons/Dungeons.h"
#include "Classes/Net/NetCenter/DungeonsMessages.h"
#include "Classes/Platform/base/CmdMgr.h"
#include "tests/support/GameTest.h"

namespace {

// Valleys, whose stages have ids from 1, 201 and 301, and the harder one that opens after the first.
constexpr uint16_t FirstValley = 1, SecondValley = 2, HarderValley = 11, UnknownValley = 99;
constexpr uint16_t StagesEach = 8, UnknownStage = 9999;

struct DungeonProgressTest : GameTest {
    DungeonProgressTest() {
        enterMainCity();
        // Listeners are never removed. So they are added only once, for all tests.
        [[maybe_unused]] static const bool areAdded = [] {
            for (uint32_t id : {NC::ThirdPlacePassed, NC::StarsOfDungeons24, NC::StarsOfDungeons60})
                NC::AddListener(id, [id] { milestones.push_back(id); });
            return true;
        }();
        milestones.clear();
    }
    // Passes the stages from `first` to `last`, each with `stars` stars.
    void pass(uint16_t first, uint16_t last, uint8_t stars) {
        for (uint16_t stage = first; stage <= last; ++stage) road.SetDungensStar(stage, stars);
    }

    static inline std::vector<uint32_t> milestones;  // the milestones that were reported
    Dungeons road;
};

TEST_F(DungeonProgressTest, the_best_result_of_a_stage_counts) {
    constexpr uint16_t stage = 3;
    EXPECT_EQ(road.GetDungensStar(stage), Dungeons::NeverPassed);
    road.SetDungensStar(stage, 0);
    EXPECT_EQ(road.GetPassDungensNum(FirstValley), 0);
    for (uint8_t stars : {1, 3, 2}) road.SetDungensStar(stage, stars);
    EXPECT_EQ(road.GetDungensStar(stage), 3);
    EXPECT_EQ(road.GetPassDungensNum(FirstValley), 1);
}

TEST_F(DungeonProgressTest, milestones_are_reported_once) {
    for (uint8_t stars : {0, 1, 3, 2}) road.SetDungensStar(3, stars);
    EXPECT_EQ(milestones, std::vector<uint32_t>{NC::ThirdPlacePassed});

    milestones.clear();
    pass(1, StagesEach, 2);
    EXPECT_TRUE(milestones.empty());
    pass(1, StagesEach, 3);
    EXPECT_EQ(milestones, std::vector<uint32_t>{NC::StarsOfDungeons24});
    pass(201, 200 + StagesEach, 3);
    pass(301, 300 + StagesEach, 3);
    EXPECT_EQ(milestones, (std::vector<uint32_t>{NC::StarsOfDungeons24, NC::StarsOfDungeons60}));
    EXPECT_EQ(road.GetGroupDungensStar(FirstValley).won, 3 * StagesEach);
    EXPECT_EQ(road.GetGroupDungensStar(FirstValley).most, 3 * StagesEach);
    EXPECT_EQ(road.GetPassDungensNumAll(T_DungenInfo::Normal), 3 * StagesEach);  // stages in three valleys
}

TEST_F(DungeonProgressTest, each_stage_opens_the_next_stage_and_each_valley_the_next_valley) {
    EXPECT_TRUE(road.IsUnLockDungens(FirstValley));
    EXPECT_FALSE(road.IsCanAtkDungens(2));
    EXPECT_FALSE(road.IsUnLockDungens(SecondValley));
    pass(1, StagesEach, 1);
    EXPECT_TRUE(road.IsCanAtkDungens(2));
    EXPECT_TRUE(road.IsUnLockDungens(SecondValley));
    EXPECT_FALSE(road.IsUnLockDungens(HarderValley));  // this valley needs three stars in the last stage
    road.SetDungensStar(StagesEach, 3);
    EXPECT_TRUE(road.IsUnLockDungens(HarderValley));
    EXPECT_FALSE(road.IsUnLockDungens(UnknownValley));
    EXPECT_FALSE(road.IsCanAtkDungens(UnknownStage));
}

TEST_F(DungeonProgressTest, rewards_for_stars_wait_until_they_are_taken) {
    EXPECT_EQ(road.dueReward(FirstValley), Dungeons::NoReward);
    pass(1, 6, 3);
    EXPECT_EQ(road.dueReward(FirstValley), 1);
    road.Server_RespEctypeSectionReward({.count = 1, .groups = {{.group = FirstValley, .reward = 1}}});
    EXPECT_EQ(road.dueReward(FirstValley), Dungeons::NoReward);
    pass(7, StagesEach, 3);
    EXPECT_EQ(road.dueReward(FirstValley), 2);
}

TEST_F(DungeonProgressTest, a_sweep_costs_more_in_harder_stages) {
    T_DungenInfo stage;
    stage.Gold = 25;
    EXPECT_EQ(Dungeons::sweepPrice(stage), 13);  // half of the coins that the stage pays, rounded up
    stage.Type = T_DungenInfo::Harder;
    EXPECT_EQ(Dungeons::sweepPrice(stage), 50);  // twice the coins that the stage pays
}

}  // namespace
