// The heroes who have died in the league today, and the prizes of its battles.
#pragma once

#include "server/Account.h"

struct MSG_RESP_FINISHBATTLE;

namespace sample {

bool isDeadInLeague(Account& me, uint8_t hero);
// Adds the prize of a league battle to its report. After a victory the player enters the next stage.
void finishLeague(Account& me, MSG_RESP_FINISHBATTLE& m, bool won);

}  // namespace sample
