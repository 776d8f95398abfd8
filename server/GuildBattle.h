// What raids tell the battle between clubs. An attack counts from its beginning, also for whoever ends the game amid
// it.
#pragma once

#include "server/Account.h"

namespace sample {

void beginClubBattle(Account& me);
void breakOffClubBattle(Account& me);

}  // namespace sample
