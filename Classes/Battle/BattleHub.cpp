#include "Classes/Battle/BattleHub.h"

BattleHub& BattleHub::get() {
    static BattleHub hub;
    return hub;
}

bool BattleHub::arenaFights() const {
    const int state = arenaState ? arenaState() : 0;
    return state == 3 || state == 4;
}
