// Stores what covers each cell of a map: buildings (not traps), walls, the roads around them, and the margin
// that keeps enemies from landing near them. Where margins overlap each other or other
// buildings, the values add up. Nothing else overlaps, since `MapGrid::isFree` prevents building on roads.
#pragma once

#include <cstdint>
#include <vector>

class DefenseInfo {
public:
    // What each part of a building adds to the value of a cell that it covers, and so the lowest value of
    // each kind of cell.
    enum : uint8_t { Free = 0, Margin = 1, Road = 101, Wall = 151, House = 201 };

    // What a building covers, in cells.
    struct Cover {
        int column = 0, row = 0;  // the first cell of the building's road; without a road, its own first cell
        int width = 1, height = 1;  // size of the building without its road
        int road = 0, margin = 0;   // width of the road and of the margin on each side of the building
        bool wall = false;
    };

    void reset(int columns, int rows);
    // Changes the size of the map. Cells that are on both keep their values.
    void resize(int columns, int rows);
    int columns() const { return m_columns; }
    int rows() const { return m_rows; }

    void add(const Cover& cover) { mark(cover, 1); }
    void remove(const Cover& cover) { mark(cover, -1); }
    // Call this when a building is destroyed: troops may walk over its cells, but still not land there.
    void markDestroyed(const Cover& cover);

    // Returns a cell's value; 255 for all higher values. Cells outside of the map are `Free`.
    uint8_t GetCellValue(int column, int row) const;
    bool isWall(int column, int row) const;
    // Whether the cell belongs to a margin only, without building, wall or road.
    bool isMargin(int column, int row) const;

    // Returns the status with which a wall piece is shown: a `WallNode::Look`. `hasEnds`: the wall has
    // pictures of its own for single pieces, ends and corners; their status is higher by `WallNode::AtEnd`.
    int wallStatus(int column, int row, bool hasEnds) const;

private:
    // Adds what the building covers to the cells' values; `sign` -1: subtracts it.
    void mark(const Cover& cover, int sign);
    // Return a cell's value; null outside of the map.
    uint16_t* at(int column, int row);
    const uint16_t* at(int column, int row) const;

    int m_columns = 0, m_rows = 0;
    std::vector<uint16_t> m_cells;  // row by row, from the top
};
