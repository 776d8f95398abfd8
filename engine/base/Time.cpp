#include "engine/base/Time.h"

#include <ctime>
#include <optional>

namespace engine {

static std::optional<double> stepped;

void Time::step(double ms) { stepped = now() + ms; }

double Time::now() {
    if (stepped) return *stepped;
    timespec t{};
    clock_gettime(CLOCK_BOOTTIME, &t);
    return double(t.tv_sec) * 1e3 + double(t.tv_nsec) / 1e6;
}

}  // namespace engine
