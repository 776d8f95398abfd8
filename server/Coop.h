// For tests: how the server has played a battle of two players.
#pragma once

#include <map>
#include <vector>

#include "server/Account.h"

namespace sample {

// Returns the checksums of all frames of the player's battle (see CoopField), by round, from 1. Only rounds
// that have ended are included.
std::map<int, std::vector<uint64_t>> coopChecksums(Account& me);

}  // namespace sample
