// Whether the player has what something costs. The `type` of each cost is an E_CostType.
#pragma once

#include <span>

#include "Classes/Data/RewardKinds.h"

int64_t heldForCost(const Goods& cost);  // how much the player has of what is to be paid; 0 for unknown kinds
bool isCostMet(const Goods& cost);       // false for unknown kinds

enum HeroCostState {
    CostsMet,
    MoneyShort,    // only coins are missing
    CrystalShort,  // only dew is missing
    CostsShort,    // something else is missing, or both coins and dew
};
HeroCostState stateOfCosts(std::span<const Goods> costs);
