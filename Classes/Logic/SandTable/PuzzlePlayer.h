// The player at the sand table, as other features ask about him: his stamina and how far he has come.
#pragma once

#include <cstdint>

void InstallSandTable();

struct PuzzlePlayer {
    uint16_t stamina = 0;
    int32_t exp = 0;
    uint8_t level = 1;
    int32_t staminaPurchases = 0;  // today

    bool IsActive() const { return stamina || exp; }
};

PuzzlePlayer* GetPuzzlePlayer();
