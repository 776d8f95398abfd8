// What the store sells besides sparks.
#pragma once

#include "server/Account.h"

namespace sample {

// Sells a gift. False: `product` isn't one, or the player has it already or too little battle power for it;
// then nothing may be charged.
bool sellGift(Account& buyer, int product);
// Sells a pack that is on offer for some hours (LimitedPacks.cpp). False: as for `sellGift`.
bool sellLimitedPack(Account& buyer, int product);
// The weekly gift also contains a reward for each of seven days. Days without a login aren't lost.
// `hasWeeklyPack`: whether some of these rewards are left. `giveWeeklyReward` gives one of them.
bool hasWeeklyPack(Account& me);
void giveWeeklyReward(Account& me);
// Counts sparks that a player has bought, since some gifts are for them.
void countBoughtSparks(Account& buyer, int sparks);

}  // namespace sample
