#pragma once

namespace engine {

// Over these lengths, in the window, what is clipped fades towards an edge instead of ending there.
struct EdgeFades {
    float left = 0, right = 0, bottom = 0, top = 0;
    explicit operator bool() const { return left > 0 || right > 0 || bottom > 0 || top > 0; }
};

}  // namespace engine
