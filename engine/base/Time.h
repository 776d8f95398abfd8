// The clock that everything measures with.
#pragma once

#include <cstdint>

namespace engine {

struct Time {
    // Milliseconds since some moment. Never goes back, whatever the player does to the device's clock, and
    // counts sleep.
    static double now();
    // Seconds since 1970 by the device's calendar, which the player may change.
    static int64_t calendar();
    // For frames stepped by hand: from the first call on, both clocks move by these calls only.
    static void step(double ms);
    // The calendar goes on from this moment, whatever the device says. For tests and pictures, in which the
    // same shops and fights are open at every run.
    static void setCalendar(int64_t moment);
};

}  // namespace engine
