// The tasks of the first week: the mark of their icon, their rewards, and the preview of later days.
#include "Classes/Data/EventTables.h"
#include "Classes/Data/HouseKinds.h"
#include "Classes/Data/SevenDayGoals.h"
#include "Classes/Data/TextTables.h"
#include "Classes/Logic/Bag/CItemMgr.h"
#include "Classes/Logic/Notice/Notices.h"
#include "Classes/Logic/Object/Building.h"
#include "Classes/Logic/SevenDays/SevenDays.h"
#include "Classes/Platform/base/Screens.h"
#include "Classes/UI/Bag/ItemInfoPopFrame.h"
#include "Classes/UI/SevenDays/SevenDayFrame.h"
#include "Classes/UI/Town/GameFrame.h"
#include "Classes/Widgets/D_Image.h"
#include "Classes/Widgets/D_ListBox.h"
#include "tests/support/GameTest.h"

namespace {

// Tasks of the first and of the third day.
constexpr uint8_t OnFirstDay = GoalRoadStars, OnThirdDay = GoalRaces;

struct SevenDaysTest : GameTest {
    SevenDaysTest() { enterMainCity(); }
    ~SevenDaysTest() override { week->Close(); }

    // Returns a task whose first level is reached, or whose first reward is taken.
    static AchievementTask reached(uint8_t id) { return {.progress = 1, .id = id, .finished = 1}; }
    static AchievementTask taken(uint8_t id) { return {.progress = 1, .id = id, .level = 1}; }

    // Sends the state of all tasks: those in `tasks` as given, all others without progress. The message first
    // lists all tasks without progress, and then `tasks`: of two rows for the same task, the second one
    // counts.
    void tell(uint32_t day, std::vector<AchievementTask> tasks) {
        MSG_RESP_TARGETTASKINFO m{};
        for (const auto& [number, rows] : eventTables().sevenDays())
            for (const SevenDayVecInfo& row : rows) m.tasks[m.count++] = {.id = uint8_t(row.KindID)};
        for (const AchievementTask& task : tasks) m.tasks[m.count++] = task;
        m.day = day;
        m.secondsToNext = sample::Hour;
        m.open = 1;
        receive(m);
        GameFrame::Instance()->Update(1);
    }
    static bool isMarked() { return isShown(GameFrame::Instance(), "SevenDayCanvas.ImgBk"); }
    static std::string tabOf(int day) { return "CanvasMain.TitleCanvas.ItemCanvas" + std::to_string(day); }
    D_Canvas* row(int number) {
        return control<D_ListBox>(week, "CanvasMain.CanvasContent.BoxListBox")->Data(number);
    }
    // The button that takes the reward of the first task in the list. The button's tag is the id of the task.
    D_Control* firstReward() { return row(0)->Find("ItemCanvs.BtnReward"); }
    // Returns the button that leads to a task, which has to be in the list.
    D_Control* goOf(int goal) {
        for (int number = 0;; ++number)
            if (D_Control* go = row(number)->Find("ItemCanvs.BtnGo"); go->getTag() == goal) return go;
    }

