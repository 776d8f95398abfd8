// A whole army against a town that nobody watches, played by the game's own rules: at once, as `fight` of Raid.h has
// it, or a little at a time, so that nobody waits for it.
#pragma once

#include <memory>

#include "server/Raid.h"

namespace sample {

class TownFight {
public:
    TownFight(Account& attacker, Account& defender, uint32_t seed, uint16_t loot = 1'000);
    ~TownFight();
    TownFight(const TownFight&) = delete;

    bool run(int frames);  // false once it is over
    Fight end();

private:
    struct Ground;
    std::unique_ptr<Ground> m_ground;
};

}  // namespace sample
