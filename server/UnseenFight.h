// Heroes against heroes on a ground that nobody watches, played by the game's own rules: whoever watches it
// later sees it end alike.
#pragma once

#include <functional>
#include <vector>

#include "Classes/Battle/HeroRecords.h"
#include "Classes/Battle/kernel/SceneStage.h"
#include "Classes/Data/GameStates.h"

namespace sample {

struct UnseenFight {
    using Side = std::function<std::vector<HeroSpec>(const SceneStage&)>;
    E_Game_State mode;  // in which it is watched
    int map;
    uint32_t seed;
    int seconds;  // that it may take
    Side attackers, defenders;

    struct End {
        int winner = 0;       // above 0 when only the attackers still stand, below 0 when only the others do
        bool routed = false;  // no defender stands, whoever else does
        float seconds = 0;
    };
    End play() const;
};

}  // namespace sample
