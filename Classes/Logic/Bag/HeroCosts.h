// What it takes to wake guardians, raise fates and mend clothes. Their lists number the kinds alike: eight
// resources, and items.
#pragma once

#include <span>

#include "Classes/Data/Goods.h"

enum HeroCostKind { CostMoney = 1, CostCrystal = 2, CostItem = 9 };

int64_t heldForCost(const Goods& cost);
// Never for a kind that isn't known.
bool isCostMet(const Goods& cost);

// Credits can stand in for coins or for dew, but not for both.
enum HeroCostState { CostsMet, MoneyShort, CrystalShort, CostsShort };
HeroCostState stateOfCosts(std::span<const Goods> costs);
