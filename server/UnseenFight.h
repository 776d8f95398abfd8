// Heroes against heroes on a ground that nobody watches, played by the game's own rules: whoever watches it
// later sees it end alike.
#pragma once

#include <functional>
#include <set>
#include <vector>

#include "Classes/Battle/HeroRecords.h"
#include "Classes/Battle/kernel/SceneStage.h"
#include "Classes/Data/GameStates.h"
#include "Classes/Logic/Object/INode.h"

namespace sample {

struct UnseenFight {
    using Side = std::function<std::vector<HeroSpec>(const SceneStage&)>;
    E_Game_State mode;              // in which it is watched
    int map = gameState(mode).map;  // where it is fought
    uint32_t seed;
    int seconds;                              // that it may take
    Side attackers, defenders, helpers = {};  // these come beside the attackers, with a guardian of their own
    int attackersLook = Facing::Right, othersLook = Facing::Left;
    // Of the only defender, who has been fought before; 0: he is as hale as ever.
    int32_t hp = 0, maxHP = 0;
    double defendersHP = 0, defendersAttack = 0;  // times their own; 0: as it is

    struct End {
        int winner = 0;  // above 0 when only the attackers still stand, below 0 when only the others do
        float seconds = 0;
        std::set<int32_t> fallen;  // defenders, by their ids
        int32_t damage = 0;        // that such an only defender has suffered
    };
    End play() const;
};

}  // namespace sample
