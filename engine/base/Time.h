// The clock that everything measures with.
#pragma once

namespace engine {

struct Time {
    // Milliseconds since some moment. Never goes back, whatever the player does to the device's clock, and
    // counts sleep.
    static double now();
};

}  // namespace engine
