// The spells that a player holds.
#pragma once

#include "server/Account.h"

namespace sample {

struct Spells {
    explicit Spells(Account& owner);
    std::vector<int32_t> held;
    std::map<uint16_t, uint16_t> levels;  // count from 0
    int32_t refining = -1;
    double refined = 0;
    auto fields() { return std::tie(held, levels, refining, refined); }

    bool use(int32_t spell);
};

}  // namespace sample
