// The players' line-ups for the Unmapped Moor and for the Sand Table.
#pragma once

#include <array>

#include "server/Account.h"

namespace sample {

// Hero ids by cell; 0: empty.
const std::array<uint8_t, 9>& homeLineup(Account& owner);
const std::array<uint8_t, 9>& unchartedLineup(Account& owner);

// Sends what the list of heroes doesn't contain: who is dead in the league, verses, and cells in the line-up.
void sendHeroExtras(Account& me);

}  // namespace sample
