// The ranking of the races. A player who wins against a better one takes his place.
#pragma once

#include "server/Account.h"

namespace sample {

struct Ladder {  // in World::sharedData(); the best player first
    std::vector<int64_t> places;
    double seasonEnds = 0;
    auto fields() { return std::tie(places, seasonEnds); }
};

Ladder& ladder(World& world);

int32_t placeOf(Account& me);       // the player's place, from 1 on; enters a new player into the ranking
int32_t placeInRaces(Account& me);  // as `placeOf`, but 0 below level 20
int32_t placeInClass(Account& me);  // among those of his rank

}  // namespace sample
