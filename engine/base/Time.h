// The game's clocks.
#pragma once

#include <cstdint>

namespace engine {

struct Time {
    // Milliseconds since some moment. Never goes back, even if the player changes the device's clock, and
    // runs on while the device sleeps.
    static double now();
    // Seconds since 1970 by the device's calendar, which the player may change.
    static int64_t calendar();
    // Moves both clocks. From the first call on, they no longer move by themselves: for tests and tools that
    // step frames.
    static void step(double ms);
    // Sets the calendar, which then ignores changes of the device's calendar. For tests and pictures, so that
    // the same shops and battles are open at every run.
    static void setCalendar(int64_t moment);
};

}  // namespace engine
