// The clock that everything measures with.
#pragma once

namespace engine {

struct Time {
    // Milliseconds since some moment. Never goes back, whatever the player does to the device's clock, and
    // counts sleep.
    static double now();
    // For frames stepped by hand: from the first call on, the clock moves by these calls only.
    static void step(double ms);
};

}  // namespace engine
