// What battles bring for the fair.
#pragma once

#include "server/Account.h"

namespace sample {

// Before the battle's result is sent: its screen shows the token.
void dropFestivalItem(Account& winner);

}  // namespace sample
