// The soldiers of each Drill Yard.
#pragma once

#include "server/Account.h"

namespace sample {

struct Barracks {
    explicit Barracks(Account& owner);

    struct Recruit {       // in the order of training
        int32_t barracks,  // id of the building
            soldier;       // kind of soldier
        double ends;
        int32_t cost = 0;  // in dew
    };
    std::map<int32_t, std::map<uint16_t, uint16_t>> soldiers;  // numbers by building and kind of soldier
    std::map<uint16_t, uint8_t> levels;                        // by kind of soldier; count from 0
    std::vector<Recruit> recruits;
    int count(uint16_t soldier) const;              // in all yards
    int total() const;                              // of all kinds in all yards
    uint8_t soldierLevel(uint16_t soldier) const {  // counts from 1
        const auto known = levels.find(soldier);
        return known == levels.end() ? uint8_t(1) : uint8_t(known->second + 1);
    }
    int32_t learner = 0;  // the soldier that is being upgraded; 0: none
    double learned = 0;   // when that upgrade ends
    auto fields() { return std::tie(soldiers, levels, recruits, learner, learned); }
};
extern template Barracks& Account::get();

}  // namespace sample
