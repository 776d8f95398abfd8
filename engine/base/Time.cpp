#include "engine/base/Time.h"

#include <ctime>
#include <optional>

namespace engine {

static std::optional<double> stepped;
static double calendarAhead = 0;  // of the stepped clock, in seconds

void Time::step(double ms) {
    if (!stepped) calendarAhead = double(std::time(nullptr)) - now() / 1000;
    stepped = now() + ms;
}

double Time::now() {
    if (stepped) return *stepped;
    timespec t{};
    clock_gettime(CLOCK_BOOTTIME, &t);
    return double(t.tv_sec) * 1e3 + double(t.tv_nsec) / 1e6;
}

int64_t Time::calendar() {
    return stepped ? int64_t(*stepped / 1000 + calendarAhead) : int64_t(std::time(nullptr));
}

}  // namespace engine
