// What the server's messages say about the player's tasks: achievements, tasks of the day, and extra rewards.
#include "Classes/Logic/Tasks/Achievements.h"
#include "tests/support/GameTest.h"

namespace {

struct TaskMessagesTest : GameTest {
    TaskMessagesTest() { player->Init(); }
    Achievements& tasks = *playerAchievements;
};

TEST_F(TaskMessagesTest, an_achievement_is_reached_and_then_its_reward_taken) {
    constexpr int all = 1901, one = 1904, id = 12;
    receive(MSG_RESP_ACHIEVEMENTINFO{
        .head = all, .count = 1, .tasks = {{.progress = 7, .id = id, .level = 2, .finished = 1}}});
    const AchievementTask* goal = tasks.GetAchievementTask(id);
    ASSERT_TRUE(goal);
    EXPECT_EQ(goal->progress, 7u);
    EXPECT_EQ(goal->level, 2);
    EXPECT_TRUE(goal->isClaimable());
    receive(MSG_RESP_UPDATEACHIEVEMENT{
        .head = one, .task = {.progress = 8, .id = id, .level = 2, .finished = 1, .taken = 1}});
    EXPECT_TRUE(tasks.GetAchievementTask(id)->isDone());
}

TEST_F(TaskMessagesTest, tasks_of_the_day_have_descriptions_and_rewards) {
    constexpr int ofTheDay = 1907, first = 3, second = 4;
    receive(MSG_RESP_ACHIEVEMENTINFO{
        .head = ofTheDay, .count = 2, .tasks = {{.id = first}, {.progress = 5, .id = second}}});
    receive(MSG_RESP_ACTIVETASKCOMMENT{.count = 2,
                                       .tasks = {{.id = first},
                                                 {.text = "Win twice",
                                                  .target = 2,
                                                  .credits = 10,
                                                  .heroChips = 11,
                                                  .honor = 12,
                                                  .hidden = 1,
                                                  .order = 9,
                                                  .id = second,
                                                  .kind = TaskTwice,
                                                  .blueEssence = 700,
                                                  .redEssence = 800}}});
    EXPECT_EQ(tasks.GetActiveTask(second)->progress, 5u);
    const auto* about = tasks.GetActiveTaskCommentInfo(second);
    ASSERT_TRUE(about && tasks.GetActiveTaskCommentInfo(first));
    EXPECT_EQ(text(about->text), "Win twice");
    EXPECT_EQ(about->target, 2);
    EXPECT_EQ(about->credits, 10);
    EXPECT_EQ(about->heroChips, 11);
    EXPECT_EQ(about->honor, 12);
    EXPECT_EQ(about->hidden, 1);
    EXPECT_EQ(about->order, 9);
    EXPECT_EQ(about->kind, TaskTwice);
    EXPECT_EQ(about->blueEssence, 700);
    EXPECT_EQ(about->redEssence, 800);
}

TEST_F(TaskMessagesTest, an_achievement_can_have_an_extra_reward_for_some_time) {
    constexpr uint8_t id = 12;
    receive(MSG_RESP_REBATEACHIEVEMENT_INFO{.count = 1,
                                            .tasks = {{.secondsLeft = 3600,
                                                       .id = id,
                                                       .rewardCount = 1,
                                                       .rewards = {{.amount = 5, .id = 1501, .type = 6}}}}});
    const auto* extra = tasks.GetRebateachievementInfo(id);
    ASSERT_TRUE(extra);
    EXPECT_EQ(extra->secondsLeft, 3600u);
    EXPECT_EQ(extra->rewards[0].amount, 5);
    EXPECT_EQ(extra->rewards[0].id, 1501);
    EXPECT_EQ(extra->rewards[0].type, 6);
}

}  // namespace
