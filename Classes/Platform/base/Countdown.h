// Times that a model counts down in its `Update`.
#pragma once

#include <algorithm>

// Subtracts `seconds` from the time that is left. Returns true if it runs out in this step.
inline bool countDown(float& left, float seconds) {
    if (left <= 0) return false;
    left = std::max(left - seconds, 0.f);
    return left == 0;
}
