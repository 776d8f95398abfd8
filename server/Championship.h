// What others do for a player's championship.
#pragma once

#include "server/Account.h"

namespace sample {

void fightInChampionshipAgain(Account& me, int times);

}  // namespace sample
