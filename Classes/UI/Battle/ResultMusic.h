// What is heard after a battle.
#pragma once

#include "Classes/Platform/device/AudioManager.h"

inline void playResultMusic(bool won, bool repeats = false) {
    constexpr uint16_t victory = 801, defeat = 802;
    AudioManager::Instance()->PlayBackground(won ? victory : defeat, repeats);
}
