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
    // Returns the top corner of a cell. The inverse of `cellAt`.
    Point cornerOf(int column, int row) const {
        const float a = column + columns / 2.f, b = row - rows / 2.f;
        return {(a - b) * width / 2 + origin.x, origin.y - (a + b) * height / 2};
    }
    // Points on the outer edges belong to no cell.
    bool has(Point cell) const { return cell.x > 0 && cell.x < columns && cell.y > 0 && cell.y < rows; }

    int columns, rows;
    float width, height;  // size of one of the smaller cells
    Point origin;         // the upper left corner of the box around the area
};

// Calls `f` with the node on each cell of the block, which is null if the cell is free. Cells beyond the
// area's edge are left out, since their index would be that of a cell in the next row.
template <class Areas, class F>
void eachCell(Areas& areas, int id, const CellBlock& block, F&& f) {
    auto found = areas.find(id);
    if (found == areas.end()) return;
    const AreaInfo& info = found->second.info;
    const int right = std::min<int>(block.column + block.width, info.CellX);
    const int bottom = std::min<int>(block.row + block.height, info.CellY);
    for (int row = std::max(block.row, 0); row < bottom; ++row)
        for (int column = std::max(block.column, 0); column < right; ++column)
            f(found->second.nodes[size_t(row * info.CellX + column)]);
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
    // Chooses one of 4 × 4 points inside the cell. Their rows and columns run in the same directions as those
    // of cells.
    const int i = engine::randomInt() % 4, j = engine::randomInt() % 4;
    const Point at{corner.x + (i - j) * info->CellWidth / 8.f,
                   corner.y - (i + j + 1) * info->CellHeight / 8.f};
    return column < 0 ? at * -1 : at;
}

Point MapGrid::randomRoadCell(const CellBlock& covered, int road) {
    const Point first{float(covered.column), float(covered.row)};
    // The length of each side of the road. The four sides don't overlap: each ends before the next corner.
    const int length = covered.width - road;
    if (road <= 0 || length <= 0) return first;
    const int cell = engine::randomInt() % (length * road);  // number of the chosen cell within its side
    const Point inRow{float(cell % length), float(cell / length)};
    const Point inColumn{float(cell % road), float(cell / road)};
    switch (engine::randomInt() % 4) {
        case 0: return first + inRow;
        case 1: return first + Point{float(length), 0} + inColumn;
        case 2: return first + Point{float(road), float(length)} + inRow;
        default: return first + Point{0, float(road)} + inColumn;
    }
}

bool MapGrid::isFree(int area, const CellBlock& block, const INode* node) const {
    const AreaInfo* info = GetAreaInfo(area);
    if (!info) return false;
    // At the left and at the top, `GroundEdge` cells have to be free; at the right and at the bottom, one is
    // enough.
    if (block.column < GroundEdge || block.column + block.width >= info->CellX || block.row < GroundEdge ||
        block.row + block.height >= info->CellY)
        return false;
    bool free = true;
    eachCell(m_areas, area, block, [&](const INode* there) { free &= !there || there == node; });
    return free;
}

void MapGrid::setNode(int area, const CellBlock& block, INode* node) {
    eachCell(m_areas, area, block, [node](INode*& there) { there = node; });
}

void MapGrid::leave(int area, const CellBlock& block, const INode* node) {
    eachCell(m_areas, area, block, [node](INode*& there) {
        if (there == node) there = nullptr;
    });
}

INode* MapGrid::GetNodeByCell(int area, int column, int row) const {
    INode* node = nullptr;
    eachCell(m_areas, area, {column, row}, [&](INode* there) { node = there; });
    return node;
}
