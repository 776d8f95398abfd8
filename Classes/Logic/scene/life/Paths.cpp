/*
 * Turns a wish to go somewhere into move points for `ActionPlayer`. The search runs on a private
 * copy of the map's cell values, and the cells it finds become points on the map, which are queued
 * one after the other. The copy is as old as the last call of `read`, so the search doesn't notice
 * buildings that moved since then.
 */
#include "Classes/Logic/scene/life/Paths.h"

#include <algorithm>
#include <cmath>

#include "Classes/Logic/scene/BaseScene.h"
#include "Classes/Logic/scene/act/ActionPlayer.h"
#include "engine/base/Random.h"

using battle::GridPoint, battle::GridSize;
using engine::Point;

static bool flies(const INode* who) { return who->layerKind == LayerAbove; }

int randomBelow(int n) { return engine::randomInt() % std::max(n, 1); }

void Paths::read(BaseScene* scene) {
    m_scene = scene;
    if (!m_finder) m_finder = std::make_unique<AStarWalk>();
    for (int row = 0; row < GridSize; ++row)
        for (int column = 0; column < GridSize; ++column)
            m_grid[size_t(battle::cellIndex(column, row))] = scene->GetCellValue(column, row);
    // The finder gets the address of the member grid, which later calls refill in place.
    m_finder->setMapHandler(&m_grid);
}

Point Paths::cellOf(const INode* who) const {
    return m_scene->map()->grid().GetCellPosition(int(who->getPositionX()), int(who->getPositionY()));
}

Paths::Cells Paths::search(Point fromCell, Point toCell, int distance) {
    // The casts to uint8_t below would turn a coordinate of -1 into 255.
    if (std::min({fromCell.x, fromCell.y, toCell.x, toCell.y}) < 0) return {};
    const GridPoint own{int16_t(fromCell.x), int16_t(fromCell.y)};
    // A unit on a blocked cell, such as a hero's porch, first goes to the closest free cell in its column or
    // row. Of equally close cells, the last one is taken.
    constexpr int farthest = 4;
    GridPoint start = own;
    // From (10, 10) with free cells at (12, 10) and (10, 8), reach 1 finds nothing, and at reach 2
    // the later try (10, 8) replaces (12, 10). If nothing is free up to reach 4, the search starts
    // on the blocked cell itself.
    for (int reach = 1; m_finder->isBlocked(start.x, start.y) && reach <= farthest; ++reach)
        for (auto [x, y] : {std::pair{reach, 0}, {0, reach}, {-reach, 0}, {0, -reach}})
            if (!m_finder->isBlocked(own.x + x, own.y + y)) start = {int16_t(own.x + x), int16_t(own.y + y)};
    constexpr bool wallsAreDear = false;
    m_finder->startSearch({.startX = uint8_t(start.x),
                           .startY = uint8_t(start.y),
                           .endX = uint8_t(toCell.x),
                           .endY = uint8_t(toCell.y),
                           .minRange = uint8_t(distance),
                           .maxRange = uint8_t(distance)},
                          wallsAreDear);
    Cells way = m_finder->getPathList();
    if (!way.empty() && !(start == own)) way.insert(way.begin(), start);
    return way;
}

Point Paths::middleOf(GridPoint cell) const {
    return m_scene->map()->grid().GetMapPositionByCell(MainArea, cell.x, cell.y, CellPoint::Centre);
}

// Adds the path's points to the unit's queue. In the last cell the unit goes to `end`. The unit jumps to
// points with negated coordinates.
void Paths::send(INode* who, const Cells& way, Point end, float speedBonus) {
    auto* player = ActionPlayer::GetInstance();
    // The last cell is left out because `end` takes its place. `way` must not be empty, since its
    // last cell is read below.
    for (size_t i = 0; i + 1 < way.size(); ++i) {
        const Point at = middleOf(way[i]);
        player->AddMovePoint(who, at.x, at.y, speedBonus);
    }
    const bool isBehindWall = way.back().x < 0;
    if (isBehindWall) end = end * -1;
    player->AddMovePoint(who, end.x, end.y, speedBonus);
}

bool Paths::appendPath(INode* who, Point to, float speedBonus) {
    // The search starts where the unit is now, not where its queued points end, so a caller who
    // wants a new route clears the old one first.
    const Cells way = search(cellOf(who), m_scene->map()->grid().GetCellPosition(int(to.x), int(to.y)));
    if (way.empty()) return false;
    send(who, way, to, speedBonus);
    return true;
}

bool Paths::walkToCell(INode* who, Point cell) {
    const Point end = m_scene->map()->grid().GetRandomPositionByCell(MainArea, int(cell.x), int(cell.y));
    if (flies(who)) {
        ActionPlayer::GetInstance()->AddMovePoint(who, end.x, end.y);
        return true;
    }
    const Cells way = search(cellOf(who), cell);
    if (way.empty()) return false;
    send(who, way, end);
    return true;
}

void Paths::goNear(INode* who, Point cell, int distance) {
    const Cells way = search(cellOf(who), cell, distance);
    if (way.empty() && !flies(who)) return;
    GridPoint last{int16_t(cell.x), int16_t(cell.y)};
    // The sign is dropped because `send` negates the end itself. Two negations would cancel out,
    // and the unit wouldn't jump.
    if (!way.empty()) last = {int16_t(std::abs(way.back().x)), int16_t(std::abs(way.back().y))};
    const Point end = middleOf(last);
    if (flies(who)) return ActionPlayer::GetInstance()->AddMovePoint(who, end.x, end.y);
    send(who, way, end);
}
