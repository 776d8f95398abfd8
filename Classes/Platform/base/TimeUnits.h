// Units of time as the player's language writes them; the texts define it.
#pragma once

#include "Classes/Platform/base/Helpers.h"

std::string timeUnitText(E_FormateTimeType unit, const std::string& number);  // "5h"
// "5 Std.": without others there is room for the word.
std::string timeUnitAlone(E_FormateTimeType unit, int64_t number);
