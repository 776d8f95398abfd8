// Rounds of best of three are fought here once more: one that the player's game has won counts only if it was won here,
// too.
#pragma once

#include "Classes/Logic/BestOfThree/BestOfThree.h"
#include "server/UnseenFight.h"

namespace sample {

// `match` is what his game was told. Rounds count from 1.
UnseenFight best3Round(const BestOfThree::Match& match, int round, uint32_t seed);

}  // namespace sample
