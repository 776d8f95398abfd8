// The fair, and the brass buttons with which its games are paid.
#pragma once

#include "server/Account.h"

namespace sample {

void giveFairButtons(Account& me, int count);
// False when it isn't for sale: nothing may be charged then.
bool sellTinPig(Account& buyer, int product);

}  // namespace sample
