// When guides wait for the player. StepManager.cpp defines these functions.
#pragma once

#include <functional>

#include "Classes/Logic/Guide/Guides.h"

namespace GuideTiming {

// Adds a function. While any function that was added returns true, guides begin only by
// `StepManager::CheckGuideByFormShow`.
void waitWhile(std::function<bool()> isUrgent);
// For `seconds` seconds, no guide begins by `StepManager::CheckGuideByFormShow`, which windows call when they
// open.
void keepQuietFor(double seconds);
// Whether a tap on a window's close button leaves the window open during this guide. It does so for the first
// guides, since they build on each other. A button at which the guide points still works.
bool keepsWindowsOpen(Guide guide);

// The levels of the Great Lamp from which guides lead to these buildings.
constexpr int ClubHouseFromLevel = 6, CarvedPostFromLevel = 16;

}  // namespace GuideTiming
