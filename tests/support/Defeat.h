// Ends a battle early.
#pragma once

#include "Classes/Battle/kernel/SceneBattleProcessor.h"

// Kills all heroes and soldiers of a side at once, but destroys no buildings.
inline void defeat(E_Game_Camp_State side) {
    Battle& battle = *SceneBattleProcessor::Instance();
    const auto units = battle.policy.side(side);
    for (const auto& group : {units.soldiers, units.heroes})
        for (CBaseSoldier* unit : group) {
            unit->hp = 0;
            battle.FightLossTotal(*unit);
            battle.policy.deleteINode(*unit);
        }
}
