// What staying for a while brings, one step after the other.
#pragma once

#include <cstdint>
#include <vector>

struct T_OnlineAwardInfo {
    int32_t Time = 0;  // seconds since the player came
    uint32_t TextID = 0;
    int32_t Gold = 0;
};

using OnlineAwardTable = std::vector<T_OnlineAwardInfo>;
// Null after the last one.
const T_OnlineAwardInfo* GetOnlineAwardInfo(int step);
