// What the tables ask for raising guardians, fates and clothes: several things at once.
#pragma once

#include <span>

#include "Classes/Data/Goods.h"
#include "server/Account.h"

namespace sample {

// Takes all of it, or nothing. Sparks stand in for missing coins, or for missing dew, as the game offers.
bool payAll(Account& me, std::span<const Goods> costs);

}  // namespace sample
