// Reports to the analytics, at most once a day, how many heroes of high level a player has.
#pragma once

#include <map>

#include "Classes/Logic/Player/PerAccount.h"

class FBHeroLvlStatistics {
public:
    // Counts the heroes, at the first call after a login. Does nothing if the player's settings were already
    // saved on the same day.
    void Collect();
    // Sends one group in each tick.
    void Update();

private:
    bool m_collected = false;
    std::map<int, int> m_counts;  // number of heroes, by the lowest level of their group
};

extern PerAccount<FBHeroLvlStatistics> heroLevelStatistics;
