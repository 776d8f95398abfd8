// Achievements: progress that the server counts, announcements, and how rewards are taken.
#include "Classes/Logic/Tasks/Achievements.h"
#include "Classes/Platform/base/CmdMgr.h"
#include "Classes/UI/Tasks/AchievementFrame.h"
#include "Classes/UI/Town/GameFrame.h"
#include "Classes/Widgets/D_Label.h"
#include "Classes/Widgets/D_ListBox.h"
#include "server/Achievements.h"
#include "tests/support/Frame.h"
#include "tests/support/GameTest.h"

namespace {

namespace AchievementIds = sample::AchievementIds;

struct AchievementsTest : GameTest {
    AchievementsTest() {
        enterMainCity();
        // Listeners are never removed, so only the first test adds them.
        [[maybe_unused]] static const bool added = [] {
            for (uint32_t event : {NC::AchievementReached, NC::AccountConnected, NC::SecondSoldier})
                NC::AddListener(event, [event] { announced.push_back(event); });
            return true;
        }();
        announced.clear();
    }
    ~AchievementsTest() override { player->productionFactor = 1; }

    // Receives the server's message about an achievement, or about a task of the day.
    static void update(AchievementTask task) {
        receive(MSG_RESP_UPDATEACHIEVEMENT{.head = {1904}, .task = task});
    }
    static void updateDaily(AchievementTask task) {
        receive(MSG_RESP_UPDATEACHIEVEMENT{.head = {1909}, .task = task});
    }

    static inline std::vector<uint32_t> announced;  // events that the game has announced
    Achievements& goals = *playerAchievements;
};

TEST_F(AchievementsTest, a_reached_level_is_announced_once) {
    update({.progress = 1, .id = AchievementIds::RaidsWon});
    const int waiting = goals.GetAchievementsGainNum();
    EXPECT_TRUE(announced.empty());
    update({.progress = 10, .id = AchievementIds::RaidsWon, .finished = 1});
    EXPECT_EQ(announced, std::vector<uint32_t>{NC::AchievementReached});
    update({.progress = 11, .id = AchievementIds::RaidsWon, .finished = 1});
    EXPECT_EQ(announced.size(), 1u);
    EXPECT_EQ(goals.GetAchievementsGainNum(), waiting + 1);
}

TEST_F(AchievementsTest, main_tasks_and_unknown_achievements_are_not_announced) {
    constexpr uint8_t mainTask = 120, unknown = 99;
    update({.progress = 3, .id = mainTask, .finished = 1});
    EXPECT_EQ(goals.mainTask().id, mainTask);
    EXPECT_FALSE(goals.GetAchievementTask(mainTask)) << "main tasks are kept apart from achievements";
    update({.id = unknown, .finished = 1});
    EXPECT_TRUE(announced.empty());
}

TEST_F(AchievementsTest, a_reward_is_taken_and_the_next_level_follows) {
    AchievementFrame* screen = AchievementFrame::Instance();
    screen->Show();
    auto* list = control<D_ListBox>(screen, "TaskInfoListBox");
    ASSERT_GT(list->Count(), 0);
    // Achievements with a reward to take are listed first.
    D_Control* button = list->Data(0)->Find("ItemCanvas.RightCanvs.RewardCanvs");
    const auto id = uint8_t(button->getTag());
    const int level = goals.GetAchievementTask(id)->level;
    ASSERT_TRUE(goals.GetAchievementTask(id)->isClaimable());
    tap(button);
    EXPECT_TRUE(until([&] { return goals.GetAchievementTask(id)->level == level + 1; }));
    EXPECT_EQ(server.count(Requests::TakeTaskReward), 1);
    screen->Close();
}

TEST_F(AchievementsTest, extra_rewards_expire) {
    constexpr uint8_t goal = AchievementIds::RoadStars;
    MSG_RESP_REBATEACHIEVEMENT_INFO m{};
    m.count = 200;  // more than the message contains
    m.tasks[0] = {.secondsLeft = 2, .id = goal};
    receive(m);
    const auto secondsLeft = [this] { return goals.GetRebateachievementInfo(goal)->secondsLeft; };
    // From 0.95 s on, a step counts as a whole second.
    goals._updateRebateachievementInfo(0.94f);
    EXPECT_EQ(secondsLeft(), 2u);
    goals._updateRebateachievementInfo(0.96f);
    EXPECT_EQ(secondsLeft(), 1u);
    EXPECT_TRUE(until([=] { return secondsLeft() == 0; }));
}

TEST_F(AchievementsTest, a_daily_task_can_double_the_production) {
    constexpr uint8_t id = 3;
    MSG_RESP_ACTIVETASKCOMMENT m{};
    m.count = 1;
    m.tasks[0].id = id;
    m.tasks[0].kind = TaskDoubleProduction;
    receive(m);
    EXPECT_EQ(player->productionFactor, 2);
    EXPECT_FALSE(goals.GetActiveTaskByMarkId(TaskDoubleProduction)) << "described, but without progress";
    updateDaily({.progress = 1, .id = id});
    EXPECT_EQ(goals.GetActiveTaskByMarkId(TaskDoubleProduction)->progress, 1u);
}

// Writes the record byte by byte. Tests with the sample server wouldn't notice a wrong layout, since it
// shares the record with the game.
TEST_F(AchievementsTest, a_daily_task_is_read_from_its_record) {
    constexpr size_t task = 8, taskLength = 200;
    constexpr uint8_t id = 9;
    Frame(1910, task + taskLength)
        .put(4, 1)  // the number of tasks
        .put(task + 32, "Shake the rug")
        .put(task + 160, 3)   // the progress that the task needs
        .put(task + 164, 20)  // sparks
        .put(task + 168, 21)  // keepsakes
        .put(task + 172, 22)  // ribbons
        .put(task + 178, id)
        .put(task + 179, uint8_t(1))  // the task's kind
        .put(task + 180, 70)          // blue ink
        .put(task + 184, 80)          // red ink
        .arrive();
    const auto* about = goals.GetActiveTaskCommentInfo(id);
    ASSERT_TRUE(about);
    EXPECT_STREQ(about->text, "Shake the rug");
    EXPECT_EQ(about->target, 3);
    EXPECT_EQ((std::array{about->credits, about->heroChips, about->honor}), (std::array{20, 21, 22}));
    EXPECT_EQ(about->blueEssence, 70);
    EXPECT_EQ(about->redEssence, 80);
}

}  // namespace
