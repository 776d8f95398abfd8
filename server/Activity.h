// The fair and its brass buttons.
#pragma once

#include "server/Account.h"

namespace sample {

void giveFairButtons(Account& me, int count);
// Sells the fair's tin pig. False: `product` isn't the pig, or it isn't for sale now. Then nothing may be
// charged.
bool sellTinPig(Account& buyer, int product);

}  // namespace sample
