#include "Classes/Logic/scene/map/DefenseInfo.h"

#include <algorithm>

#include "Classes/Logic/scene/node/WallNode.h"

void DefenseInfo::reset(int columns, int rows) {
    m_columns = columns;
    m_rows = rows;
    m_cells.assign(size_t(columns) * size_t(rows), 0);
}

void DefenseInfo::resize(int columns, int rows) {
    if (columns == m_columns && rows == m_rows) return;
    DefenseInfo before = *this;
    reset(columns, rows);
    for (int row = 0; row < rows; ++row)
        for (int column = 0; column < columns; ++column)
            if (const uint16_t* marks = before.at(column, row)) *at(column, row) = *marks;
}

uint16_t* DefenseInfo::at(int column, int row) {
    const bool inside = column >= 0 && column < m_columns && row >= 0 && row < m_rows;
    return inside ? &m_cells[size_t(row * m_columns + column)] : nullptr;
}

void DefenseInfo::mark(const Cover& cover, int sign) {
    const int d = cover.margin, width = cover.width + 2 * cover.road, height = cover.height + 2 * cover.road;
    const int body = d + cover.road;
    for (int j = 0; j < height + 2 * d; ++j)
        for (int i = 0; i < width + 2 * d; ++i) {
            uint16_t* cell = at(cover.column - d + i, cover.row - d + j);
            if (!cell) continue;
            int value = Road;
            // On the two far sides the margin begins as if it were two cells wide, whatever `cover.margin`
            // is.
            if (i < d || j < d || i > width + 1 || j > height + 1)
                value = Margin;
            else if (i >= body && i < body + cover.width && j >= body && j < body + cover.height)
                value = cover.wall ? Wall : House;
            *cell = uint16_t(*cell + sign * value);
        }
}

void DefenseInfo::markDestroyed(const Cover& cover) {
    for (int j = 0; j < cover.height; ++j)
        for (int i = 0; i < cover.width; ++i) {
            uint16_t* cell = at(cover.column + cover.road + i, cover.row + cover.road + j);
            if (!cell || *cell < Wall) continue;
            *cell = uint16_t(*cell - (cover.wall ? Wall : House));
            if (*cell == 0) *cell = Margin;
        }
}

uint8_t DefenseInfo::GetCellValue(int column, int row) const {
    const uint16_t* cell = const_cast<DefenseInfo*>(this)->at(column, row);
    return cell ? uint8_t(std::min<int>(*cell, UINT8_MAX)) : uint8_t(0);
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
    const bool end = up + left + down + right == 1, corner = up + down == 1 && left + right == 1;
    return status == WallNode::Alone || end || corner ? status + WallNode::AtEnd : status;
}
