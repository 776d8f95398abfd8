#include "server/Clock.h"

#include <algorithm>
#include <cmath>
#include <utility>

#include "engine/base/Time.h"
#include "server/Feature.h"

namespace sample {

namespace {

struct Clock {            // in World::sharedData()
    int64_t ahead = 0;    // seconds by which the calendar is ahead of the device
    int64_t minutes = 0;  // since 1970, when a player was last online
};

}  // namespace

double longestWait = 5;

// The calendar only has whole seconds, so the milliseconds come from engine::Time::now().
double now() {
    static const double ahead = ms(double(engine::Time::calendar())) - engine::Time::now();
    return engine::Time::now() + ahead;
}
double seconds(double byTheTables) { return ms(std::min(byTheTables, longestWait)); }
int32_t secondsUntil(double end) { return int32_t(std::max(std::ceil((end - now()) / 1'000), 0.0)); }

double midnight() { return (std::floor(now() / ms(Day)) + 1) * ms(Day); }
int64_t today() { return engine::Time::calendar() / Day; }
bool isNewDay(int64_t& last) {
    const int64_t before = std::exchange(last, today());
    return before != last;
}

bool RateLimit::allows(double each, int atOnce) {
    const double after = std::max(spent, now()) + each;
    if (after > now() + each * atOnce) return false;
    spent = after;
    return true;
}

int64_t wakeClock(World& world, int64_t device, int64_t ahead) {
    Clock& clock = world.sharedData().get<Clock>();
    const int64_t moment = std::max(device + std::max(clock.ahead, ahead), clock.minutes * Minute);
    engine::Time::setCalendar(moment);
    return clock.ahead = moment - device;
}

void InstallClock() {
    eachStep(
        [](Account& me) { me.world.sharedData().get<Clock>().minutes = engine::Time::calendar() / Minute; });
}

}  // namespace sample
