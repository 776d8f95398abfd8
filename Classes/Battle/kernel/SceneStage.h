// The ground of a battle: how cells and map units turn into each other, how far things are apart, and which
// wall stands where. Cell (0, 0) is the top corner of the diamond.
#pragma once

#include <map>
#include <optional>

#include "Classes/Battle/kernel/BattleMath.h"

class AStarWalk;
class CBaseBuilding;
class CBaseObject;
struct T_BuildInfo;

// Where the cells lie on the map.
struct CBaseAreaInfo {
    int16_t id = 0;
    int16_t CellWidth = 96, CellHeight = 48;  // of one cell, in map units
    int16_t CellX = 84, CellY = 84;           // number of columns and rows
    // Map position of the middle. Keep all cells at positive positions: units jump to negative ones, see
    // `battle::Point`.
    int16_t PositionX = 4608, PositionY = 2560;
};

// The distance between two cells, in whole cells.
int getObjectRange(battle::Point a, battle::Point b);

namespace battle {

// A flyer goes straight from one cell to another, and stops about `range` cells before it. Returns the cell
// where it stops; none if it is near enough already. Results of battles depend on the rounding: towards the
// target, or towards cell (0, 0).
enum class Rounding { ToTarget, ToZero };
std::optional<Point> stopBefore(Point from, Point to, int range, Rounding rounding);

}  // namespace battle

class SceneStage {
public:
    explicit SceneStage(AStarWalk& random);

    void SetAreaInfo(const CBaseAreaInfo& area);

    // Returns the position of a cell's top corner, or of its centre. Negated cells, to which units jump, give
    // negated positions.
    battle::Point GetMapPositionByCell(int x, int y, bool centre = false) const;
    static constexpr bool Centre = true;                  // a value for `centre`
    battle::Point GetRandomPositionByCell(int x, int y);  // a random position in the cell
    // Returns the cell at a position on the map; `battle::Nowhere` outside of the area.
    battle::Point GetCellPosition(battle::Point at) const;

    // --- Where a unit is. For a building these return its first cell, its middle (in cells, with a
    // fraction), and the position of its first cell on the map.
    battle::Point GetNodeCellPostion(const CBaseObject& unit) const;
    battle::Point GetNodeCenterCell(const CBaseObject& unit) const;
    battle::Point GetNodePosition(const CBaseObject& unit) const;
    // `GetNodeCell` returns the unit's cell nearest to `from`, `GetNodePos` a random cell near that one,
    // along the unit's edge.
    battle::Point GetNodeCell(battle::Point from, const CBaseObject& unit) const;
    battle::Point GetNodePos(battle::Point from, const CBaseObject& unit);
    // Distance to a cell in whole cells, for a large unit from its nearest side.
    int rangeTo(const CBaseObject& unit, battle::Point cell) const {
        return getObjectRange(GetNodeCell(cell, unit), cell);
    }

    // --- A random cell of the free ring around a building, and a position in such a cell. (x, y) is the
    // building's first cell.
    battle::Point GetRandomCellByNode(int x, int y, const T_BuildInfo& row);
    battle::Point GetRandomPositionByNode(const CBaseBuilding& building);

    std::map<int, CBaseObject*> walls;               // by `battle::cellIndex`
    CBaseObject* GetNodeByCell(int x, int y) const;  // the wall in this cell; null: none

private:
    struct Offset {
        int x, y;
    };
    static Offset nearestOffset(battle::Point from, battle::Point origin, int width);

    AStarWalk& m_random;
    CBaseAreaInfo m_area;
    double m_originX = 0, m_originY = 0;  // upper left corner of the area, in map units
};
