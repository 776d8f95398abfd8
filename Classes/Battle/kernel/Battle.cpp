#include "Classes/Battle/kernel/Battle.h"

#include <algorithm>

Battle::Battle(const BattleTables& tables, AStarWalk& walk)
    : tables(tables),
      walk(walk),
      region(tables, walk),
      policy(region, walk),
      operation(tables, walk),
      magic(*this) {}

void Battle::halt(CBaseObject& unit) {
    CBaseSoldier* soldier = walker(&unit);
    if (!soldier || (!soldier->pathLength && soldier->moveState == MoveState::Idle)) return;
    soldier->ClearPath();
    tell(battle::Stops{unit});
}

void Battle::fall(CBaseObject& unit) {
    if (unit.secondLife) {
        unit.secondLife = false;
        unit.hp = unit.maxHp;
        tell(battle::Returns{unit, unit.hp});
    } else {
        policy.deleteINode(unit);
        tell(battle::Falls{unit});
    }
}

int64_t Battle::reflected(CBaseObject& target, int64_t damage) {
    const int part = std::max<int>(target.buffs.reflect, target.buffs.reflectOnce);
    target.buffs.reflectOnce = 0;
    return battle::whole64(double(damage) * std::min(battle::percent(part), 1.0));
}

void Battle::gainMP(CBaseObject& unit, int amount, uint16_t skill) {
    if (unit.AddMP(amount)) tell(battle::GainsMP{unit, skill});
}
