// How far heroes bound to a tower have strengthened it, for one quality of heroes.
#pragma once

#include <cstdint>

struct T_BuildingBindHeroLevelInfo;

class BuildingBindHeroExpLevel {
public:
    void SetExp(uint8_t kind, uint8_t slot, uint32_t exp);
    void SetLevel(uint8_t kind, uint8_t slot, uint8_t level);

    uint32_t exp = 0;
    const T_BuildingBindHeroLevelInfo* row = nullptr;  // null below the first level
    uint8_t kind = 0;                                  // of tower
    uint8_t slot = 0;                                  // 0 to 2
};
