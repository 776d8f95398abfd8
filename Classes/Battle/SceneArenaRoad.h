// The arena's three roads, and what a battle on them earns.
#pragma once

#include "Classes/Battle/kernel/SceneArenaProcessor.h"

class SceneArenaRoad {
public:
    static SceneArenaRoad* Instance();

    // What the player earns if that side has won.
    int32_t GetHonor(E_Game_Camp_State winner) const { return m_honor[winner]; }
    const ArenaRoads& roads() const { return m_roads; }

private:
    SceneArenaRoad();
    int32_t m_honor[2] = {};
    ArenaRoads m_roads;
};
