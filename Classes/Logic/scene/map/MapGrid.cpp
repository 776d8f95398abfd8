#include "Classes/Logic/scene/map/MapGrid.h"

#include <algorithm>
#include <cstdlib>

#include "Classes/Logic/scene/map/GroundEdge.h"
#include "engine/base/Random.h"

using engine::Point;

namespace {

// An area's cells, each divided into `parts` × `parts` smaller ones.
struct Lattice {
    Lattice(const AreaInfo& area, int parts)
        : columns(area.CellX * parts),
          rows(area.CellY * parts),
          width(float(area.CellWidth / parts)),
          height(float(area.CellHeight / parts)),
          origin{area.PositionX - area.CellWidth * area.CellY / 2.f,
                 area.PositionY + area.CellHeight * area.CellX / 2.f} {}

    Point cellAt(float x, float y) const {
        const float across = (x - origin.x) / width, down = (origin.y - y) / height;
        return {across + down - columns / 2.f, down - across + rows / 2.f};
    }
    Point cornerOf(int column, int row) const {
        const float a = column + columns / 2.f, b = row - rows / 2.f;
        return {(a - b) * width / 2 + origin.x, origin.y - (a + b) * height / 2};
    }
    // Points on the outer edges belong to no cell.
    bool has(Point cell) const { return cell.x > 0 && cell.x < columns && cell.y > 0 && cell.y < rows; }

    int columns, rows;
    float width, height;
    Point origin;
};

// Calls `f` with the index of each cell of the block. Cells beyond the area's edge are left out, since their
// index would be that of a cell in the next row.
template <class F>
void eachCell(const AreaInfo& area, const CellBlock& block, F&& f) {
    const int right = std::min<int>(block.column + block.width, area.CellX);
    const int bottom = std::min<int>(block.row + block.height, area.CellY);
    for (int row = std::max(block.row, 0); row < bottom; ++row)
        for (int column = std::max(block.column, 0); column < right; ++column)
            f(size_t(row * area.CellX + column));
}

}  // namespace

bool MapGrid::addArea(const AreaInfo& area) {
    // Cells must be at least four units wide and high, since `GetCellPosition_16` divides their size by four.
    if (area.CellX <= 0 || area.CellY <= 0 || area.CellWidth < 4 || area.CellHeight < 4) return false;
    m_areas[area.Id] = {area, std::vector<INode*>(size_t(area.CellX) * size_t(area.CellY))};
    return true;
}

const AreaInfo* MapGrid::GetAreaInfo(int area) const {
    auto found = m_areas.find(area);
    return found == m_areas.end() ? nullptr : &found->second.info;
}

Point MapGrid::cellAt(int x, int y, int* area, bool clamp, int parts) const {
    for (const auto& [id, here] : m_areas) {
        const Lattice cells(here.info, parts);
        const Point cell = cells.cellAt(float(x), float(y));
        if (cells.has(cell)) {
            if (area) *area = id;
            return {float(int(cell.x)), float(int(cell.y))};
        }
        if (clamp && area && *area == id)
            return {float(-std::clamp(int(cell.x), 0, cells.columns - 1)),
                    float(-std::clamp(int(cell.y), 0, cells.rows - 1))};
    }
    if (area) *area = -1;
    return {-1, -1};
}

Point MapGrid::GetMapPositionByCell(int area, int column, int row, CellPoint point) const {
    const AreaInfo* info = GetAreaInfo(area);
    if (!info) return {};
    const bool negated = column < 0;
    Point at = Lattice(*info, 1).cornerOf(negated ? -column : column, negated ? std::abs(row) : row);
    if (point == CellPoint::Centre) at.y -= info->CellHeight / 2.f;
    return negated ? at * -1 : at;
}

Point MapGrid::GetRandomPositionByCell(int area, int column, int row) const {
    const AreaInfo* info = GetAreaInfo(area);
    if (!info) return {};
    const Point corner = GetMapPositionByCell(area, std::abs(column), std::abs(row), CellPoint::TopCorner);
    const int a = engine::randomInt() % 4 + 2, b = engine::randomInt() % 4 - 2;
    const Point at{corner.x - info->CellWidth / 2.f + (a - b) * info->CellWidth / 8.f,
                   corner.y - (a + b + 1) * info->CellHeight / 8.f};
    return column < 0 ? at * -1 : at;
}

Point MapGrid::randomRoadCell(const CellBlock& covered, int road) {
    const int length = covered.width - road;  // the road's four sides don't overlap
    int column = covered.column, row = covered.row;
    if (road <= 0 || length <= 0) return {float(column), float(row)};
    const int step = engine::randomInt() % (length * road);
    switch (engine::randomInt() % 4) {
        case 0: column += step % length, row += step / length; break;
        case 1: column += length + step % road, row += step / road; break;
        case 2: column += road + step % length, row += length + step / length; break;
        default: column += step % road, row += road + step / road; break;
    }
    return {float(column), float(row)};
}

bool MapGrid::isFree(int area, const CellBlock& block, const INode* node) const {
    auto found = m_areas.find(area);
    if (found == m_areas.end()) return false;
    const auto& [info, standing] = found->second;
    if (block.column < GroundEdge || block.column + block.width >= info.CellX || block.row < GroundEdge ||
        block.row + block.height >= info.CellY)
        return false;
    bool free = true;
    eachCell(info, block, [&](size_t cell) { free &= !standing[cell] || standing[cell] == node; });
    return free;
}

void MapGrid::setNode(int area, const CellBlock& block, INode* node) {
    auto found = m_areas.find(area);
    if (found == m_areas.end()) return;
    eachCell(found->second.info, block, [&](size_t cell) { found->second.standing[cell] = node; });
}

void MapGrid::leave(int area, const CellBlock& block, const INode* node) {
    auto found = m_areas.find(area);
    if (found == m_areas.end()) return;
    eachCell(found->second.info, block, [&](size_t cell) {
        INode*& standing = found->second.standing[cell];
        if (standing == node) standing = nullptr;
    });
}

INode* MapGrid::GetNodeByCell(int area, int column, int row) const {
    auto found = m_areas.find(area);
    if (found == m_areas.end()) return nullptr;
    INode* node = nullptr;
    eachCell(found->second.info, {column, row}, [&](size_t cell) { node = found->second.standing[cell]; });
    return node;
}
