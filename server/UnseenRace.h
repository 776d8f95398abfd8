// Simulates a race on the Contest Green, and records a video of it. A player who runs it in his game sees the
// same.
#pragma once

#include <optional>
#include <string>
#include <vector>

#include "Classes/Battle/kernel/BattleMath.h"
#include "Classes/Logic/Object/HeroSpec.h"

namespace sample {

struct Racer {
    HeroSpec hero;
    uint8_t cell;                          // square on his side of the map
    std::optional<battle::Point> at = {};  // exact position on it; none: a random one
};
struct RaceSide {
    int32_t power;  // battle power of the owner
    std::vector<Racer> racers;
};
struct UnseenRace {
    bool attackerWon = false;
    std::string video;
};
UnseenRace race(const RaceSide& attackers, const RaceSide& defenders, uint32_t seed);

}  // namespace sample
