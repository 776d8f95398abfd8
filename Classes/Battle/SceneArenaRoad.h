// The table of the arena's three roads.
#pragma once

#include "Classes/Battle/kernel/SceneArenaProcessor.h"

class SceneArenaRoad {
public:
    static SceneArenaRoad* Instance();

    // The table's ribbons for a victory of that side. The arena's screen doesn't use them.
    int32_t GetHonor(E_Game_Camp_State winner) const { return m_honor[winner]; }
    const ArenaRoads& roads() const { return m_roads; }

private:
    SceneArenaRoad();
    int32_t m_honor[2] = {};
    ArenaRoads m_roads;
};
