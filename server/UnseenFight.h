// Simulates a battle of heroes against heroes on the server. Players who watch it later see the same result.
#pragma once

#include <functional>
#include <set>
#include <vector>

#include "Classes/Battle/kernel/SceneStage.h"
#include "Classes/Data/GameStates.h"
#include "Classes/Logic/Object/HeroSpec.h"
#include "Classes/Logic/Object/INode.h"

namespace sample {

struct UnseenFight {
    // Returns the heroes of a side, with their positions on the map of the fight.
    using Side = std::function<std::vector<HeroSpec>(const SceneStage& stage)>;
    E_Game_State mode;              // the mode in which players watch the fight
    int map = gameState(mode).map;  // where it is fought
    uint32_t seed;
    int seconds;  // the longest time; then nobody has won
    Side attackers, defenders;
    Side helpers = {};  // heroes who join the attackers, with a guardian of their own; empty: none
    // The `Facing` of the attackers, and that of all others.
    int attackersLook = Facing::Right, othersLook = Facing::Left;
    // For a single defender who was damaged in earlier battles; 0: he has full HP.
    int32_t hp = 0, maxHP = 0;
    double defendersHP = 0, defendersAttack = 0;  // factors; 0: unchanged

    struct End {
        int winner = 0;  // 1: the attackers, -1: the defenders, 0: neither
        float seconds = 0;
        std::set<int32_t> fallen;  // defenders, by their ids
        int32_t damage = 0;        // damage to a defender for whom `hp` is set
    };
    End play() const;
};

}  // namespace sample
