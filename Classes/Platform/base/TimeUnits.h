// Writes units of time in the player's language, as its texts define them. Classes/Data/ShortTexts.cpp
// implements this.
#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "Classes/Platform/base/NumberTexts.h"

struct TimePart {
    E_FormateTimeType unit;
    std::string digits;  // as they are shown: "5", "05" or "00"
};
std::string timeText(const std::vector<TimePart>& parts);  // "3d5h"

// `number` can also be "05" or "1.5".
std::string timeUnitText(E_FormateTimeType unit, const std::string& number);  // "5h"
// A single unit, which has space for a longer word: "5 Std.".
std::string timeUnitAlone(E_FormateTimeType unit, int64_t number);
