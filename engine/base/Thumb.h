// How players tap: the space that a thumb needs, and the times between taps.
#pragma once

#include "engine/base/Geometry.h"

namespace engine {

// The longest pause between the two taps of a double tap, in seconds.
constexpr float DoubleTap = 0.35f;
// Seconds that a player needs to react to something new. Taps that follow faster are meant for what was on
// the screen before.
constexpr float ReactionTime = 0.7f;
// The longest pause between taps of a player who taps hurriedly again and again, in seconds.
constexpr float LongestTapPause = 0.8f;

// Lengths for a phone of six inches, 1080 pixels high, on which 16.5 pixels are a millimetre. They are given
// for a window of 1024 x 768; `inWindow` converts them to the present one.
namespace thumb {

constexpr float Millimetre = 16.5f * 768 / 1080;
constexpr float Width = 7 * Millimetre;  // the width of a thumb on the screen
constexpr float Roll = 15;               // how far a thumb may move during a tap: 1.3 mm

inline float inWindow(float length, Size window) {
    return length * std::min(window.width / 1024, window.height / 768);
}

}  // namespace thumb

}  // namespace engine
