#pragma once

namespace engine {

// Lengths, in the window, over which clipped content fades towards each edge instead of being cut off there.
struct EdgeFades {
    float left = 0, right = 0, bottom = 0, top = 0;
    explicit operator bool() const { return left > 0 || right > 0 || bottom > 0 || top > 0; }
};

}  // namespace engine
