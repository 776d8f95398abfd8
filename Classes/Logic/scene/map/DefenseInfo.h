// Stores what covers each cell of a map: buildings (not traps), walls, the roads around them, and the margin
// that keeps enemies from landing near them. Where several overlap, their values add up.
#pragma once

#include <cstdint>
#include <vector>

class DefenseInfo {
public:
    // The lowest value of each kind of cell. Each margin that covers a cell adds 1 to its value.
    enum : uint8_t { Free = 0, Margin = 1, Road = 101, Wall = 151, House = 201 };

    struct Cover {
        int column = 0, row = 0;  // the first cell, including the road
        int width = 1, height = 1;
        int road = 0, margin = 0;  // their widths in cells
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

    // Cells outside of the map are `Free`.
    uint8_t GetCellValue(int column, int row) const;
    bool isWall(int column, int row) const;
    // Whether the cell belongs to a margin only, without building, wall or road.
    bool isMargin(int column, int row) const;

    // Returns the status of the wall piece's picture: a `WallNode::Look`, plus `WallNode::AtEnd` if `hasEnds`
    // and the piece is single, an end or a corner.
    int wallStatus(int column, int row, bool hasEnds) const;

private:
    void mark(const Cover& cover, int sign);
    uint16_t* at(int column, int row);

    int m_columns = 0, m_rows = 0;
    std::vector<uint16_t> m_cells;  // row by row, from the top
};
