// What changes about soldiers, for the screens that show it.
#pragma once

#include <cstdint>

#include "Classes/Platform/base/Signal.h"

namespace SoldierNews {

inline Signal<> queueChanged;                  // who is there, or on his way
inline Signal<int32_t> squadChanged;           // who stands at this barracks
inline Signal<> levelsChanged;                 // what the Drill School teaches
inline Signal<uint16_t, int> soldiersDonated;  // so many of this kind have gone to help with a task

}  // namespace SoldierNews
