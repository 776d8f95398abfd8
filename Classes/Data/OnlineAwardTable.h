// Rewards for staying in the game, which are given one after the other.
#pragma once

#include <cstdint>
#include <vector>

struct T_OnlineAwardInfo {
    int32_t Time = 0;  // seconds since the login
    uint32_t TextID = 0;
    int32_t Gold = 0;
};

using OnlineAwardTable = std::vector<T_OnlineAwardInfo>;
// Returns null after the last reward.
const T_OnlineAwardInfo* GetOnlineAwardInfo(int step);
