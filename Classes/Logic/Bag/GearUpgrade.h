// Upgrading runes and lines of verses, which are the heroes' equipment, in the bag.
#pragma once

#include <cstdint>

// Whether this line or rune has a next level, the player has enough runes (of a line, one is enough) and the
// item that the upgrade takes, and there is room for the result. It doesn't check the red ink.
bool canUpgradeGear(uint16_t id);
