// The cells of a map, and the buildings on them. Cell (0, 0) is an area's top corner; columns go down to the
// right, rows down to the left.
#pragma once

#include <map>
#include <vector>

#include "Classes/Logic/scene/map/MapInfo.h"
#include "engine/base/Geometry.h"

class INode;

// A rectangle of cells, such as those that a building covers with its road.
struct CellBlock {
    int column = 0, row = 0, width = 1, height = 1;
};

// Which point of a cell is meant.
enum class CellPoint { TopCorner, Centre };

class MapGrid {
public:
    // False if the area has no cells, or they are too small.
    bool addArea(const AreaInfo& area);
    // Null for an area that isn't on the map.
    const AreaInfo* GetAreaInfo(int area) const;

    // Returns the cell at a point, and sets `area` to the first area that contains it; (-1, -1) and -1 if
    // there is none. With `clamp`, the caller sets `area` first. If neither that area nor one with a lower id
    // contains the point, it returns that area's nearest cell, with both numbers negated. So callers can't
    // tell whether (0, 0) contains the point.
    engine::Point GetCellPosition(int x, int y, int* area = nullptr, bool clamp = false) const {
        return cellAt(x, y, area, clamp, 1);
    }
    // As `GetCellPosition`, but counts smaller cells: each usual cell is divided into 4 × 4 of them.
    engine::Point GetCellPosition_16(int x, int y, int* area = nullptr, bool clamp = false) const {
        return cellAt(x, y, area, clamp, 4);
    }
    // Returns a point of the cell on the map. If `column` is negative, the cell is negated, and so is the
    // point.
    engine::Point GetMapPositionByCell(int area, int column, int row, CellPoint point) const;
    // Returns a random point of a cell.
    engine::Point GetRandomPositionByCell(int area, int column, int row) const;
    // Returns a random cell of the road around a building, or the building's first cell if it has no road.
    // `covered`: the building's cells with the road; `road`: the road's width.
    static engine::Point randomRoadCell(const CellBlock& covered, int road);

    // Whether the block is inside the area and not too near its edge, and no other node covers any of its
    // cells.
    bool isFree(int area, const CellBlock& block, const INode* node) const;
    void setNode(int area, const CellBlock& block, INode* node);
    // Frees those cells of the block that this node covers.
    void leave(int area, const CellBlock& block, const INode* node);
    // Returns the node that covers a cell; null for free cells and outside of the area.
    INode* GetNodeByCell(int area, int column, int row) const;
    bool IsOccupied(int area, int column, int row) const { return GetNodeByCell(area, column, row); }

private:
    struct Area {
        AreaInfo info;
        std::vector<INode*> nodes;  // the node on each cell, row by row; null: free
    };
    // As `GetCellPosition`, but each cell is divided into `parts` × `parts` smaller cells, which are counted.
    engine::Point cellAt(int x, int y, int* area, bool clamp, int parts) const;

    std::map<int, Area> m_areas;  // areas by their id
};
