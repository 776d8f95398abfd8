// Upgrading pieces of equipment and runes in the bag.
#pragma once

#include <cstdint>

// Whether an item has a next level, and the player has the other items that it takes, and room for the
// improved one. Doesn't check the ink, nor whether there are enough lines.
bool canUpgradeGear(uint16_t id);
