// The cells of a map, and who stands on them. Cell (0, 0) is an area's top corner; columns run down to the
// right, rows down to the left.
#pragma once

#include <map>
#include <vector>

#include "Classes/Logic/scene/map/MapInfo.h"
#include "engine/base/Geometry.h"

class INode;

// A rectangle of cells: what a building covers, its road included.
struct CellBlock {
    int column = 0, row = 0, width = 1, height = 1;
};

class MapGrid {
public:
    // False for an area that can hold no cells.
    bool addArea(const AreaInfo& area);
    // Null for an area that isn't on the map.
    const AreaInfo* GetAreaInfo(int area) const;

    // The cell under a point, and the first area that has it; (-1, -1) and area -1 beside all of them. With
    // clamp, the nearest cell of the area that `area` names already, both numbers negated.
    engine::Point GetCellPosition(int x, int y, int* area = nullptr, bool clamp = false) const {
        return cellAt(x, y, area, clamp, 1);
    }
    // The same in cells of a quarter of the size.
    engine::Point GetCellPosition_16(int x, int y, int* area = nullptr, bool clamp = false) const {
        return cellAt(x, y, area, clamp, 4);
    }
    // A cell's top corner, or its centre. Negated cells give negated points.
    engine::Point GetMapPositionByCell(int area, int column, int row, bool centre) const;
    // Somewhere inside the cell, for those who stroll.
    engine::Point GetRandomPositionByCell(int area, int column, int row) const;
    // A cell of the road around a building; the building's own first cell where there is no road.
    static engine::Point randomRoadCell(const CellBlock& covered, int road);

    // Whether the block lies clear of the area's edges and nobody but the node itself stands there.
    bool isFree(int area, const CellBlock& block, const INode* node) const;
    void enter(int area, const CellBlock& block, INode* node);
    void leave(int area, const CellBlock& block, const INode* node);
    // Null for free cells and outside of the area.
    INode* GetNodeByCell(int area, int column, int row) const;
    bool IsOccupied(int area, int column, int row) const { return GetNodeByCell(area, column, row); }

private:
    struct Area {
        AreaInfo info;
        std::vector<INode*> standing;  // row by row
    };
    engine::Point cellAt(int x, int y, int* area, bool clamp, int parts) const;

    std::map<int, Area> m_areas;
};
