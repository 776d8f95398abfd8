// Costs and rewards as most offers write them (RewardKinds.h).
#pragma once

#include <optional>

#include "Classes/Data/Goods.h"
#include "server/Purse.h"

namespace sample {

// None for things, heroes and pets.
std::optional<Money> moneyOf(int rewardType);
bool has(Account& me, const Goods& cost);
// False, and nothing is taken, if there isn't enough.
bool take(Account& me, const Goods& cost);
void give(Account& me, const Goods& reward);

}  // namespace sample
