// The fairs, and what battles bring for them.
#pragma once

#include "server/Account.h"

namespace sample {

bool isAppleFair(Account& me);  // now, on his hill

// Before the battle's result is sent: its screen shows the token.
void dropFestivalItem(Account& winner);

}  // namespace sample
