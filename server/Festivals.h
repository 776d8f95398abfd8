// Festivals, and the tokens that battles bring for them.
#pragma once

#include "server/Account.h"

namespace sample {

bool isAppleFair(Account& me);  // whether it is open for this player now

// Gives the winner of a battle a token while the Apple Fair is open. Has to be called before the result is
// sent, since the result's screen shows the token.
void dropFestivalItem(Account& winner);

}  // namespace sample
