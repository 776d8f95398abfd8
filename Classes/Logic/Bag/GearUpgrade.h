// Upgrading pieces of equipment and runes in the bag.
#pragma once

#include <cstdint>

// Whether the player has what the next level of an item costs, and room for the improved item.
bool canUpgradeGear(uint16_t id);
