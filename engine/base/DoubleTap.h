// How players tap.
#pragma once

namespace engine {

// How long after a tap a second one in the same place belongs to it: the longest that a player's two taps lie apart.
constexpr float DoubleTap = 0.35f;  // seconds

// Who taps on faster than this hasn't looked up in between: all of it is meant for what was there at first.
constexpr float Glance = 0.7f;

}  // namespace engine
