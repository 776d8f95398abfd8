// The kinds of spells that the player has cast in battles and can make again. Spells.cpp implements it.
#pragma once

#include <vector>

#include "Classes/Logic/Player/PerAccount.h"

class Building;

// The player's Spell Kitchen; null if it isn't built.
const Building* kitchen();

struct UsedSpells {
    std::vector<int> kinds;  // the kind that was cast last comes first
    // Called when a spell was cast. Ignores kinds that the player's kitchen can't make.
    void record(int spell);
    // The kinds are kept when the same player logs in again.
    void clear(bool newUser) {
        if (newUser) kinds.clear();
    }
};
extern PerAccount<UsedSpells> usedSpells;
