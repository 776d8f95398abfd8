// Simulates a race on the Contest Green without showing it, and records a video. The player's game computes
// the same race from the same values.
#pragma once

#include <optional>
#include <string>
#include <vector>

#include "Classes/Battle/kernel/BattleMath.h"
#include "Classes/Logic/Object/HeroSpec.h"

namespace sample {

struct Racer {
    HeroSpec hero;
    uint8_t cell;                          // number of his square on his side of the map
    std::optional<battle::Point> at = {};  // exact position on the map; none: a random one on that square
};
struct RaceSide {
    int32_t power;  // battle power of the owner
    std::vector<Racer> racers = {};
};
struct UnseenRace {
    bool attackerWon = false;
    std::string video;  // packed, as games download it
};
UnseenRace race(const RaceSide& attackers, const RaceSide& defenders, uint32_t seed);

}  // namespace sample
