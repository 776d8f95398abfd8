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
    // Moves both clocks. From the first call on, they no longer move by themselves.
    static void step(double ms);
    // Sets the calendar to a moment in seconds since 1970. From then on, it ignores the device's calendar.
    static void setCalendar(int64_t moment);
};

}  // namespace engine
