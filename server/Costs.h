// Pays prices that can consist of several things.
#pragma once

#include <span>

#include "Classes/Data/Goods.h"
#include "server/Account.h"

namespace sample {

// Takes all costs, or nothing and returns false. Sparks replace missing coins or missing dew, as the client
// offers.
bool payAll(Account& me, std::span<const Goods> costs);

}  // namespace sample
