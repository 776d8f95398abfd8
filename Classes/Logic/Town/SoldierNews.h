// Changes of the player's soldiers, for the screens that show them.
#pragma once

#include <cstdint>

#include "Classes/Platform/base/Signal.h"

namespace SoldierNews {

inline Signal<> queueChanged;                  // training queues may have changed
inline Signal<int32_t> squadChanged;           // the number of trained soldiers in this barracks
inline Signal<> levelsChanged;                 // soldiers' levels, or the upgrade in the Drill School
inline Signal<uint16_t, int> soldiersDonated;  // kind and number of soldiers who were given for a task

}  // namespace SoldierNews
