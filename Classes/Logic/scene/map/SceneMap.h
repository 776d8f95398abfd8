// Data of maps that battles need: cells, and on some maps the positions of both sides.
#pragma once

#include <map>
#include <optional>
#include <vector>

#include "Classes/Battle/kernel/SceneStage.h"
#include "Classes/Battle/kernel/Units.h"
#include "Classes/Data/GameStates.h"

// The half of a map on which heroes and buildings are placed. The numbers are those in the map's file.
// `Neither`: buildings in neither half, which only championship battles have.
enum class MapSide : int { Left = 0, Right = 1, Neither = 2 };
// Returns the side on which a camp begins in races and flame fights. In championship matches it begins on the
// other side.
constexpr MapSide mapSideOf(E_Game_Camp_State camp) {
    return camp == CampAttacker ? MapSide::Left : MapSide::Right;
}

// A building whose place is set in the map's file.
struct CBaseArenaBuildInfo {
    uint8_t NodeId = 0, level = 0;  // `NodeId`: the kind of building
    uint8_t x = 0, y = 0;           // its first cell
    bool showsBase = true;          // with plate and shadow
};
// The square in which a hero is placed.
struct CBaseArenaCellInfo {
    uint16_t NodeId = 0;   // id of the node that marks the square
    uint8_t x = 0, y = 0;  // its first cell
    uint8_t w = 0;         // its width in cells
};

class SceneMap {
public:
    static SceneMap* Instance();

    // These functions return null, or an empty list or value, if the map's file doesn't contain what they
    // search, and for maps that aren't of `MapKind::Blocks`.
    const CBaseAreaInfo* GetAreaInfo(int map);  // the cells of the main area
    const std::vector<CBaseArenaBuildInfo>* GetBuildInfo(int map, MapSide side);
    const CBaseArenaBuildInfo* GetArenaBuildInfo(int map, MapSide side);  // the first building of this side
    const std::map<int, CBaseArenaCellInfo>& GetArenaCells(int map, MapSide side);  // by slot
    const CBaseArenaCellInfo* GetArenaCell(int map, MapSide side, int slot);
    // Returns a hero's cell on maps where heroes have no squares.
    std::optional<battle::Point> GetHeroCell(int map, MapSide side, int slot);

private:
    // What the map's file places on one side.
    struct Side {
        std::vector<CBaseArenaBuildInfo> buildings;
        std::map<int, CBaseArenaCellInfo> squares;  // by slot
        std::map<int, battle::Point> heroes;        // the heroes' cells, by slot
    };
    struct Description {
        bool isKnown = false;  // false: there is no such map, or it isn't of `MapKind::Blocks`
        CBaseAreaInfo area;
        std::map<MapSide, Side> sides;
    };
    // Reads the map's file when it is first needed.
    const Description& of(int map);
    const Side& of(int map, MapSide side);

    std::map<int, Description> m_maps;  // descriptions that were needed so far, by the map's id
};
