// The line-up with which a player goes everywhere outside his town.
#pragma once

#include <array>

#include "server/Account.h"

namespace sample {

// Heroes by cell; 0: empty.
const std::array<uint8_t, 9>& homeLineup(Account& owner);
const std::array<uint8_t, 9>& moorLineup(Account& owner);

// What the lists of heroes don't say: who has fallen in the league, inscriptions, places in the line-up.
void sendHeroExtras(Account& me);

}  // namespace sample
