#include "Classes/Logic/Bag/GearUpgrade.h"

#include "Classes/Data/GearTables.h"
#include "Classes/Data/ItemTables.h"
#include "Classes/Logic/Bag/CItemMgr.h"
#include "Classes/Logic/Bag/ItemUse.h"

bool canUpgradeGear(uint16_t id) {
    const CItemMgr& bag = *CItemMgr::Instance();
    const T_ItemInfo* item = itemTables().GetItemDBInfo(id);
    const T_EquipmentLvlInfo* gear = item ? gearTables().GetConsumeItemInfo(id) : nullptr;
    const T_EquipmentInfo* family = gear ? gearTables().GetEquipmentFamily(id) : nullptr;
    if (!family || gear->Lvl >= family->Levels.size()) return false;

    const int needed = GetItemLogicType(id) == LogicRune ? std::max(gear->RuneNum, 1) : 1;
    const bool hasMaterial =
        !gear->ItemId || bag.GetItemNumByID(uint16_t(gear->ItemId)) >= std::max(gear->ItemCount, 1);
    if (bag.GetItemNumByID(id) < needed || !hasMaterial) return false;

    const uint16_t next = family->Levels[gear->Lvl].Id;
    const T_ItemInfo* nextItem = itemTables().GetItemDBInfo(next);
    if (nextItem && bag.isOwned(next) && bag.GetItemNumByID(next) >= nextItem->StackNum) return false;
    return playerItemUse->CheckUseItemValid(id) == 0;
}
