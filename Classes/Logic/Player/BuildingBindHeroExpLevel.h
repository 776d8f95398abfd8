// The bonus that a tower gets from its heroes of one quality. Implemented in Buildings.cpp.
#pragma once

#include <cstdint>

struct T_BuildingBindHeroLevelInfo;

class BuildingBindHeroExpLevel {
public:
    // Sets the bonus by the heroes' experience, from which its level follows.
    void SetExp(uint8_t tower, uint8_t quality, uint32_t exp);
    // Sets the bonus by its level, for towers whose heroes' experience isn't known.
    void SetLevel(uint8_t tower, uint8_t quality, uint8_t level);

    uint32_t exp = 0;                                  // of all the tower's heroes of this quality
    const T_BuildingBindHeroLevelInfo* row = nullptr;  // null below the first level
    uint8_t tower = 0;                                 // as `towerKind` numbers it
    uint8_t quality = 0;                               // of the heroes, 0 to 2
};
