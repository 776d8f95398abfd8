// For tests: how the server has played a battle of two players.
#pragma once

#include <map>
#include <vector>

#include "server/Account.h"

namespace sample {

// Returns the checksums of each frame, by round, for the rounds that have ended: see CoopField.
std::map<int, std::vector<uint64_t>> coopChecksums(Account& me);

}  // namespace sample
