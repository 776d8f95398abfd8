// What changes in the player's town, for the screens that show it.
#pragma once

#include <cstdint>

#include "Classes/Platform/base/Signal.h"

namespace TownNews {

inline Signal<int32_t> houseChanged;  // its work or its level
inline Signal<> housesCounted;        // there is one more, or one less
inline Signal<int32_t> speedUpUsed;   // at this house
inline Signal<> paintChanged;         // on houses, or what comes with it
inline Signal<> spellsChanged;
inline Signal<float> spellsTicked;  // seconds

}  // namespace TownNews
