// Converts a part of a colour, or an opacity, from a number with fractions to a byte.
#pragma once

#include <algorithm>
#include <cstdint>

// Cuts the value to 0 … 255, without its fraction.
inline uint8_t byteOf(float value) { return uint8_t(std::clamp(value, 0.f, 255.f)); }
