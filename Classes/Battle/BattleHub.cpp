#include "Classes/Battle/BattleHub.h"

#include "Classes/Battle/SceneBattleInterface.h"
#include "Classes/Logic/Object/GameState.h"

// `Region::GetBaseHero` can't find the id 0, which the first boss may have.
const CBaseSoldier* BattleBoss::unit() const {
    for (const CBaseSoldier* hero : SceneBattleProcessor::Instance()->policy.sides[CampDefender].heroes)
        if (hero->objectId == id) return hero;
    return nullptr;
}

BattleHub& BattleHub::get() {
    static BattleHub hub;
    return hub;
}

E_BattleStatus BattleHub::battleStatus() const {
    for (const BattleScreen* screen : screens)
        if (screen->GetStatus() != BattleClosed) return screen->GetStatus();
    return BattleClosed;
}

const BattleMode& BattleHub::mode(int state) const {
    static const BattleMode plain;
    const auto found = modes.find(E_Game_State(state));
    return found == modes.end() ? plain : found->second;
}

const BattleSpells* BattleHub::givenSpells() const {
    const BattleSpells& spells = mode(gameState()).spells;
    return spells.levels ? &spells : nullptr;
}
