// The store's gifts and limited packs.
#pragma once

#include "server/Account.h"

namespace sample {

// Sells a gift. Returns false if `product` isn't a gift, or if the player has it already or has too little
// battle power for it. Then nothing may be charged.
bool sellGift(Account& buyer, int product);
// Sells a pack that is on offer for some hours (LimitedPacks.cpp). False: nothing may be charged.
bool sellLimitedPack(Account& buyer, int product);
// The weekly gift also contains a reward for each of seven days. Days without a login aren't lost.
bool hasWeeklyPack(Account& me);     // whether rewards of the weekly gift are left
void giveWeeklyReward(Account& me);  // gives one reward of the weekly gift, if one is left
// Counts sparks that a player has bought, since some gifts are for them.
void countBoughtSparks(Account& buyer, int sparks);

}  // namespace sample
