// Heirlooms.
#pragma once

#include "Classes/Net/SoulArmsRecords.h"
#include "server/Account.h"

struct MSG_REQUEST_USEITEM;

namespace sample {

// Books for the smith: what message 2504 uses in this way.
enum { FeedSoulArms = 9 };
void useForSoulArms(Account& me, const MSG_REQUEST_USEITEM& m);
// What a battle won brings for them.
void bringWhetstones(Account& me, int battles);
// Draws a skill; false for things that don't.
bool polish(Account& me, uint16_t item);
// Which one the awakened of a family wear; null without one.
const SoulArmsInfoNode* heirloomOf(Account& owner, uint16_t mark);

}  // namespace sample
