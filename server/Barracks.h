// The soldiers of each Drill Yard.
#pragma once

#include "server/Account.h"

namespace sample {

struct Barracks {
    explicit Barracks(Account& owner);

    // A soldier in training.
    struct Recruit {
        int32_t barracks;  // id of the building
        int32_t soldier;   // kind of soldier
        double ends;       // when the soldier is trained, by now()
        int32_t cost = 0;  // in dew
    };
    std::map<int32_t, std::map<uint16_t, uint16_t>> soldiers;  // numbers by building and kind of soldier
    std::map<uint16_t, uint8_t> levels;                        // by kind of soldier; count from 0
    std::vector<Recruit> recruits;                             // in the order of training
    int32_t upgrading = 0;  // the kind of soldier whose level is being raised; 0: none
    double upgradeEnds = 0;
    auto fields() { return std::tie(soldiers, levels, recruits, upgrading, upgradeEnds); }

    int count(uint16_t soldier) const;              // in all yards
    int total() const;                              // of all kinds in all yards
    uint8_t soldierLevel(uint16_t soldier) const {  // counts from 1
        const auto known = levels.find(soldier);
        return known == levels.end() ? uint8_t(1) : uint8_t(known->second + 1);
    }
};
extern template Barracks& Account::get();

// Called when a yard has a new level: those who wait there are trained as fast as new soldiers, too. Sends them
// to the game.
void hurryRecruits(Account& me, int32_t yard);

}  // namespace sample
