// Costs of waking guardians, of raising fates and peak levels, and of getting and improving skins. The `type`
// of each is an E_CostType.
#pragma once

#include <span>

#include "Classes/Data/RewardKinds.h"

int64_t heldForCost(const Goods& cost);
// False for unknown kinds of costs.
bool isCostMet(const Goods& cost);

// Credits can replace missing coins or missing dew, but not both.
enum HeroCostState { CostsMet, MoneyShort, CrystalShort, CostsShort };
HeroCostState stateOfCosts(std::span<const Goods> costs);
