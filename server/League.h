// Who may still fight in the league today, and what its battles bring.
#pragma once

#include "server/Account.h"

struct MSG_RESP_FINISHBATTLE;

namespace sample {

bool isDownInLeague(Account& me, uint8_t hero);
// Adds what it brings, and moves the player up.
void finishLeague(Account& me, MSG_RESP_FINISHBATTLE& m, bool won);

}  // namespace sample
