// Pays costs and gives rewards in the format that most offers have (RewardKinds.h).
#pragma once

#include <optional>

#include "Classes/Data/Goods.h"
#include "server/Purse.h"

namespace sample {

// The currency of a type of reward; none if it isn't a currency, such as an item.
std::optional<Money> moneyOf(int rewardType);
bool has(Account& me, const Goods& cost);
// Takes the cost. If there isn't enough, it takes nothing and returns false.
bool take(Account& me, const Goods& cost);
// Gives a currency, items or keepsakes. Heroes, pets and eggs aren't given: their features do that.
void give(Account& me, const Goods& reward);

}  // namespace sample
