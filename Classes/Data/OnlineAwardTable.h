// Rewards for staying in the game, which are given one after the other.
#pragma once

#include <cstdint>

struct T_OnlineAwardInfo {
    int32_t Time = 0;     // seconds since the login
    uint32_t TextID = 0;  // a text that names the reward
    int32_t Gold = 0;     // the reward, in coins
};

// `step`: the number of rewards before this one. Returns null after the last reward.
const T_OnlineAwardInfo* GetOnlineAwardInfo(int step);
