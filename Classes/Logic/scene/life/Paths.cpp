#include "Classes/Logic/scene/life/Paths.h"

#include "Classes/Logic/scene/BaseScene.h"
#include "Classes/Logic/scene/act/ActionPlayer.h"

using battle::GridPoint, battle::GridSize;
using engine::Point;

void Paths::read(BaseScene* scene) {
    m_scene = scene;
    if (!m_finder) m_finder = std::make_unique<AStarWalk>();
    for (int row = 0; row < GridSize; ++row)
        for (int column = 0; column < GridSize; ++column)
            m_grid[size_t(battle::cellIndex(column, row))] = scene->GetCellValue(column, row);
    m_finder->setMapHandler(&m_grid);
}

Point Paths::cellOf(const INode* who) const {
    return m_scene->map()->grid().GetCellPosition(int(who->getPositionX()), int(who->getPositionY()));
}

Paths::Cells Paths::search(Point fromCell, Point toCell, int distance) {
    if (std::min({fromCell.x, fromCell.y, toCell.x, toCell.y}) < 0) return {};
    GridPoint start{int16_t(fromCell.x), int16_t(fromCell.y)};
    // A unit on a blocked cell, such as a hero's porch, first goes to the closest free cell in its column or
    // row. Of equally close cells, the last one is taken.
    constexpr int farthest = 4;
    const GridPoint inside = start;
    for (int reach = 1; m_finder->isBlocked(start.x, start.y) && reach <= farthest; ++reach)
        for (auto [x, y] : {std::pair{reach, 0}, {0, reach}, {-reach, 0}, {0, -reach}})
            if (!m_finder->isBlocked(inside.x + x, inside.y + y))
                start = {int16_t(inside.x + x), int16_t(inside.y + y)};
    walkParam request{uint8_t(start.x), uint8_t(start.y), uint8_t(toCell.x), uint8_t(toCell.y)};
    request.minRange = request.maxRange = uint8_t(distance);
    m_finder->startSearch(request, false);
    Cells way = m_finder->getPathList();
    if (!way.empty() && !(start == inside)) way.insert(way.begin(), start);
    return way;
}

// Adds the path's points to the unit's queue. In the last cell the unit goes to `end`. Negative cells are
// jumped to.
void Paths::send(INode* who, const Cells& way, Point end, float speedBonus) {
    auto* player = ActionPlayer::GetInstance();
    const MapGrid& grid = m_scene->map()->grid();
    for (size_t i = 0; i + 1 < way.size(); ++i) {
        const Point at = grid.GetMapPositionByCell(MainArea, way[i].x, way[i].y, CellPoint::Centre);
        player->AddMovePoint(who, at.x, at.y, speedBonus);
    }
    if (way.back().x < 0) end = end * -1;
    player->AddMovePoint(who, end.x, end.y, speedBonus);
}

bool Paths::appendPath(INode* who, Point to, float speedBonus) {
    const Cells way = search(cellOf(who), m_scene->map()->grid().GetCellPosition(int(to.x), int(to.y)));
    if (way.empty()) return false;
    send(who, way, to, speedBonus);
    return true;
}

bool Paths::walkToCell(INode* who, Point cell) {
    const Point end = m_scene->map()->grid().GetRandomPositionByCell(MainArea, int(cell.x), int(cell.y));
    if (who->layerKind == LayerAbove) {
        ActionPlayer::GetInstance()->AddMovePoint(who, end.x, end.y);
        return true;
    }
    const Cells way = search(cellOf(who), cell);
    if (way.empty()) return false;
    send(who, way, end, 0);
    return true;
}

void Paths::goNear(INode* who, Point cell, int distance) {
    const Cells way = search(cellOf(who), cell, distance);
    const bool flies = who->layerKind == LayerAbove;
    if (way.empty() && !flies) return;
    const Point last =
        way.empty() ? cell : Point{std::abs(float(way.back().x)), std::abs(float(way.back().y))};
    const Point end =
        m_scene->map()->grid().GetMapPositionByCell(MainArea, int(last.x), int(last.y), CellPoint::Centre);
    if (flies) return ActionPlayer::GetInstance()->AddMovePoint(who, end.x, end.y);
    send(who, way, end, 0);
}
