#include "Classes/Logic/Town/SoldierKinds.h"

#include "Classes/Data/SoldierTables.h"
#include "Classes/Data/TextTables.h"
#include "Classes/Logic/Player/Player.h"

const T_SoldierInfo* soldierKind(int soldier) { return soldierTables().GetSoldierInfo(uint16_t(soldier)); }
const T_SoldierLvlInfo* soldierLevel(int soldier, int higher) {
    const int level = GetMainPlayer()->GetSoldierLevel(uint16_t(soldier)) + higher;
    return soldierTables().GetSoldierLvlInfo(uint8_t(soldier), uint8_t(level));
}
std::string soldierName(int soldier) {
    const T_SoldierInfo* kind = soldierKind(soldier);
    return kind ? GetTextInfo(uint32_t(kind->NameId)) : "";
}
const SoldierDepend* missingFor(int soldier) {
    const T_SoldierInfo* kind = soldierKind(soldier);
    if (!kind) return nullptr;
    for (const SoldierDepend& need : kind->needs)
        if (GetMainPlayer()->GetSoldierLevel(uint16_t(need.id)) < need.level) return &need;
    return nullptr;
}
