#include "Classes/Logic/Bag/HeroCosts.h"

#include "Classes/Logic/Bag/CItemMgr.h"
#include "Classes/Logic/Player/Player_Res.h"

int64_t heldForCost(const Goods& cost) {
    if (cost.type == CostItem) return CItemMgr::Instance()->GetItemNumByID(uint16_t(cost.id));
    return GetPlayerRes(resourceOfCost(cost.type)).value;
}

bool isCostMet(const Goods& cost) {
    return (cost.type == CostItem || resourceOfCost(cost.type)) && heldForCost(cost) >= cost.amount;
}

HeroCostState stateOfCosts(std::span<const Goods> costs) {
    bool money = true, crystal = true;
    for (const Goods& cost : costs) {
        if (isCostMet(cost)) continue;
        if (cost.type != CostMoney && cost.type != CostCrystal) return CostsShort;
        (cost.type == CostMoney ? money : crystal) = false;
    }
    if (money) return crystal ? CostsMet : CrystalShort;
    return crystal ? MoneyShort : CostsShort;
}
