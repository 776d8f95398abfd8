// What the server has seen of a battle of two.
#pragma once

#include <map>
#include <vector>

#include "server/Account.h"

namespace sample {

// What each round that has ended looked like, frame by frame: see CoopField.
std::map<int, std::vector<uint64_t>> coopChecksums(Account& me);

}  // namespace sample
