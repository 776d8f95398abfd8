#include "engine/base/Time.h"

#include <ctime>

namespace engine {

double Time::now() {
    timespec t{};
    clock_gettime(CLOCK_BOOTTIME, &t);
    return double(t.tv_sec) * 1e3 + double(t.tv_nsec) / 1e6;
}

}  // namespace engine
