// A race on the Contest Green that nobody watches, played by the game's own rules and filmed for later.
#pragma once

#include <string>
#include <vector>

#include "server/Heroes.h"

namespace sample {

struct Racer {
    const Hero* hero;
    uint8_t cell;  // of his side
};
struct UnseenRace {
    bool attackerWon = false;
    std::string film;
};
UnseenRace race(const std::vector<Racer>& attackers, const std::vector<Racer>& defenders, uint32_t seed);

}  // namespace sample
