// Upgrading pieces of equipment and runes in the bag.
#pragma once

#include <cstdint>

// Whether this line or rune has a next level, the player has the runes and the item that it takes, and there
// is room for the result. Checks neither the red ink nor the number of lines.
bool canUpgradeGear(uint16_t id);
