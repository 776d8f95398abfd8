// When scheduled functions are called, also if they change the schedule.
#include "engine/base/Time.h"
#include "engine/scene/Director.h"
#include "engine/scene/Host.h"
#include "engine/scene/Scheduler.h"
#include "tests/support/EngineTest.h"

namespace {

using namespace engine;

// Counts calls and adds up the time they report. update() leads to tick() as well, so a scheduled
// callback and a scheduled update are measured alike. `ticked` runs after the counters have
// changed.
struct Clock : Node {
    int calls = 0;
    float time = 0;
    std::function<void()> ticked;  // called after each tick
    void tick(float dt) {
        ++calls;
        time += dt;
        if (ticked) ticked();
    }
    void update(float dt) override { tick(dt); }
};

struct SchedulerTest : EngineTest {
    Ptr<Clock> clock = Ptr<Clock>::adopt(new Clock);
    // Needs `clock` to be declared before it. The same callback is used to schedule and to
    // unschedule, as it identifies the entry.
    Callback<void(float)> tick = bind(clock.get(), &Clock::tick);

    SchedulerTest() { scene->addChild(clock); }
    // A global schedule doesn't end with the scene, so it is taken away here before the clock
    // goes.
    ~SchedulerTest() override { Scheduler::unschedule(tick); }
};

TEST_F(SchedulerTest, a_nodes_schedule_pauses_outside_the_scene_but_a_global_one_runs_on) {
    clock->schedule(tick);
    frame(1);
    // Without clean-up the schedule is kept but rests, and it goes on when the node is added
    // again.
    clock->remove(false);
    frame(1);
    EXPECT_EQ(clock->calls, 1);
    scene->addChild(clock);
    frame(1);
    EXPECT_EQ(clock->calls, 2);
    clock->remove();  // a removal with clean-up ends the schedule
    scene->addChild(clock);
    frame(1);
    EXPECT_EQ(clock->calls, 2);

    clock->remove();
    // The clock is outside the scene now, yet the global schedule calls it. One frame adds one
    // call in spite of the double registration.
    Scheduler::schedule(tick);
    Scheduler::schedule(tick);  // the second call changes nothing
    frame(1);
    EXPECT_EQ(clock->calls, 3);
    Scheduler::pause(clock);
    frame(1);
    EXPECT_EQ(clock->calls, 3);
}

TEST_F(SchedulerTest, repeated_calls_happen_at_most_once_a_frame) {
    // 30 frames of 1/30 second make one second, which has room for 50 intervals of 0.02. One call
    // per frame gives 30, and missed calls aren't made up for.
    clock->schedule(tick, 0.02f);
    frame(1 / 30.f, 30);
    EXPECT_EQ(clock->calls, 30);
}

TEST_F(SchedulerTest, repeated_calls_stay_on_time) {
    clock->schedule(tick, 1);
    // 1/30 isn't exact in a float, so the time left over at a call has to count for the next
    // interval. Starting from zero each time could let the calls drift away from 60 in 60 seconds.
    frame(1 / 30.f, 60 * 30);
    EXPECT_EQ(clock->calls, 60);
    EXPECT_NEAR(clock->time, 60, 0.001);
    frame(5);  // a long frame has one call, too
    EXPECT_EQ(clock->calls, 61);
}

TEST_F(SchedulerTest, callbacks_can_change_the_schedule) {
    // The callback removes the very entry that is running and adds an equal one, so the scheduler
    // must allow changes while it goes through its list.
    clock->ticked = [&] {
        clock->unschedule(tick);
        clock->schedule(tick);
    };
    clock->schedule(tick);
    frame(1, 3);
    EXPECT_EQ(clock->calls, 3);  // the new schedule begins with the next frame
}

TEST_F(SchedulerTest, callbacks_can_delete_their_target) {
    auto* mortal = new Clock;
    const Weak<Clock> known(mortal);
    Scheduler::scheduleUpdate(mortal);
    // Gives back the reference from `new` in the middle of the call. The second frame checks that
    // the scheduler doesn't call the deleted clock again.
    mortal->ticked = [&] { mortal->release(); };
    frame(1, 2);
    EXPECT_FALSE(known.get());
}

TEST_F(SchedulerTest, time_in_the_background_does_not_pass_in_the_game) {
    frame(1);
    clock->schedule(tick);
    const double before = Time::now();
    const int64_t date = Time::calendar();
    constexpr double away = 60'000;  // milliseconds
    Director::pause();
    hostSleep(away);
    hostFrame();
    EXPECT_EQ(clock->calls, 0);
    Director::resume();
    // The first frame after the pause must report 0 seconds, not the 60 spent away; the next one
    // reports its 50 ms as usual.
    hostFrame();
    EXPECT_EQ(clock->calls, 1);
    EXPECT_EQ(clock->time, 0);
    EXPECT_NEAR(Time::now() - before, away, 1e-3);  // the clocks have moved on
    // The calendar counts whole seconds, so the difference may be off by one from 60.
    EXPECT_NEAR(double(Time::calendar() - date), away / 1000, 1);
    hostSleep(50);
    hostFrame();
    EXPECT_NEAR(clock->time, 0.05f, 1e-5f);
}

}  // namespace
