/*
 * Keeps a running sum for each cell, to which buildings add their margin, road and wall or house
 * values. `mark` both adds and subtracts, so `remove` needs the same `Cover` that was passed to
 * `add`. The sums have 16 bits; the queries read them through `GetCellValue`, which limits them to
 * 8 bits and treats the outside of the map as `Free`.
 */
#include "Classes/Logic/scene/map/DefenseInfo.h"

#include <algorithm>
#include <utility>

#include "Classes/Logic/scene/node/WallNode.h"

void DefenseInfo::reset(int columns, int rows) {
    m_columns = columns;
    m_rows = rows;
    m_cells.assign(size_t(columns) * size_t(rows), 0);
}

void DefenseInfo::resize(int columns, int rows) {
    if (columns == m_columns && rows == m_rows) return;
    // The copy is needed because `reset` clears the cells and changes the row length, on which a
    // cell's index depends.
    const DefenseInfo before = *this;
    reset(columns, rows);
    for (int row = 0; row < rows; ++row)
        for (int column = 0; column < columns; ++column)
            if (const uint16_t* value = before.at(column, row)) *at(column, row) = *value;
}

const uint16_t* DefenseInfo::at(int column, int row) const {
    // Both coordinates are checked, since with 84 columns, column 84 of row 0 would otherwise be
    // index 84, the first cell of row 1.
    const bool inside = column >= 0 && column < m_columns && row >= 0 && row < m_rows;
    return inside ? &m_cells[size_t(row * m_columns + column)] : nullptr;
}

uint16_t* DefenseInfo::at(int column, int row) {
    // Without `as_const`, this overload would call itself endlessly.
    return const_cast<uint16_t*>(std::as_const(*this).at(column, row));
}

void DefenseInfo::mark(const Cover& cover, int sign) {
    // All columns and rows here are counted from the first cell of the margin.
    const int roadStart = cover.margin, houseStart = cover.margin + cover.road;
    // At the right and at the bottom the road ends as if the margin were two cells wide, whatever its real
    // width is. It has to stay so, as all devices do the same.
    constexpr int usualMargin = 2;
    // With margin 2, road 1 and width 3, columns 0 and 1 are margin, 2 is road, 3 to 5 are house,
    // 6 is road, 7 and 8 are margin.
    const int roadEndX = usualMargin + 2 * cover.road + cover.width,
              roadEndY = usualMargin + 2 * cover.road + cover.height;
    for (int row = 0; row < 2 * houseStart + cover.height; ++row)
        for (int column = 0; column < 2 * houseStart + cover.width; ++column) {
            uint16_t* cell = at(cover.column - cover.margin + column, cover.row - cover.margin + row);
            if (!cell) continue;
            const bool isMargin =
                column < roadStart || row < roadStart || column >= roadEndX || row >= roadEndY;
            const bool isHouse = column >= houseStart && column < houseStart + cover.width &&
                                 row >= houseStart && row < houseStart + cover.height;
            const int value = isMargin ? Margin : !isHouse ? Road : cover.wall ? Wall : House;
            *cell = uint16_t(*cell + sign * value);
        }
}

void DefenseInfo::markDestroyed(const Cover& cover) {
    for (int row = 0; row < cover.height; ++row)
        for (int column = 0; column < cover.width; ++column) {
            uint16_t* cell = at(cover.column + cover.road + column, cover.row + cover.road + row);
            if (!cell || *cell < Wall) continue;
            *cell = uint16_t(*cell - (cover.wall ? Wall : House));
            // A house cell of 201 would drop to 0 and count as `Free`; with 1 it stays closed for
            // landing. Where a neighbour's margin made it 202, 1 is left anyway.
            if (*cell == 0) *cell = Margin;
        }
}

uint8_t DefenseInfo::GetCellValue(int column, int row) const {
    const uint16_t* cell = at(column, row);
    return cell ? uint8_t(std::min<int>(*cell, UINT8_MAX)) : uint8_t(Free);
}

bool DefenseInfo::isWall(int column, int row) const {
    const uint8_t value = GetCellValue(column, row);
    return value >= Wall && value < House;
}

bool DefenseInfo::isMargin(int column, int row) const {
    const uint8_t value = GetCellValue(column, row);
    return value >= Margin && value < Road;
}

int DefenseInfo::wallStatus(int column, int row, bool hasEnds) const {
    const bool up = isWall(column, row - WallNode::Pitch), left = isWall(column - WallNode::Pitch, row);
    const bool down = isWall(column, row + WallNode::Pitch), right = isWall(column + WallNode::Pitch, row);
    const int status = WallNode::look(up, left);
    if (!hasEnds) return status;
    // A piece with walls above and to the left is a corner; one with walls above and below is
    // neither end nor corner, since `up + down` is 2.
    const bool isEnd = up + left + down + right == 1, isCorner = up + down == 1 && left + right == 1;
    return status == WallNode::Alone || isEnd || isCorner ? status + WallNode::AtEnd : status;
}
