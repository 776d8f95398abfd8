// Reports to the analytics, once a day, how many heroes of high level a player has.
#pragma once

#include <map>

#include "Classes/Logic/Player/PerAccount.h"

class FBHeroLvlStatistics {
public:
    // Called after heroes have gained experience. Only the first call after a login counts, and only the
    // first login of a day.
    void Collect();
    // Sends one group in each tick.
    void Update();

private:
    bool m_collected = false;
    std::map<int, int> m_counts;  // number of heroes, by the lowest level of their group
};

extern PerAccount<FBHeroLvlStatistics> heroLevelStatistics;
