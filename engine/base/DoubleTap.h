// How long after a tap a second one in the same place belongs to it: the longest that a player's two taps lie apart.
#pragma once

namespace engine {
constexpr float DoubleTap = 0.35f;  // seconds
}
