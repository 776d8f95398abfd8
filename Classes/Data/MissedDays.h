// What it costs to sign in for a missed day.
#pragma once

#include <cstdint>

// Returns the price in sparks of the next missed day, if the player has already paid for `paidDays` of them.
// Beyond the end of the list it is the first price.
int32_t GetRetroactiveCost(int32_t paidDays);