    SevenDayFrame* week = SevenDayFrame::Instance();
};

TEST_F(SevenDaysTest, only_days_that_have_begun_give_rewards) {
    tell(2, {reached(OnThirdDay)});
    EXPECT_FALSE(isMarked());
    tell(2, {reached(OnFirstDay)});
    EXPECT_TRUE(isMarked());

    // The screen opens at a day with a reward, and lists it first.
    week->Show();
    ASSERT_EQ(firstReward()->getTag(), OnFirstDay);
    server.requests.clear();
    tap(firstReward());
    EXPECT_TRUE(until([this] { return server.count(Requests::TakeWeekReward) == 1; }));
    receive(MSG_RESP_UPDATETARGETTASK{.task = taken(OnFirstDay), .day = 1});
    EXPECT_FALSE(playerSevenDays->hasReward());
    EXPECT_FALSE(firstReward()->isVisible());
}

TEST_F(SevenDaysTest, after_the_last_reward_of_a_day_the_next_day_with_a_reward_opens) {
    const auto take = [](uint8_t id, uint32_t day) {
        receive(MSG_RESP_UPDATETARGETTASK{.task = taken(id), .day = day});
        receive(MSG_RESP_GAINTARGETTASKAWARD{.task = id});
    };
    tell(3, {reached(OnFirstDay), reached(OnThirdDay)});
    week->Show();
    ASSERT_EQ(firstReward()->getTag(), OnFirstDay);
    take(OnFirstDay, 1);
    EXPECT_EQ(firstReward()->getTag(), OnThirdDay);
    EXPECT_TRUE(firstReward()->IsVisibleEx());

    // The screen doesn't return to an earlier day whose reward the player hasn't taken.
    tell(3, {reached(OnFirstDay)});
    take(OnThirdDay, 3);
    EXPECT_NE(firstReward()->getTag(), OnFirstDay);
}

TEST_F(SevenDaysTest, a_tap_on_a_later_day_shows_its_rewards) {
    tell(2, {});
    week->Show();
    EXPECT_EQ(textOf(week, tabOf(3) + ".ValueLabel"), "1h00m00s");
    tap(week, tabOf(3));
    ASSERT_TRUE(ItemInfoPopFrame::Instance()->IsShow());
    EXPECT_EQ(textOf(ItemInfoPopFrame::Instance(), "CanvasList.TipLabel"), GetTextInfo(ItemInfoOfDay));
    ItemInfoPopFrame::Instance()->Close();
}

TEST_F(SevenDaysTest, days_after_the_last_one_on_the_screen_count_as_that_one) {
    tell(7, {});
    EXPECT_EQ(playerSevenDays->day(), SevenDays::ShownDays);
    playerSevenDays->nextDay();
    EXPECT_EQ(playerSevenDays->day(), SevenDays::ShownDays);
}

TEST_F(SevenDaysTest, messages_wait_while_the_game_shows_where_to_do_a_task) {
    tell(2, {{.id = GoalRaids}});
    week->Show();
    receive(MSG_RESP_PRESENTATIONNOTIFY{.kind = MSG_RESP_PRESENTATIONNOTIFY::Coins, .value = 5});
    tap(goOf(GoalRaids));
    ASSERT_TRUE(until([this] { return !week->IsShow(); }));
    frame(60);
    EXPECT_TRUE(isShown(GameFrame::Instance(), "ShowAttackMoreBtnCanvas"));
    EXPECT_EQ(alert(), 0);
    tap(GameFrame::Instance(), "AttackCanvas.AttackImg");
    EXPECT_TRUE(until([] { return alert() != 0; }));
}

// New players need these buttons, as they don't know the game yet.
TEST_F(SevenDaysTest, every_task_of_the_first_two_days_has_a_button_that_leads_to_it) {
    const auto highest = [this](uint16_t kind) { return player->GetBuildingByBaseIdMaxLvl(kind); };
    highest(Houses::CoinCellar)->SetLvl(9);
    highest(Houses::DewCistern)->SetLvl(8);
    tell(2, {});
    week->Show();
    for (int day : {2, 1}) {
        tap(week, tabOf(day));
        frame(20);
        for (const SevenDayVecInfo& goal : eventTables().sevenDays().at(uint16_t(day)))
            EXPECT_TRUE(goOf(goal.KindID)->IsVisibleEx()) << goal.KindID;
    }
    tap(goOf(GoalStores));
    ASSERT_TRUE(until([this] { return !week->IsShow(); }));
    EXPECT_EQ(player->GetPickedObject(), highest(Houses::DewCistern)) << "the lower one of the two stores";
}

TEST_F(SevenDaysTest, a_task_for_a_missing_building_leads_to_the_shop) {
    tell(3, {});
    player->DestroyBuilding(player->GetBuildingByBaseId(Houses::ContestGreen)->GetID());
    week->Show();
    tap(week, tabOf(3));
    frame(20);
    tap(goOf(GoalRaces));
    EXPECT_TRUE(until([] { return Screens::isShown("ShopFrame"); }));
    Screens::close("ShopFrame", false);
}

TEST_F(SevenDaysTest, the_promised_reward_arrives_in_the_bag) {
    const uint16_t gift = eventTables().GetSevenDayInfo(GoalLamp)->tasks[0].items[0].id;
    const int before = CItemMgr::Instance()->GetItemNumByID(gift);
    ASSERT_TRUE(playerSevenDays->GetSevenDayTask(GoalLamp)->isClaimable());
    week->Show();
    tap(firstReward());
    EXPECT_TRUE(until([&] { return CItemMgr::Instance()->GetItemNumByID(gift) > before; }));
    EXPECT_TRUE(until([] { return playerSevenDays->GetSevenDayTask(GoalLamp)->level == 1; }));
}

}  // namespace
