#include "Classes/Logic/scene/act/FighterSpacing.h"

#include <algorithm>

#include "Classes/Logic/scene/act/Places.h"
#include "Classes/Logic/scene/act/UnitMoves.h"
#include "Classes/Logic/scene/map/NormalMap.h"
#include "Classes/Logic/scene/node/NodeInfo.h"
#include "Classes/Logic/scene/node/NodeManager.h"
#include "engine/render/Sprite.h"

using namespace engine;

namespace {

constexpr float Pace = 190;  // map units a second, for fighters that step aside

// Returns the end of the unit's path, or its position if it doesn't walk.
Point homeOf(const INode& node) {
    const NodeMoveState* move = node.GetMoveState();
    if (!move || (!node.IsMoving() && move->path.empty())) return node.getPosition();
    const Point last =
        move->path.empty() ? Point{float(move->targetX), float(move->targetY)} : move->path.back();
    return {std::abs(last.x), std::abs(last.y)};
}

bool isOnTheMap(const INode& node) { return !node.hidden && node.getParent(); }

// The order in which fighters choose where they are drawn: the largest first, and standing ones before
// walking ones.
std::pair<int, bool> rank(const INode& node) {
    enum Size { OfBoss, OfHero, OfSoldier };
    const NodeInfo& kind = *node.GetNodeInfo();
    Size size = OfHero;
    if (kind.isBoss()) size = OfBoss;
    if (kind.isSoldier()) size = OfSoldier;
    return {size, node.IsMoving()};
}

// Returns the offset for a soldier on his way. Soldiers may pass through each other, but must not be drawn
// over a building.
Point besideHouses(const Places& places, const INode& soldier, Point offset) {
    constexpr float ahead = 0.6f;  // seconds
    if (!soldier.IsMoving()) return offset;
    const NodeMoveState& move = *soldier.GetMoveState();
    const Point now = soldier.getPosition(), then = now + Point{move.velocityX, move.velocityY} * ahead;
    for (const float part : {1.f, 0.5f})
        if (!places.isInHouse(now + offset * part) && !places.isInHouse(then + offset * part))
            return offset * part;
    return {};
}

// Returns how fast a walking fighter's offset may change in the direction of `way`, as a factor of the fighter's
// speed. If it changed faster, the fighter would be drawn walking sideways or backwards.
float mostAside(Point velocity, Point way) {
    constexpr float ahead = 0.6f, unlimited = 1000;
    const float lengths = velocity.length() * way.length();
    if (lengths <= 0) return unlimited;
    const float along = (velocity.x * way.x + velocity.y * way.y) / lengths,
                across = std::abs(velocity.x * way.y - velocity.y * way.x) / lengths;
    return across > along ? std::min(ahead / (across - along), unlimited) : unlimited;
}

// Draws soldiers a little darker, so that heroes stand out.
void shade(INode& fighter, bool on) {
    constexpr Color3 darker{232, 229, 240};
    if (Sprite* picture = fighter.GetTextureBase()) picture->setColor(on ? darker : Color3());
}

}  // namespace

void FighterSpacing::join(INode* fighter) {
    if (!fighter || !fighter->GetNodeInfo() || fighter->GetNodeInfo()->shadowSize <= 0 || find(fighter))
        return;
    m_fighters.push_back({.node = fighter});
    const NodeInfo& kind = *fighter->GetNodeInfo();
    fighter->setScale(NodeManager::GetInstance()->usualScale(*fighter) * sizeInFight(kind));
    if (kind.isSoldier()) shade(*fighter, true);
    m_untilNext = 0;  // places the new fighter at once, so that it doesn't jump later
}

void FighterSpacing::clear() {
    for (const auto& fighter : m_fighters)
        if (fighter.node) {
            fighter.node->drawAside({});
            shade(*fighter.node, false);
            fighter.node->setScale(NodeManager::GetInstance()->usualScale(*fighter.node));
        }
    m_fighters.clear();
    m_houses.clear();
    m_bars.clear();
}

