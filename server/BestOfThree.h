// Plays rounds of best of three on the server. A round counts as won only if the player wins it here, too.
#pragma once

#include "Classes/Logic/BestOfThree/BestOfThree.h"
#include "server/UnseenFight.h"

namespace sample {

// What a match adds to the player's score.
constexpr uint32_t ScoreOfWonMatch = 30, ScoreOfLostMatch = 5;

// `match` holds the records that the client was sent. Rounds count from 1.
UnseenFight best3Round(const BestOfThree::Match& match, int round, uint32_t seed);

}  // namespace sample
