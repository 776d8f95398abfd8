#include "engine/base/Time.h"

#include <ctime>
#include <optional>

namespace engine {

static std::optional<double> stepped;
static double calendarAhead = 0;  // of the stepped clock, in seconds
static int64_t ahead = 0;         // of the device's calendar, in seconds

void Time::step(double ms) {
    if (!stepped) calendarAhead = double(calendar()) - now() / 1000;
    stepped = now() + ms;
}

void Time::setCalendar(int64_t moment) {
    if (stepped)
        calendarAhead = double(moment) - now() / 1000;
    else
        ahead = moment - std::time(nullptr);
}

double Time::now() {
    if (stepped) return *stepped;
    timespec t{};
    clock_gettime(CLOCK_BOOTTIME, &t);
    return double(t.tv_sec) * 1e3 + double(t.tv_nsec) / 1e6;
}

int64_t Time::calendar() {
    return stepped ? int64_t(*stepped / 1000 + calendarAhead) : std::time(nullptr) + ahead;
}

}  // namespace engine
