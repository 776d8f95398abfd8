#pragma once

#include <cstdint>

// How many the player has of an item or a rune. CItemMgr.cpp defines it: this header is for files that need
// nothing else of the bag.
int itemsHeld(int32_t item);