FighterSpacing::Fighter* FighterSpacing::find(const INode* fighter) {
    const auto found = std::ranges::find_if(m_fighters, [=](auto& one) { return one.node.get() == fighter; });
    return found == m_fighters.end() ? nullptr : &*found;
}

void FighterSpacing::aim(const INode* fighter, INode* target) {
    if (Fighter* aims = find(fighter)) aims->target = target;
}

void FighterSpacing::push(const INode* fighter, Point way) {
    constexpr float far = 22;
    Fighter* pushed = find(fighter);
    if (!pushed || fighter->hidden || way == Point()) return;
    pushed->jolt = way * (far / way.length());
}

// Returns the fighters on the map, sorted by `rank`.
std::vector<FighterSpacing::Fighter*> FighterSpacing::byRank() {
    std::vector<Fighter*> fighters;
    for (Fighter& fighter : m_fighters)
        if (isOnTheMap(*fighter.node)) fighters.push_back(&fighter);
    std::ranges::stable_sort(fighters, {}, [](const Fighter* fighter) { return rank(*fighter->node); });
    return fighters;
}

// Chooses where the fighter will be drawn at the end of its path.
void FighterSpacing::chooseHomeOffset(Fighter& fighter, Places& places, bool looksAround) {
    // If its home moves this far, in map units, the fighter needs a new place.
    constexpr float elsewhere = 30;
    const INode& node = *fighter.node;
    const Point home = homeOf(node);
    const bool keeps = !fighter.isNew && (!node.IsMoving() || (home - fighter.home).length() < elsewhere);
    fighter.home = home;
    fighter.homeOffset = places.take(node, {.home = home,
                                            .drawn = home + fighter.offset,
                                            .had = home + fighter.homeOffset,
                                            .keeps = keeps,
                                            .looksAround = looksAround}) -
                         home;
}

// Chooses where the fighter is drawn until it arrives. A fighter that doesn't walk keeps this offset.
void FighterSpacing::chooseWantedOffset(Fighter& fighter, const Places& places, Places& onTheWay) {
    const INode& node = *fighter.node;
    const Point now = node.getPosition();
    if (node.GetNodeInfo()->isSoldier())
        fighter.wantedOffset = besideHouses(places, node, fighter.homeOffset);
    else
        fighter.wantedOffset = onTheWay.take(node, {.home = now + fighter.homeOffset,
                                                    .drawn = now + fighter.offset,
                                                    .had = now + fighter.wantedOffset,
                                                    .keeps = !node.IsMoving()}) -
                               now;
    if (!node.IsMoving()) fighter.homeOffset = fighter.wantedOffset;
}

void FighterSpacing::arrange(const NormalMap& map) {
    // In each call, another eighth of the fighters looks around for a better place.
    constexpr size_t groups = 8;
    size_t turn = m_turn++;
    Places places(map), onTheWay(map);
    for (Fighter* fighter : byRank()) {
        const bool looksAround = ++turn % groups == 0;
        chooseHomeOffset(*fighter, places, looksAround);
        chooseWantedOffset(*fighter, places, onTheWay);
        if (std::exchange(fighter->isNew, false)) fighter->offset = fighter->wantedOffset;
    }
}

void FighterSpacing::Fighter::go(float far) {
    const Point way = wantedOffset - offset;
    const float left = way.length();
    offset = left <= far ? wantedOffset : offset + way * (far / left);
}

