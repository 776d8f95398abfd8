// The player's progress at the sand table and in the uncharted lands, for code that can't use their classes,
// which implement these functions.
#pragma once

#include <cstdint>

struct SandTableProgress {
    uint16_t stamina = 0;
    int32_t exp = 0;
    uint8_t level = 1;
    int32_t staminaPurchases = 0;  // today

    bool IsActive() const { return stamina || exp; }
};
const SandTableProgress& sandTableProgress();

struct UnchartedProgress {
    bool isActive = false;
    int stamina = 0;
};
UnchartedProgress unchartedProgress();
