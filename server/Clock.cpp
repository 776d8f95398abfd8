#include "server/Clock.h"

#include "engine/base/Time.h"
#include "server/Feature.h"

namespace sample {

namespace {

constexpr int64_t Minute = 60;

struct Clock {            // in World::commons()
    int64_t ahead = 0;    // of the device's, in seconds
    int64_t minutes = 0;  // since 1970, when somebody was last here
};

}  // namespace

int64_t wakeClock(World& world, int64_t device, int64_t ahead) {
    Clock& clock = world.commons().get<Clock>();
    const int64_t moment = std::max(device + std::max(clock.ahead, ahead), clock.minutes * Minute);
    engine::Time::setCalendar(moment);
    return clock.ahead = moment - device;
}

void InstallClock() {
    eachStep(
        [](Account& me) { me.world.commons().get<Clock>().minutes = engine::Time::calendar() / Minute; });
}

}  // namespace sample
