// A part of a colour, or an opacity, that was computed as a number with fractions.
#pragma once

#include <algorithm>
#include <cstdint>

// Cuts the value to 0 … 255, without its fraction.
inline uint8_t byteOf(float value) { return uint8_t(std::clamp(value, 0.f, 255.f)); }
