// Colours as bytes.
#pragma once

#include <cstdint>

namespace engine {

struct Color3 {
    uint8_t r = 255, g = 255, b = 255;
    friend bool operator==(const Color3&, const Color3&) = default;
};

struct Color4 {
    uint8_t r = 255, g = 255, b = 255, a = 255;
    friend bool operator==(const Color4&, const Color4&) = default;
};

}  // namespace engine
