#include "Classes/Battle/kernel/SceneStage.h"

#include <cstdlib>

#include "Classes/Battle/kernel/AStarWalk.h"
#include "Classes/Battle/kernel/Units.h"
#include "Classes/Data/Buildings.h"

using battle::Point;
using battle::truncated;

// Keep the single precision: double precision could give another distance.
int getObjectRange(Point a, Point b) {
    constexpr float eps = 0x1p-23f;
    const int dx = int(std::fabs(a.x - b.x) + eps), dy = int(std::fabs(a.y - b.y) + eps);
    return int(std::sqrt(dx * dx + dy * dy + battle::FltEps));
}

std::optional<Point> battle::stopBefore(Point from, Point to, int range, Rounding rounding) {
    const double dx = to.x - from.x, dy = to.y - from.y, distance = std::ceil(std::sqrt(dx * dx + dy * dy));
    if (distance <= range) return {};
    auto before = [&](double target, double difference) {
        const double back = range * difference / distance;
        return float(truncated(target - (rounding == Rounding::ToTarget ? truncated(back) : back)));
    };
    return Point{before(to.x, dx), before(to.y, dy)};
}

SceneStage::SceneStage(AStarWalk& random) : m_random(random) {}

void SceneStage::SetAreaInfo(const CBaseAreaInfo& area) {
    m_area = area;
    m_originX = area.PositionX - area.CellWidth * area.CellY / 2.0;
    m_originY = area.PositionY + area.CellHeight * area.CellX / 2.0;
}

Point SceneStage::GetMapPositionByCell(int x, int y, bool centre) const {
    const int sign = x < 0 ? -1 : 1;
    const double a = sign * x + m_area.CellX / 2.0, b = sign * y - m_area.CellY / 2.0;
    const double px = (a - b) * m_area.CellWidth / 2 + m_originX;
    const double py = m_originY - (a + b) * m_area.CellHeight / 2 - (centre ? m_area.CellHeight / 2.0 : 0);
    return {float(sign * px), float(sign * py)};
}

// The outer edges belong to no cell.
Point SceneStage::GetCellPosition(Point at) const {
    const double u = (truncated(at.x) - m_originX) / m_area.CellWidth;
    const double v = (m_originY - truncated(at.y)) / m_area.CellHeight;
    const double x = u + v - m_area.CellX / 2.0, y = v - u + m_area.CellY / 2.0;
    if (x > 0 && x < m_area.CellX && y > 0 && y < m_area.CellY)
        return {float(truncated(x)), float(truncated(y))};
    return battle::Nowhere;
}

Point SceneStage::GetRandomPositionByCell(int x, int y) {
    const Point corner = GetMapPositionByCell(std::abs(x), std::abs(y));
    // One of 4 x 4 spots, which are spread evenly over the cell.
    const int column = m_random.randGet(4), row = m_random.randGet(4);
    const double px = corner.x + (column - row) * m_area.CellWidth / 8.0;
    const double py = corner.y - (column + row + 1) * m_area.CellHeight / 8.0;
    const int sign = x < 0 ? -1 : 1;
    return {float(sign * px), float(sign * py)};
}

Point SceneStage::GetNodeCellPostion(const CBaseObject& unit) const {
    return unit.is(UnitType::Building) ? unit.position() : GetCellPosition(unit.position());
}

Point SceneStage::GetNodeCenterCell(const CBaseObject& unit) const {
    if (!unit.is(UnitType::Building)) return GetNodeCellPostion(unit);
    const double half = unit.GetNodeWidth() * (0.5 + battle::FltEps);
    return {float(unit.x + half), float(unit.y + half)};
}

Point SceneStage::GetNodePosition(const CBaseObject& unit) const {
    if (!unit.is(UnitType::Building)) return unit.position();
    return GetMapPositionByCell(truncated(unit.x), truncated(unit.y), true);
}

// Returns the building's cell that is nearest to `from`, as an offset from its first cell `origin`. If
// several cells are equally near, it returns the first.
SceneStage::Offset SceneStage::nearestOffset(Point from, Point origin, int width) {
    auto along = [width](double distance) {
        int best = 0, least = std::abs(truncated(distance));
        for (int i = 1; i < width && least; ++i)
            if (const int there = std::abs(truncated(distance - i)); there < least) least = there, best = i;
        return best;
    };
    return {along(from.x - origin.x), along(from.y - origin.y)};
}

Point SceneStage::GetNodeCell(Point from, const CBaseObject& unit) const {
    const Point origin = GetNodeCellPostion(unit);
    const Offset nearest = nearestOffset(from, origin, unit.GetNodeWidth());
    return {origin.x + float(nearest.x), origin.y + float(nearest.y)};
}

// Spreads units along the edge, so that they don't all stand on the same spot.
Point SceneStage::GetNodePos(Point from, const CBaseObject& unit) {
    const Point origin = GetNodeCellPostion(unit);
    const int width = unit.GetNodeWidth();
    Offset at = nearestOffset(from, origin, width);
    const auto isAtEdge = [width](int offset) { return offset == 0 || offset == width - 1; };
    // Tries the cells on the same side of the building that are up to `spread` away, in order, and chooses
    // each with a chance of 1 in `oneIn`. Returns whether it has chosen one.
    const auto moveAlong = [&](int& offset) {
        constexpr int spread = 3, oneIn = 3;
        for (int i = 0; i < width; ++i)
            if (std::abs(offset - i) <= spread && m_random.randGet(oneIn) == 0) {
                offset = i;
                return true;
            }
        return false;
    };
    const bool hasMoved = isAtEdge(at.x) && moveAlong(at.y);
    if (!hasMoved && isAtEdge(at.y)) moveAlong(at.x);
    return {origin.x + float(at.x), origin.y + float(at.y)};
}

Point SceneStage::GetRandomCellByNode(int x, int y, const T_BuildInfo& row) {
    const int body = row.Lattice1, ring = row.Lattice2, length = body + ring;
    // The ring around the building consists of four strips. Each begins where the previous one ends.
    const int place = m_random.randGet(ring * length);  // number of the cell in its strip
    int width = length;                                 // width of the strip, in cells
    switch (m_random.randGet(4)) {
        case 0: x -= ring, y -= ring; break;
        case 1: x += body, y -= ring, width = ring; break;
        case 2: y += body; break;
        default: x -= ring, width = ring; break;
    }
    if (width < 1) return {float(x), float(y)};
    return {float(x + place % width), float(y + place / width)};
}

Point SceneStage::GetRandomPositionByNode(const CBaseBuilding& building) {
    if (!building.row) return {};
    const Point cell = GetRandomCellByNode(truncated(building.x), truncated(building.y), *building.row);
    return GetRandomPositionByCell(truncated(cell.x), truncated(cell.y));
}

CBaseObject* SceneStage::GetNodeByCell(int x, int y) const {
    auto wall = walls.find(battle::cellIndex(x, y));
    return wall == walls.end() ? nullptr : wall->second;
}
