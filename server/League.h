// Which heroes are dead in the league, and the prizes of its battles.
#pragma once

#include "server/Account.h"

struct MSG_RESP_FINISHBATTLE;

namespace sample {

bool isDeadInLeague(Account& me, uint8_t hero);  // `hero`: the hero's id
// Pays the prize of a league battle and adds it to the battle's report. Counts a victory.
void finishLeague(Account& me, MSG_RESP_FINISHBATTLE& m, bool won);

}  // namespace sample
