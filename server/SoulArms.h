// Heirlooms.
#pragma once

#include "Classes/Net/SoulArmsRecords.h"
#include "server/Account.h"

namespace sample {

// What a battle won brings for them.
void bringWhetstones(Account& me, int battles);
// Which one the awakened of a family wear; null without one.
const SoulArmsInfoNode* heirloomOf(Account& owner, uint16_t mark);

}  // namespace sample
