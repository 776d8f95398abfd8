// What other features need of the fair: its brass buttons, and its tin pig.
#pragma once

#include "server/Account.h"

namespace sample {

// Adds buttons, and sends the game how many the player has now.
void giveFairButtons(Account& me, int count);
// Sells the tin pig (FairStalls.cpp). Returns false if the store's `product` isn't the pig, or the pig isn't
// for sale now. Then nothing may be charged.
bool sellTinPig(Account& buyer, int product);

}  // namespace sample
