// A race on the Contest Green that nobody watches, played by the game's own rules and filmed for later. Whoever has run
// it on his screen has seen the same.
#pragma once

#include <optional>
#include <string>
#include <vector>

#include "Classes/Battle/kernel/BattleMath.h"
#include "Classes/Logic/Object/HeroSpec.h"

namespace sample {

struct Racer {
    HeroSpec hero;
    uint8_t cell;                          // of his side
    std::optional<battle::Point> at = {};  // where he has been placed on it; else he stands anywhere there
};
struct RaceSide {
    int32_t power;  // his owner's
    std::vector<Racer> racers;
};
struct UnseenRace {
    bool attackerWon = false;
    std::string video;
};
UnseenRace race(const RaceSide& attackers, const RaceSide& defenders, uint32_t seed);

}  // namespace sample
