// What a fighting unit does in its turn: it drops a target that is gone, looks for another one, and strikes
// it if it is near enough. Otherwise the unit walks to its target. If walls block its path, it attacks them
// first.
#include "Classes/Battle/kernel/SceneBattleProcessor.h"
#include "Classes/Battle/kernel/UnitList.h"
#include "Classes/Battle/kernel/UnitRows.h"

using battle::Point;
using battle::Rounding;
using battle::truncated;

namespace {
constexpr uint32_t NewPathAfter = 800;  // milliseconds before a walking unit seeks another way

// Whether the target has several cells, of which attackers choose one.
bool isLarge(const CBaseObject& target) { return target.GetNodeWidth() >= 2; }
}  // namespace

void SceneBattleProcessor::AttackerAI() {
    const auto& side = policy.side(CampAttacker);
    for (const auto* list : {&side.soldiers, &side.heroes})
        for (CBaseSoldier* unit : battle::inOrder(*list)) GameObjectRun(*unit, CampDefender);
}

void SceneBattleProcessor::GameObjectRun(CBaseSoldier& unit, E_Game_Camp_State enemies) {
    const bool lostHatred = unit.hatred && !unit.hatred->GetLockon();
    if (lostHatred) unit.hatred = unit.target = nullptr;
    const bool lostTarget = unit.target && !unit.target->GetLockon();
    if (lostTarget) unit.target = nullptr;
    if (lostHatred || lostTarget) halt(unit);

    if (!unit.getAction() || unit.restsAt(m_time)) return;
    magic.HeroCastSkill(unit, OnReady);
    // An attacker who was killed by his own skill doesn't strike any more, but a defender does.
    if (unit.hp < 1 && unit.camp == CampAttacker) return;

    if (!unit.target) chooseTarget(unit, enemies);
    if (!unit.target) return;

    const Point from = region.stage.GetNodeCellPostion(unit), to = targetCell(unit);
    if (getObjectRange(from, to) <= unit.range()) {
        if (!unit.canStrikeAt(m_time)) return;
        unit.lastAttack = m_time;
        DealAttackDamage(unit, *unit.target, {.cell = to});
        return;
    }
    if (unit.IsMoving() && m_time < unit.lastPath + NewPathAfter) return;
    unit.lastPath = m_time;
    approach(unit, from, to, enemies);
}

// --- The target

void SceneBattleProcessor::chooseTarget(CBaseSoldier& unit, E_Game_Camp_State enemies) {
    const Point from = region.stage.GetNodeCellPostion(unit);
    T_PolicyParameter request{.attacker = &unit,
                              .targets = unit.targets,
                              .policy = unit.policy,
                              .minRange = unit.minRange,
                              .maxRange = unit.range()};
    unit.hatred = nullptr;
    unit.target = policy.GetAttackNode(enemies, request);
    if (unit.policy != unit.favourite) {
        // Takes the favourite target only if no other target is in range.
        if (unit.target) {
            const int range = getObjectRange(from, GetAttackCell(from, unit));
            if (range < unit.minRange || range > unit.range()) unit.target = nullptr;
        }
        request.policy = unit.favourite;
        if (!unit.target) unit.target = policy.GetAttackNode(enemies, request);
    }
    request.policy = NearestOfAll;
    if (!unit.target && unit.favourite != NearestOfAll) unit.target = policy.GetAttackNode(enemies, request);
    if (unit.target) GetAttackCell(from, unit);  // sets `attackCell`
}

// Returns the cell of the target to which the unit walks. For a large target, this cell is stored in
// `attackCell`, since it may be chosen at random.
Point SceneBattleProcessor::GetAttackCell(Point from, CBaseSoldier& unit) {
    if (!unit.target) return battle::Nowhere;
    if (!isLarge(*unit.target)) return region.stage.GetNodeCellPostion(*unit.target);
    unit.attackCell = unit.target->isWall() ? region.stage.GetNodeCell(from, *unit.target)
                                            : region.stage.GetNodePos(from, *unit.target);
    return unit.attackCell;
}

Point SceneBattleProcessor::targetCell(const CBaseSoldier& unit) const {
    return isLarge(*unit.target) ? unit.attackCell : region.stage.GetNodeCellPostion(*unit.target);
}

void SceneBattleProcessor::AttackerTargetTo(CBaseSoldier& attacker) {
    chooseTarget(attacker, CampDefender);
    attacker.direction = 0;
    if (!attacker.target) return;
    attacker.SetSelfDir(region.stage.GetNodePosition(*attacker.target));
    tell(battle::Aims{attacker, *attacker.target});
}

