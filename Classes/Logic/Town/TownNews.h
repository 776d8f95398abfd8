// Changes in the player's town, for the screens that show them.
#pragma once

#include <cstdint>

#include "Classes/Platform/base/Signal.h"

namespace TownNews {

inline Signal<int32_t> houseChanged;  // the work or level of this building
inline Signal<> housesCounted;        // the number of buildings may have changed
inline Signal<int32_t> speedUpUsed;   // a speed-up was used for this building
inline Signal<> paintChanged;         // skins of buildings, or their talents
inline Signal<> spellsChanged;
inline Signal<float> spellsTicked;  // sent once a second; value: the seconds since the last time

}  // namespace TownNews