// While a fighter walks, its offset changes so fast that the new offset should be reached on arrival. Heroes,
// and soldiers that have to pass a building, should reach it sooner. But no fighter is drawn walking sideways
// or backwards.
void FighterSpacing::walkAlong(Fighter& fighter, float dt) {
    constexpr float least = 0.4f, most = 1.4f;  // factor of the fighter's speed
    const INode& node = *fighter.node;
    const NodeMoveState& move = *node.GetMoveState();
    const Point velocity{move.velocityX, move.velocityY}, way = fighter.wantedOffset - fighter.offset;
    const float speed = velocity.length(), toOffset = way.length(),
                toHome = (fighter.home - node.getPosition()).length();
    const bool hurries = !node.GetNodeInfo()->isSoldier() || fighter.wantedOffset != fighter.homeOffset;
    const float factor = hurries ? most : std::clamp(toOffset / std::max(toHome, 1.f), least, most);
    fighter.go(std::min(factor, mostAside(velocity, way)) * speed * dt);
}

// Between two attacks the fighter walks to its wanted offset, unless it is near enough. Then it turns to its
// target again.
void FighterSpacing::stepAside(Fighter& fighter, UnitMoves& moves, float dt) {
    constexpr float enough = 12;  // map units
    INode& node = *fighter.node;
    const Point way = fighter.wantedOffset - fighter.offset;
    if (way.length() > (fighter.stepsAside ? 0 : enough)) {
        moves.PlayStatus(&node, ActionWalk, UnitMoves::GetDir({}, way));
        fighter.stepsAside = true;
        return fighter.go(Pace * dt);
    }
    if (!std::exchange(fighter.stepsAside, false)) return;
    const INode* target = fighter.target;
    moves.PlayStatus(&node, ActionStand,
                     target ? UnitMoves::GetDir(node.drawnAt(), target->drawnAt()) : node.facing);
}

void FighterSpacing::walk(Fighter& fighter, UnitMoves& moves, float dt) {
    const INode& node = *fighter.node;
    const int action = UnitMoves::GetActionType(&node);
    fighter.stepsAside = fighter.stepsAside && action == ActionWalk && !node.IsMoving();
    if (node.IsMoving()) return walkAlong(fighter, dt);
    // During an attack the fighter stays where it is, since it would slide.
    if (fighter.stepsAside || action == ActionStand || action == ActionNone) stepAside(fighter, moves, dt);
}

// Draws the fighter at its offset, plus what is left of the push by a hit.
void FighterSpacing::draw(Fighter& fighter, NormalMap& map, float dt) {
    constexpr float joltLasts = 0.12f;  // seconds
    INode* node = fighter.node;
    fighter.jolt = fighter.jolt * std::max(0.f, 1 - dt / joltLasts);
    if (fighter.jolt.length() < 1) fighter.jolt = {};
    const Point before = node->aside();
    node->drawAside(fighter.offset + fighter.jolt);
    if (node->aside() != before) map.PlaceNode(node);
}

// Returns the fighters that no building may hide: all heroes, and soldiers that attack.
std::vector<SeeThrough::Fighter> FighterSpacing::seen() const {
    std::vector<SeeThrough::Fighter> important;
    for (const Fighter& fighter : m_fighters) {
        INode& node = *fighter.node;
        const bool attacks = fighter.target && !fighter.target->hidden && !node.IsMoving();
        const bool isImportant = attacks || !node.GetNodeInfo()->isSoldier();
        if (!node.hidden && isImportant) important.push_back({.node = &node, .attacks = attacks});
    }
    return important;
}

void FighterSpacing::step(NormalMap& map, UnitMoves& moves, float dt) {
    constexpr float between = 0.1f;  // seconds
    std::erase_if(m_fighters, [](const Fighter& fighter) { return !fighter.node; });
    m_untilNext -= dt;
    if (m_untilNext <= 0) {
        m_untilNext = between;
        arrange(map);
        m_houses.look(map, seen(), m_bars.layer());
    }
    m_houses.step(dt);
    std::vector<INode*> fighters;
    for (Fighter& fighter : m_fighters) {
        fighters.push_back(fighter.node);
        if (!isOnTheMap(*fighter.node)) continue;
        walk(fighter, moves, dt);
        draw(fighter, map, dt);
    }
    m_bars.step(map, fighters, dt);
}
