// The player at the sand table, as other features ask about him. Nothing fills him yet.
#pragma once

#include <cstdint>

struct PuzzlePlayer {
    uint16_t stamina = 0;
    int32_t exp = 0;
    uint8_t level = 1;
    uint8_t staminaPurchases = 0;  // today

    bool IsActive() const { return stamina || exp; }
};

PuzzlePlayer* GetPuzzlePlayer();
