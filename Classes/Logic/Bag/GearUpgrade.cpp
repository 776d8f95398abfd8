#include "Classes/Logic/Bag/GearUpgrade.h"

#include <algorithm>

#include "Classes/Data/GearTables.h"
#include "Classes/Data/ItemTables.h"
#include "Classes/Logic/Bag/CItemMgr.h"
#include "Classes/Logic/Bag/ItemUse.h"

bool canUpgradeGear(uint16_t id) {
    const CItemMgr& bag = *CItemMgr::Instance();
    const T_ItemInfo* item = itemTables().GetItemDBInfo(id);
    const T_EquipmentLvlInfo* gear = item ? gearTables().GetConsumeItemInfo(id) : nullptr;
    const T_EquipmentLvlInfo* next = gear ? gearTables().nextGearLevel(id) : nullptr;
    if (!next) return false;

    const int needed = GetItemLogicType(id) == LogicRune ? std::max(gear->RuneNum, 1) : 1;
    const bool hasMaterial =
        !gear->ItemId || bag.GetItemNumByID(uint16_t(gear->ItemId)) >= std::max(gear->ItemCount, 1);
    if (bag.GetItemNumByID(id) < needed || !hasMaterial) return false;

    if (bag.isOwned(next->Id) && bag.stackFull(next->Id, 1)) return false;
    return playerItemUse->CheckUseItemValid(id) == 0;
}
