// The table of the arena's three roads: points on the map, from the attacker's side to the defender's.
#pragma once

#include "Classes/Battle/kernel/SceneArenaProcessor.h"

class SceneArenaRoad {
public:
    static SceneArenaRoad* Instance();
    SceneArenaRoad();  // reads the file

    // The ribbons that the table gives the attacker when this side has won: he gets some for a defeat, too.
    // The arena's screen doesn't use them.
    int32_t GetHonor(E_Game_Camp_State winner) const { return m_honor[winner]; }
    const ArenaRoads& roads() const { return m_roads; }

private:
    int32_t m_honor[2] = {};  // by winner
    ArenaRoads m_roads;
};
