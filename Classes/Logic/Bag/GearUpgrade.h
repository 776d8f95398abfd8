// Upgrading runes and lines of verses, which are the heroes' equipment, in the bag.
#pragma once

#include <cstdint>

// Whether this line or rune has a next level, the player has the runes and the item that it takes, and there
// is room for the result. It doesn't check the red ink, and of lines only whether he has one.
bool canUpgradeGear(uint16_t id);
