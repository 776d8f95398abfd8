// The ranking of the races. A player who wins against a better one takes his place.
#pragma once

#include <vector>

#include "server/Account.h"

namespace sample {

struct Ladder {                   // in World::sharedData()
    std::vector<int64_t> places;  // the players' ids, the best first
    double seasonEnds = 0;        // in milliseconds, as from `now()` (Clock.h)
    auto fields() { return std::tie(places, seasonEnds); }
};

Ladder& ladder(World& world);

// Returns the player's place, from 1 on. Enters a new player into the ranking.
int32_t placeOf(Account& me);
// Like `placeOf`, but returns 0 for beginners: nobody races against them while they are away, and lost raids
// cost them no ribbons.
int32_t placeInRaces(Account& me);
int32_t placeInClass(Account& me);  // the player's place among those with the same title

}  // namespace sample
