// The world boss event at noon, while the legion attacks. In the evening the legion is beaten, and its leader
// appears.
#pragma once

#include "Classes/Logic/WorldBoss/WorldBossMgr.h"
#include "engine/base/Time.h"
#include "tests/support/GameTest.h"
#include "tests/support/Moment.h"

struct WorldBossTest : GameTest {
    WorldBossTest() {
        setTime(Noon);
        enterMainCity();
        boss->Clear();
    }
    ~WorldBossTest() override {
        boss->Clear();
        engine::Time::setCalendar(testMoment());
    }

    // `time`: seconds since midnight. `day`: how many days after the day of the tests.
    static void setTime(int64_t time, int64_t day = 0) {
        engine::Time::setCalendar((testMoment() / Day + day) * Day + time);
    }
    // Requests what all players and the player himself have done.
    void meet() {
        boss->MyRequestWorldBossInfo();
        EXPECT_TRUE(until([this] { return boss->IsInit() && boss->IsSelfInit(); }));
    }
    void meetEachHourUntilEvening() {
        constexpr double hour = 3'600'000;
        for (int64_t time = Noon; time < Evening; time += Day / 24) {
            engine::Time::step(hour);
            boss->Clear();
            meet();
        }
    }

    // Times of the day, in seconds since midnight. `Day` is a day's length.
    static constexpr int64_t Day = 86'400, Noon = Day / 2, Evening = 19 * Day / 24;
    static constexpr int64_t Tomorrow = 1;
    WorldBossMgr* boss = WorldBossMgr::Instance();
};
