// What the store sells besides sparks.
#pragma once

#include "server/Account.h"

namespace sample {

// False when the product is no gift, or the player has it already: nothing may be charged then.
bool sellGift(Account& buyer, int product);
// The same for packs that are on offer for some hours.
bool sellLimitedPack(Account& buyer, int product);
// What one of them brings on each of seven mornings, however late they come.
bool hasWeeklyPack(Account& me);
void giveWeeklyReward(Account& me);
// Sparks that were paid for bring presents, too.
void countBoughtSparks(Account& buyer, int sparks);

}  // namespace sample
