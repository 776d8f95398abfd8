// Many ways lead through a house that the player may not have yet.
#pragma once

#include <string>

#include "Classes/Data/HouseKinds.h"

// What brings him nearer to it: the shop, patience, or whatever the shop itself would ask for first.
std::string whyNoHouse(uint16_t house);
bool mayBuild(uint16_t house);                     // he may have it today
std::string lampFirst(uint16_t house, int level);  // to have it, or one more
