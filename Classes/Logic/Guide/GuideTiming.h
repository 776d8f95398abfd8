// When guides wait for the player.
#pragma once

#include <functional>

#include "Classes/Logic/Guide/Guides.h"

namespace GuideTiming {

// No guide begins by itself while one of these functions returns true.
void waitWhile(std::function<bool()> urgent);
// For `seconds` seconds, windows don't begin their guides when they open, since the player has opened them
// for another reason.
void keepQuietFor(double seconds);
// Whether windows stay open during this guide, even if the player taps their close button: the first guides
// build on each other.
bool keepsWindowsOpen(Guide guide);

// The levels of the Great Lamp from which guides lead to these buildings.
constexpr int ClubHouseFromLevel = 6, CarvedPostFromLevel = 16;

}  // namespace GuideTiming
