// What battles need to know of a map without showing it: its cells, and on the arena's kind the places of
// both sides.
#pragma once

#include <map>
#include <optional>
#include <vector>

#include "Classes/Battle/kernel/SceneStage.h"
#include "Classes/Battle/kernel/Units.h"

// Those that code knows by their numbers. What a game state is fought on stands in Classes/Data/GameStates.h.
namespace Maps {
enum : int { FogRoad = 5, HomeHill = 7, ClubHill = 18, GuardiansSteps = 32 };
}

// The halves of a map on which heroes are placed, as the map's file numbers them.
enum class MapSide : int { Left = 0, Right = 1 };
// Where a camp begins in races and flame fights. In championship matches it is the other half.
constexpr MapSide mapSideOf(E_Game_Camp_State camp) {
    return camp == CampAttacker ? MapSide::Left : MapSide::Right;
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

    // Null for a map, a side or a slot that isn't there.
    const CBaseAreaInfo* GetAreaInfo(int map) { return of(map) ? &of(map)->area : nullptr; }
    const std::vector<CBaseArenaBuildInfo>* GetBuildInfo(int map, MapSide side);
    const CBaseArenaBuildInfo* GetArenaBuildInfo(int map, MapSide side);
    const std::map<int, CBaseArenaCellInfo>& GetArenaCells(int map, MapSide side);  // by slot
    const CBaseArenaCellInfo* GetArenaCell(int map, MapSide side, int slot);
    // The cell where a hero stands on a map of hero battles.
    std::optional<battle::Point> GetHeroCell(int map, MapSide side, int slot);

private:
    struct Description {
        CBaseAreaInfo area;
        std::map<MapSide, std::vector<CBaseArenaBuildInfo>> buildings;
        std::map<MapSide, std::map<int, CBaseArenaCellInfo>> cells;
        std::map<std::pair<MapSide, int>, battle::Point> heroes;
        bool known = false;
    };
    Description* of(int map);

    std::map<int, Description> m_maps;
};
