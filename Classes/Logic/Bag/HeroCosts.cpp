#include "Classes/Logic/Bag/HeroCosts.h"

#include "Classes/Logic/Bag/CItemMgr.h"
#include "Classes/Logic/Player/Player_Res.h"

int resourceOfCost(const Goods& cost) {
    constexpr int resources[] = {0, 1, 2, 4, 5, 6, 7, 8, 9, 0, 3};
    return cost.type > 0 && size_t(cost.type) < std::size(resources) ? resources[cost.type] : 0;
}

int64_t heldForCost(const Goods& cost) {
    if (cost.type == CostItem) return CItemMgr::Instance()->GetItemNumByID(uint16_t(cost.id));
    return GetPlayerRes(resourceOfCost(cost)).value;
}

bool isCostMet(const Goods& cost) {
    return (cost.type == CostItem || resourceOfCost(cost)) && heldForCost(cost) >= cost.amount;
}

HeroCostState stateOfCosts(std::span<const Goods> costs) {
    bool money = true, crystal = true;
    for (const Goods& cost : costs) {
        if (isCostMet(cost)) continue;
        if (cost.type != CostMoney && cost.type != CostCrystal) return CostsShort;
        (cost.type == CostMoney ? money : crystal) = false;
    }
    return money ? crystal ? CostsMet : CrystalShort : crystal ? MoneyShort : CostsShort;
}