// --- The way there

void SceneBattleProcessor::approach(CBaseSoldier& unit, Point from, Point to, E_Game_Camp_State enemies) {
    if (battle::flies(unit)) {
        const Rounding rounding = unit.camp == CampAttacker ? Rounding::ToTarget : Rounding::ToZero;
        if (const auto stop = battle::stopBefore(from, to, unit.range(), rounding)) flyTo(unit, *stop);
        return;
    }
    if (pathEndsInRange(unit, to)) {
        goOn(unit);
        return;
    }

    constexpr bool wallsAreDear = true;
    const Way way = AttackerWalk(unit, from, to, unit.range(), wallsAreDear);
    if (way.moves && !way.wall) return;
    // There is no free path. A wall becomes the target, and `hatred` remembers the real target.
    const T_PolicyParameter request{.attacker = &unit,
                                    .targets = unit.targets,
                                    .policy = WallOnTheWay,
                                    .minRange = unit.minRange,
                                    .maxRange = unit.range()};
    unit.hatred = unit.target;
    unit.target = policy.GetAttackNode(enemies, request, way.wall);
    if (way.wall) {  // the call sets `attackCell`
        GetAttackCell(way.moves ? region.stage.GetCellPosition(unit.GetMoveTarget()) : from, unit);
    } else if (unit.target) {
        const Point wall = GetAttackCell(from, unit);
        if (getObjectRange(from, wall) > unit.range())
            AttackerWalk(unit, from, wall, unit.range(), wallsAreDear);
    }
}

static walkParam wayBetween(Point from, Point to, uint8_t range) {
    auto cell = [](float x) { return uint8_t(truncated(x)); };
    return {.startX = cell(from.x),
            .startY = cell(from.y),
            .endX = cell(to.x),
            .endY = cell(to.y),
            .maxRange = range};
}

SceneBattleProcessor::Way SceneBattleProcessor::AttackerWalk(CBaseSoldier& unit, Point from, Point to,
                                                             uint8_t range, bool wallsAreDear) {
    walkParam request = wayBetween(from, to, range);
    request.nearest = true;
    walk.startSearch(request, wallsAreDear);
    const auto& path = walk.getPathList();
    if (path.empty()) return {};

    Way way;
    unit.ClearPath();
    Point last = battle::Nowhere;
    for (const battle::GridPoint cell : path) {
        const bool isBehindWall = cell.x < 0;
        if (isBehindWall) {  // the unit stops before the wall; only `defenderWalk` leads over walls
            const battle::GridPoint wall = walk.getFirstWall();
            if (wall.x > 0) way.wall = Point{float(wall.x), float(wall.y)};
            break;
        }
        unit.AddMovePoint(region.stage.GetMapPositionByCell(cell.x, cell.y));
        last = {float(cell.x), float(cell.y)};
        way.moves = true;
    }
    if (way.moves)
        tell(battle::Walks{unit, from, last});
    else
        tell(battle::Stops{unit});
    return way;
}

void SceneBattleProcessor::flyTo(CBaseSoldier& unit, Point cell) {
    unit.ClearPath();
    unit.AddMovePoint(region.stage.GetRandomPositionByCell(truncated(cell.x), truncated(cell.y)));
    tell(battle::Walks{unit});
}

bool SceneBattleProcessor::defenderWalk(CBaseSoldier& unit, Point from, Point to, uint8_t range,
                                        bool anySpot) {
    constexpr bool wallsAreDear = false;
    walk.startSearch(wayBetween(from, to, range), wallsAreDear);
    const auto& path = walk.getPathList();
    if (path.empty()) return false;
    unit.ClearPath();
    for (const battle::GridPoint cell : path)
        unit.AddMovePoint(anySpot ? region.stage.GetRandomPositionByCell(cell.x, cell.y)
                                  : region.stage.GetMapPositionByCell(cell.x, cell.y));
    const battle::GridPoint last = path.back();  // negated if it is behind a wall
    tell(battle::Walks{unit, from, {std::abs(float(last.x)), std::abs(float(last.y))}});
    return true;
}

// Whether the unit comes into range of the cell if it follows its path to the end.
bool SceneBattleProcessor::pathEndsInRange(const CBaseSoldier& unit, Point cell) const {
    return unit.pathLength &&
           getObjectRange(region.stage.GetCellPosition(unit.GetMoveTarget()), cell) <= unit.range();
}

void SceneBattleProcessor::goOn(CBaseSoldier& unit) {
    if (unit.IsMoving()) return;
    unit.ResumeMove();
    tell(battle::GoesOn{unit});
}
