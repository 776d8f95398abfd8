// How many steps a battle runs in a frame.
#include "Classes/Platform/device/BattleClock.h"
#include "Classes/Platform/device/StageHub.h"

namespace {

struct Coop : CoopPace {
    int released = 0;
    bool isServerDone = false, isRoundOver = false, isDecided = false, isWaiting = false;
    int created = -1, ended = 0;  // the last frame that created heroes; how often the local battle has ended

    int releasedFrame() override { return released; }
    bool serverEnded() override { return isServerDone; }
    bool roundEnded() override { return isRoundOver; }
    bool decided() override { return isDecided; }
    bool waiting() override { return isWaiting; }
    void createHeroes(int frame) override { created = frame; }
    void endLocalLogic() override { ++ended; }
};

constexpr float oneStep = 0.034f;  // seconds; a step takes 0.0333 s

struct BattleClockTest : testing::Test {
    BattleClock clock;
    int frames = 100;
    BattleKind kind = BattleKind::Scene;
    BattleSteps battle{[this] { return frames; }, [this] { ++frames; }};

    int run(float dt, CoopPace* coop = nullptr) {
        int before = frames;
        clock.run(kind, battle, coop, dt);
        return frames - before;
    }
};

TEST_F(BattleClockTest, time_that_fills_no_step_counts_for_the_next_frame) {
    EXPECT_EQ(run(0.05f), 1);
    EXPECT_EQ(run(0.05f), 2);
    clock.speedUp = 4;
    clock.reset();
    EXPECT_EQ(run(0.05f), 6);
    frames = 0;
    EXPECT_EQ(run(1.0f), 1);  // a battle's first step, which drops the time that is left over
    clock.speedUp = 1;
    EXPECT_EQ(run(0.03f), 0);
}

TEST_F(BattleClockTest, scene_battles_lose_steps_beyond_their_budget) {
    clock.stepBudget = 0;
    EXPECT_EQ(run(0.2f), 0);
    clock.stepBudget = 2;
    EXPECT_EQ(run(0.2f), 2);
    clock.stepBudget = BattleClock::Unlimited;
    EXPECT_EQ(run(oneStep), 1);
    kind = BattleKind::Arena;
    clock.stepBudget = 0;
    EXPECT_EQ(run(0.2f), 6);
}

TEST_F(BattleClockTest, a_coop_battle_never_runs_ahead_of_the_server) {
    Coop coop;
    struct Case {
        int behind;  // frames that the server has released, but the device hasn't run
        int steps, speed;
    };
    for (Case c : {Case{0, 0, 1}, {1, 1, 1}, {30, 1, 1}, {31, 1, 2}, {59, 1, 2}, {60, 1, 1}, {61, 1, 4}}) {
        clock.speedUp = 1;
        clock.reset();
        frames = 100;
        coop.released = frames + c.behind;
        EXPECT_EQ(run(oneStep, &coop), c.steps) << c.behind;
        EXPECT_EQ(clock.speedUp, c.speed) << c.behind;
    }
    EXPECT_EQ(coop.created, 100);
}

TEST_F(BattleClockTest, the_rest_of_a_coop_round_runs_without_the_server) {
    Coop coop;
    coop.isRoundOver = true;
    EXPECT_EQ(run(oneStep, &coop), 1);
    EXPECT_EQ(clock.speedUp, 4);
    coop.isWaiting = true;
    EXPECT_EQ(run(oneStep, &coop), 0);
    coop.isDecided = true;
    EXPECT_EQ(run(oneStep, &coop), 0);
    EXPECT_EQ(coop.ended, 1);
}

}  // namespace
