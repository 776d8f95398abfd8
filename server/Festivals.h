// Festivals, and the tokens that victories bring for them.
#pragma once

#include "server/Account.h"

namespace sample {

bool isAppleFair(Account& me);  // whether it is open for this player now

// Gives the winner of a battle or contest a token while the Apple Fair is open. After a battle, it has to be
// called before the result is sent, since the result's screen shows the token.
void dropFestivalItem(Account& winner);

}  // namespace sample
