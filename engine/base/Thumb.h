// How a thumb taps: the room that it needs, and the time that its owner takes.
#pragma once

#include "engine/base/Geometry.h"

namespace engine {

// Seconds. How long after a tap a second one in the same place belongs to it: the longest that a player's two taps lie
// apart.
constexpr float DoubleTap = 0.35f;
// Who taps on faster than this hasn't looked up in between: all of it is meant for what was there at first.
constexpr float ReactionTime = 0.7f;
// Nobody drums more slowly, and not every beat is as long.
constexpr float LongestTapPause = 0.8f;

// On a phone of six inches, 1080 pixels high, of which 16.5 are a millimetre. Lengths are those of a screen of
// 1024 x 768, and grow with the window.
namespace thumb {

constexpr float Millimetre = 16.5f * 768 / 1080;
constexpr float Width = 7 * Millimetre;  // nothing needs more room
constexpr float Roll = 15;               // so far it goes when it only taps: 1.3 mm

inline float inWindow(float length, Size window) {
    return length * std::min(window.width / 1024, window.height / 768);
}

}  // namespace thumb

}  // namespace engine
