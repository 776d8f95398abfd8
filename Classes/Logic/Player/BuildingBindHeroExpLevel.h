// The bonus that a tower gets from its heroes of one quality.
#pragma once

#include <cstdint>

struct T_BuildingBindHeroLevelInfo;

class BuildingBindHeroExpLevel {
public:
    void SetExp(uint8_t kind, uint8_t slot, uint32_t exp);
    void SetLevel(uint8_t kind, uint8_t slot, uint8_t level);

    uint32_t exp = 0;
    const T_BuildingBindHeroLevelInfo* row = nullptr;  // null below the first level
    uint8_t kind = 0;                                  // kind of tower
    uint8_t slot = 0;                                  // quality of the heroes, 0 to 2
};
