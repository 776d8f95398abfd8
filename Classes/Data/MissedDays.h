// What it costs to sign in for a missed day.
#pragma once

#include <cstdint>

// Returns the price in credits, if the player has already paid for `index` missed days. Beyond the end of the
// list it is the first price.
int32_t GetRetroactiveCost(int32_t index);
