// Tells the analytics once a day how many grown heroes a player has.
#pragma once

#include <map>

#include "Classes/Logic/Player/PerAccount.h"

class FBHeroLvlStatistics {
public:
    // After heroes have learned. Only the first time of a login, and of a day.
    void Collect();
    // One group a tick.
    void Update();

private:
    bool m_collected = false;
    std::map<int, int> m_counts;  // by the lowest level of each group
};

extern PerAccount<FBHeroLvlStatistics> heroLevelStatistics;
