#pragma once

#include <cstdint>

// How many the player has of an item or a rune.
int itemsHeld(int32_t item);
