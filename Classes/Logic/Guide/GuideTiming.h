// Where guides give way to the player.
#pragma once

#include <functional>

#include "Classes/Logic/Guide/Guides.h"

namespace GuideTiming {

// None begins by itself while one of these says that something can't wait for it.
void waitWhile(std::function<bool()> urgent);
// So long not even what a window offers: the player looks for something else there.
void keepQuietFor(double seconds);
// The lessons of the first hour build on each other: closing a window doesn't break them off.
bool survivesClosing(Guide guide);

}  // namespace GuideTiming
