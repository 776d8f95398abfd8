// Heirlooms: rewards for battles, and what heroes wear.
#pragma once

#include "Classes/Net/SoulArmsRecords.h"
#include "server/Account.h"

namespace sample {

// Gives whetstones for this number of won battles, up to the daily limit. Without the smithy, a player gets
// none.
void giveWhetstones(Account& me, int battles);
// The heirloom that the awakened heroes of a family wear; null if there is none.
const SoulArmsInfoNode* heirloomOf(Account& owner, uint16_t mark);

}  // namespace sample
