// The kinds of spells that the player has cast in battles and can make again, the latest first.
#pragma once

#include <vector>

#include "Classes/Logic/Player/PerAccount.h"

class Building;

// The player's Spell Kitchen; null if it isn't built.
const Building* kitchen();

struct UsedSpells {
    std::vector<int> kinds;
    void record(int spell);
    void clear(bool newUser) {
        if (newUser) kinds.clear();
    }
};
extern PerAccount<UsedSpells> usedSpells;
