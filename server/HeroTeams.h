// The players' line-ups for the Unmapped Moor and for the Sand Table.
#pragma once

#include <array>
#include <cstdint>

#include "Classes/Net/HeroTeamRecords.h"
#include "server/Account.h"

namespace sample {

using LineupIds = std::array<uint8_t, LineupCells>;  // ids of heroes by cell; 0: empty
const LineupIds& homeLineup(Account& owner);         // for the Sand Table
const LineupIds& unchartedLineup(Account& owner);    // for the Unmapped Moor

// Sends what the list of heroes doesn't contain: who is dead in the league, verses, and cells in the line-up.
void sendHeroExtras(Account& me);

}  // namespace sample
