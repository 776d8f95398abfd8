// The rank that battle power brings.
#pragma once

#include "server/Account.h"

namespace sample {

int nobleRank(Account& me);

}  // namespace sample
