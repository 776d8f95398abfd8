// Whether the player has what something costs. The `type` of each cost is an E_CostType.
#pragma once

#include <span>

#include "Classes/Data/RewardKinds.h"

int64_t heldForCost(const Goods& cost);
// False for unknown kinds of costs.
bool isCostMet(const Goods& cost);

// MoneyShort, CrystalShort: only coins or only dew are missing.
enum HeroCostState { CostsMet, MoneyShort, CrystalShort, CostsShort };
HeroCostState stateOfCosts(std::span<const Goods> costs);
