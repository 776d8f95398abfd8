// What covers every cell of a base: houses, walls, the roads around them, and the ground near them on which
// no troops may land. Marks add up where margins overlap, and never to nothing.
#pragma once

#include <cstdint>
#include <vector>

class DefenseInfo {
public:
    struct Cover {
        int column = 0, row = 0;  // of the road's first cell
        int width = 1, height = 1;
        int road = 0, margin = 0;
        bool wall = false;
    };

    void reset(int columns, int rows);
    // The ground has another size; what stands on it stays.
    void resize(int columns, int rows);
    int columns() const { return m_columns; }
    int rows() const { return m_rows; }

    void add(const Cover& cover) { mark(cover, 1); }
    void remove(const Cover& cover) { mark(cover, -1); }
    // A building has fallen: troops may walk where it stood, and the ground stays part of the base.
    void fall(const Cover& cover);

    // 0 outside of the base.
    uint8_t GetCellValue(int column, int row) const;
    bool isWall(int column, int row) const;
    // Nothing stands there.
    bool isMargin(int column, int row) const;

    // The picture of the wall piece on a cell: 0 alone, 1 joined up and left, 2 up, 3 left. Where there are
    // pictures for them, 4 more for ends and corners.
    int wallStatus(int column, int row, bool hasEnds) const;

private:
    void mark(const Cover& cover, int sign);
    uint16_t* at(int column, int row);

    int m_columns = 0, m_rows = 0;
    std::vector<uint16_t> m_cells;  // row by row
};
