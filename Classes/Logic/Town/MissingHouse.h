// Texts for features that need a building which the player doesn't have yet. `house` is one of `Houses`.
#pragma once

#include <string>

#include "Classes/Data/HouseKinds.h"

// What the player has to do for this building: buy it, wait until it is finished, or first meet its
// conditions.
std::string whyNoHouse(uint16_t house);
bool mayBuild(uint16_t house);  // the player has none yet, and meets its conditions
// Returns a text for the player: the Great Lamp needs this level before he can have this building, or one
// more of its kind.
std::string neededLampText(uint16_t house, int level);
