// Simulates a race again on the server, from the same data as in the player's game. His victory counts only
// if he wins here, too.
#pragma once

#include <span>
#include <vector>

#include "Classes/Net/NetCenter/RacingMessages.h"
#include "server/Account.h"
#include "server/UnseenRace.h"

namespace sample {

// Stores what the player's game is sent about his opponents, since it uses these values in the race.
// `extras`: further values of opponents who are real players.
void storeRivals(Account& me, std::span<const NewRacingEnemyInfo> rivals,
                 std::vector<NewRacingEnemyInfoXData> extras);
// Starts a race with the player's heroes as they are now, and returns its random seed. Called when he has
// placed them, so that he couldn't know the seed before.
uint32_t startRace(Account& me);
// Simulates the player's last race, which was against `rival`. If `storeRivals` hasn't stored this opponent,
// the player loses.
UnseenRace runAgain(Account& me, int64_t rival);

}  // namespace sample
