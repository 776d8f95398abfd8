// Data of maps that battles need: cells, and on some maps the positions of both sides.
#pragma once

#include <map>
#include <optional>
#include <vector>

#include "Classes/Battle/kernel/SceneStage.h"
#include "Classes/Battle/kernel/Units.h"

// Maps whose ids are used in code. `Classes/Data/GameStates.h` has ids of maps, too.
namespace Maps {
enum : int {
    FogRoad = 5,
    FairRing = 6,
    HomeHill = 7,
    Orchard = 8,
    SandTable = 9,
    HarvestField = 12,
    Allotments = 13,
    TwoCamps = 16,
    ClubHill = 18,
    Moor = 26,
    GuardiansSteps = 32,
};
}

// The half of a map on which heroes are placed. `Neither` is only for buildings. The numbers are those in the
// map's file.
enum class MapSide : int { Left = 0, Right = 1, Neither = 2 };
// Returns the side on which a camp begins in races and flame fights. In championship matches it begins on the
// other side.
constexpr MapSide mapSideOf(E_Game_Camp_State camp) {
    return camp == CampAttacker ? MapSide::Left : MapSide::Right;
}

struct CBaseArenaBuildInfo {
    uint8_t NodeId = 0, level = 0, x = 0, y = 0;  // kind of building; its first cell
    bool showsBase = true;                        // with plate and shadow
};
struct CBaseArenaCellInfo {
    uint16_t NodeId = 0;  // id of the node that marks the square
    uint8_t x = 0, y = 0;
    uint8_t w = 0;  // width of the square, beginning at (x, y), in which a hero is placed
};

class SceneMap {
public:
    static SceneMap* Instance();

    // Null or empty if there is none, and for maps that aren't of `MapKind::Blocks`.
    const CBaseAreaInfo* GetAreaInfo(int map) { return of(map) ? &of(map)->area : nullptr; }
    const std::vector<CBaseArenaBuildInfo>* GetBuildInfo(int map, MapSide side);
    const CBaseArenaBuildInfo* GetArenaBuildInfo(int map, MapSide side);
    const std::map<int, CBaseArenaCellInfo>& GetArenaCells(int map, MapSide side);  // by slot
    const CBaseArenaCellInfo* GetArenaCell(int map, MapSide side, int slot);
    // Returns a hero's cell, if the map's file has one for his slot.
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
