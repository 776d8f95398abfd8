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
        static const bool once = [] {
            for (uint32_t event : {NC::AchievementReached, NC::AccountConnected, NC::SecondSoldier})
                NC::AddListener(event, [event] { heard.push_back(event); });
            return true;
        }();
        (void)once;
        heard.clear();
    }
    void update(AchievementTask task) { receive(MSG_RESP_UPDATEACHIEVEMENT{{1904}, task}); }
    static inline std::vector<uint32_t> heard;
    Achievements& goals = *playerAchievements;
};

TEST_F(AchievementsTest, a_reached_level_is_announced_once) {
    const int waiting = goals.GetAchievementsGainNum();
    update({.progress = 1, .id = AchievementIds::RaidsWon});
    EXPECT_TRUE(heard.empty());
    update({.progress = 10, .id = AchievementIds::RaidsWon, .finished = 1});
    EXPECT_EQ(heard, std::vector<uint32_t>{NC::AchievementReached});
    update({.progress = 11, .id = AchievementIds::RaidsWon, .finished = 1});
    EXPECT_EQ(heard.size(), 1u);
    EXPECT_GE(goals.GetAchievementsGainNum(), waiting);

    // Main tasks are kept apart from achievements; an id without a table row isn't announced.
    update({.progress = 3, .id = 120, .finished = 1});
    EXPECT_EQ(goals.mainTask().id, 120);
    EXPECT_FALSE(goals.GetAchievementTask(120));
    update({.id = 99, .finished = 1});
    EXPECT_EQ(heard.size(), 1u);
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
    MSG_RESP_REBATEACHIEVEMENT_INFO m{};
    m.count = 200;  // more than the message contains
    m.tasks[0] = {.secondsLeft = 2, .id = AchievementIds::RoadStars};
    receive(m);
    goals._updateRebateachievementInfo(0.94f);
    EXPECT_EQ(goals.GetRebateachievementInfo(AchievementIds::RoadStars)->secondsLeft, 2u);
    goals._updateRebateachievementInfo(0.96f);
    EXPECT_EQ(goals.GetRebateachievementInfo(AchievementIds::RoadStars)->secondsLeft, 1u);
    EXPECT_TRUE(until(
        [this] { return goals.GetRebateachievementInfo(AchievementIds::RoadStars)->secondsLeft == 0; }));
}

TEST_F(AchievementsTest, a_daily_task_can_double_the_production) {
    MSG_RESP_ACTIVETASKCOMMENT m{};
    m.count = 1;
    m.tasks[0].id = 3;
    m.tasks[0].kind = TaskDoubleProduction;
    receive(m);
    EXPECT_EQ(player->productionFactor, 2);
    EXPECT_FALSE(goals.GetActiveTaskByMarkId(TaskDoubleProduction));  // described, but without progress
    receive(MSG_RESP_UPDATEACHIEVEMENT{{1909}, {.progress = 1, .id = 3}});
    EXPECT_EQ(goals.GetActiveTaskByMarkId(TaskDoubleProduction)->progress, 1u);
    player->productionFactor = 1;
}

// Writes the record byte by byte. Tests with the sample server wouldn't notice a wrong layout, since it
// shares the record with the game.
TEST_F(AchievementsTest, a_daily_task_is_read_from_its_record) {
    constexpr size_t task = 8;
    Frame(1910, task + 200)
        .put(4, 1)
        .put(task + 32, "Shake the rug")
        .put(task + 160, 3)
        .put(task + 164, 20)
        .put(task + 168, 21)
        .put(task + 172, 22)
        .put(task + 178, uint8_t(9))
        .put(task + 179, uint8_t(1))
        .put(task + 180, 70)
        .put(task + 184, 80)
        .arrive();
    const auto* about = goals.GetActiveTaskCommentInfo(9);
    ASSERT_TRUE(about);
    EXPECT_STREQ(about->text, "Shake the rug");
    EXPECT_EQ(about->target, 3);
    EXPECT_EQ((std::array{about->credits, about->heroChips, about->honor}), (std::array{20, 21, 22}));
    EXPECT_EQ(about->blueEssence, 70);
    EXPECT_EQ(about->redEssence, 80);
}

}  // namespace
