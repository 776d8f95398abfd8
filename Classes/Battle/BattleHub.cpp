#include "Classes/Battle/BattleHub.h"

BattleHub& BattleHub::get() {
    static BattleHub hub;
    return hub;
}

E_BattleStatus BattleHub::battleStatus() const {
    for (const BattleScreen* screen : screens)
        if (screen->GetStatus() != BattleClosed) return screen->GetStatus();
    return BattleClosed;
}

bool BattleHub::arenaFights() const {
    const int state = arenaState ? arenaState() : 0;
    return state == 3 || state == 4;
}
