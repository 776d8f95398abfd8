// What raids tell the league.
#pragma once

#include "server/Account.h"

struct MSG_RESP_FINISHBATTLE;

namespace sample {

void fallInLeague(Account& me, uint8_t hero);
bool isDownInLeague(Account& me, uint8_t hero);
// Adds what it brings, and moves the player up.
void finishLeague(Account& me, MSG_RESP_FINISHBATTLE& m, bool won);

}  // namespace sample
