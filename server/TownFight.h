// Simulates an attack on a town that no player watches. `fight` in Raid.h does it at once; this class runs it
// a few frames at a time, so that no player has to wait for it.
#pragma once

#include <memory>

#include "server/Raid.h"

namespace sample {

class TownFight {
public:
    // `seed` and `loot`: as for `fight`.
    TownFight(Account& attacker, Account& defender, uint32_t seed, uint16_t loot = UsualLoot);
    ~TownFight();
    TownFight(const TownFight&) = delete;

    bool run(int frames);  // false once it is over
    Fight end();           // returns the result; ends the battle if it still runs; call it once

private:
    struct Ground;
    std::unique_ptr<Ground> m_ground;
};

}  // namespace sample
