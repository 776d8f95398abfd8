#include "engine/base/Time.h"

#include <ctime>
#include <optional>

namespace engine {

static std::optional<double> stepped;
// Seconds by which the calendar is ahead of now(), once it was set or stepped. Before that, the device's
// calendar is used.
static std::optional<double> calendarAhead;

void Time::step(double ms) {
    if (!calendarAhead) setCalendar(calendar());
    stepped = now() + ms;
}

void Time::setCalendar(int64_t moment) { calendarAhead = double(moment) - now() / 1000; }

double Time::now() {
    if (stepped) return *stepped;
    timespec t{};
    clock_gettime(CLOCK_BOOTTIME, &t);
    return double(t.tv_sec) * 1e3 + double(t.tv_nsec) / 1e6;
}

int64_t Time::calendar() {
    return calendarAhead ? int64_t(now() / 1000 + *calendarAhead) : std::time(nullptr);
}

}  // namespace engine
