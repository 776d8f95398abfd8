// What the player has cast in battles, the latest first: what he bottles again at a tap.
#pragma once

#include <vector>

#include "Classes/Logic/Player/PerAccount.h"

class Building;

// The player's, built. Null without one.
const Building* kitchen();

struct UsedSpells {
    std::vector<int> kinds;
    void record(int spell);
    void clear(bool newUser) {
        if (newUser) kinds.clear();
    }
};
extern PerAccount<UsedSpells> usedSpells;
