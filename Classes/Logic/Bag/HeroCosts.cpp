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
    bool lacksMoney = false, lacksCrystal = false;
    for (const Goods& cost : costs) {
        if (isCostMet(cost)) continue;
        if (cost.type == CostMoney)
            lacksMoney = true;
        else if (cost.type == CostCrystal)
            lacksCrystal = true;
        else
            return CostsShort;
    }
    if (lacksMoney && lacksCrystal) return CostsShort;
    if (lacksMoney) return MoneyShort;
    return lacksCrystal ? CrystalShort : CostsMet;
}
