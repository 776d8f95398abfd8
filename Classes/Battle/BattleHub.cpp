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

const BattleSpells* BattleHub::givenSpells() const {
    const auto mode = spells.find(E_Game_State(gameState()));
    return mode == spells.end() ? nullptr : &mode->second;
}
