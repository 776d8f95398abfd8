// How large a thumb is to the game: on a phone of six inches, 1080 pixels high, of which 16.5 are a millimetre.
// Lengths are those of a screen of 1024 x 768, and grow with the window.
#pragma once

#include "engine/base/Geometry.h"

namespace engine::thumb {

constexpr float Millimetre = 16.5f * 768 / 1080;
constexpr float Width = 7 * Millimetre;  // nothing needs more room
constexpr float Roll = 15;               // so far it goes when it only taps: 1.3 mm

inline float inWindow(float length, Size window) {
    return length * std::min(window.width / 1024, window.height / 768);
}

}  // namespace engine::thumb
