// What battles need to know of a map without showing it: its cells, and on the arena's kind the places of
// both sides.
#pragma once

#include <map>
#include <optional>
#include <vector>

#include "Classes/Battle/kernel/SceneStage.h"

// Those that code knows by their numbers. What a game state is fought on stands in Classes/Data/GameStates.h.
namespace Maps {
enum : int { FogRoad = 5, HomeHill = 7, ClubHill = 18, GuardiansSteps = 32 };
}

struct CBaseArenaBuildInfo {
    uint8_t NodeId = 0, level = 0, x = 0, y = 0;
    bool showsBase = true;  // plate and shadow
};
struct CBaseArenaCellInfo {
    uint16_t NodeId = 0;
    uint8_t x = 0, y = 0;
    uint8_t w = 0;  // heroes stand somewhere in a square of so many cells that begins here
};

class SceneMap {
public:
    static SceneMap* Instance();

    // Null for a map, a side or a slot that isn't there. Side 0 attacks.
    const CBaseAreaInfo* GetAreaInfo(int map) { return of(map) ? &of(map)->area : nullptr; }
    const std::vector<CBaseArenaBuildInfo>* GetBuildInfo(int map, int side);
    const CBaseArenaBuildInfo* GetArenaBuildInfo(int map, int side);
    const std::map<int, CBaseArenaCellInfo>& GetArenaCells(int map, int side);  // by slot
    const CBaseArenaCellInfo* GetArenaCell(int map, int side, int slot);
    // The cell where a hero stands on a map of hero battles.
    std::optional<battle::Point> GetHeroCell(int map, int side, int slot);

private:
    struct Description {
        CBaseAreaInfo area;
        std::map<int, std::vector<CBaseArenaBuildInfo>> buildings;
        std::map<int, std::map<int, CBaseArenaCellInfo>> cells;
        std::map<std::pair<int, int>, battle::Point> heroes;
        bool known = false;
    };
    Description* of(int map);

    std::map<int, Description> m_maps;
};
