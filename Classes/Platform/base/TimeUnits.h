// Units of time as the player's language writes them; the texts define it.
#pragma once

#include <vector>

#include "Classes/Platform/base/Helpers.h"

struct TimePart {
    E_FormateTimeType unit;
    std::string digits;  // "00" holds a place between others
};
std::string timeText(const std::vector<TimePart>& parts);  // "3d 5h"

std::string timeUnitText(E_FormateTimeType unit, const std::string& number);  // "5h"
// "5 Std.": without others there is room for the word.
std::string timeUnitAlone(E_FormateTimeType unit, int64_t number);
