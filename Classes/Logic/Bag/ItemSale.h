// Selling items and runes.
#pragma once

#include <cstdint>

struct T_ItemInfo;

// Returns the resource (`Resource::Kind`) that an item is sold for; 0: none.
int resourceOfSale(const T_ItemInfo& item);
// Returns how many of an item the player can sell now; -1: none. If he can't hold more of the resource, a
// message says so.
int mostToSell(uint16_t id);
