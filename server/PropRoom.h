// The spells that a player has cooked for his battles, and their levels.
#pragma once

#include <cstdint>
#include <map>
#include <tuple>
#include <vector>

#include "server/Account.h"

struct T_MagicLvlInfo;

namespace sample {

struct Spells {
    explicit Spells(Account& owner);
    std::vector<int32_t> held;            // ids of spells; several times if he holds several of a kind
    std::map<uint16_t, uint16_t> levels;  // by spell; count from 0
    int32_t refining = -1;                // the spell that is being refined to the next level; -1: none
    double refinedAt = 0;                 // when that spell is refined, in the time of `now`
    auto fields() { return std::tie(held, levels, refining, refinedAt); }

    bool use(int32_t spell);  // removes one; false if he holds none
};
// The table row of the player's level of a spell, or of one `higher` levels above it; null if there is none.
const T_MagicLvlInfo* spellLevelOf(Account& me, int32_t spell, int higher = 0);

}  // namespace sample
