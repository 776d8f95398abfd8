// A race that a player has run on his screen is run here once more, from what his game went by: only what has happened
// in both counts.
#pragma once

#include <span>
#include <vector>

#include "Classes/Net/NetCenter/RacingMessages.h"
#include "server/Account.h"
#include "server/UnseenRace.h"

namespace sample {

// What his game is told of them, and will have before it.
void knowRivals(Account& me, std::span<const NewRacingEnemyInfo> rivals,
                std::vector<NewRacingEnemyInfoXData> more);
// The race begins with his heroes as they are now, and he says where he has put them. Returns its seed, which nobody
// has known while he placed them.
uint32_t startRace(Account& me);
UnseenRace runAgain(Account& me, int64_t rival);

}  // namespace sample
