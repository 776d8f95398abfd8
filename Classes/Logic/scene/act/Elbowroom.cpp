/*
 * Draws fighters beside each other while their positions in the battle stay as they are. Ten times
 * a second `arrange` chooses an offset for each fighter on the map, and in each frame `walk`
 * brings the drawn offset, `stands`, nearer to it. `step` drives both, adds what is left of a hit,
 * and hands the result to the node. `aim` and `push` do nothing for a node that hasn't joined.
 */
#include "Classes/Logic/scene/act/Elbowroom.h"

#include <algorithm>

#include "Classes/Logic/scene/act/Places.h"
#include "Classes/Logic/scene/act/UnitMoves.h"
#include "Classes/Logic/scene/map/NormalMap.h"
#include "Classes/Logic/scene/node/NodeInfo.h"
#include "Classes/Logic/scene/node/NodeManager.h"
#include "engine/render/Sprite.h"

using namespace engine;

namespace {

// Where the battle will have him when he has walked.
Point homeOf(const INode& node) {
    // A unit that has stopped with waypoints left still counts as on his way. Signs are dropped: a
    // last waypoint of (-120, 80) gives (120, 80).
    const NodeMoveState* move = node.GetMoveState();
    if (!move || (!node.IsMoving() && move->path.empty())) return node.getPosition();
    const Point last =
        move->path.empty() ? Point{float(move->targetX), float(move->targetY)} : move->path.back();
    return {std::abs(last.x), std::abs(last.y)};
}

bool isOnTheMap(const INode& node) { return !node.hidden && node.getParent(); }

// The first to choose a place: the largest, and of these who stands there already.
int rank(const INode& node) {
    // Bosses get 0 or 1, heroes 2 or 3, others 4 or 5, so a walking boss (1) still chooses before
    // a standing hero (2).
    const NodeInfo& kind = *node.GetNodeInfo();
    return (kind.isBoss() ? 0 : kind.isHero() ? 2 : 4) + node.IsMoving();
}

// Soldiers are a crowd and pass each other, but nobody walks over a roof.
Point besideHouses(const Places& places, const INode& soldier, Point aside) {
    // The offset must be clear of houses both now and 0.6 seconds ahead. If neither the whole nor
    // half of it is, he keeps to the middle of his path.
    constexpr float ahead = 0.6f;  // seconds
    if (!soldier.IsMoving()) return aside;
    const NodeMoveState& move = *soldier.GetMoveState();
    const Point now = soldier.getPosition(), then = now + Point{move.velocityX, move.velocityY} * ahead;
    for (const float part : {1.f, 0.5f})
        if (!places.isInHouse(now + aside * part) && !places.isInHouse(then + aside * part))
            return aside * part;
    return {};
}

// Soldiers leave the evening's light to heroes.
void shade(INode& fighter, bool on) {
    constexpr Color3 shade{232, 229, 240};
    if (Sprite* picture = fighter.GetTextureBase()) picture->setColor(on ? shade : Color3());
}

}  // namespace

void Elbowroom::join(INode* fighter) {
    // Later code uses the node's info without a check, so nobody may join without it.
    if (!fighter || !fighter->GetNodeInfo() || fighter->GetNodeInfo()->shadowSize <= 0 || find(fighter))
        return;
    m_fighters.push_back({engine::Weak<INode>(fighter)});
    const NodeInfo& kind = *fighter->GetNodeInfo();
    fighter->setScale(NodeManager::GetInstance()->usualScale(*fighter) * sizeInFight(kind));
    if (kind.isSoldier()) shade(*fighter, true);
    m_untilNext = 0;  // nobody is seen to jump to his place
}

void Elbowroom::clear() {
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

// The pointer leads into the vector, so it is valid only until a fighter joins or is removed.
Elbowroom::Fighter* Elbowroom::find(const INode* fighter) {
    const auto found = std::ranges::find_if(m_fighters, [=](auto& one) { return one.node.get() == fighter; });
    return found == m_fighters.end() ? nullptr : &*found;
}

void Elbowroom::aim(const INode* fighter, INode* target) {
    if (Fighter* aims = find(fighter)) aims->target = target;
}

void Elbowroom::push(const INode* fighter, Point way) {
    constexpr float far = 22;
    Fighter* pushed = find(fighter);
    if (!pushed || fighter->hidden || way == Point()) return;
    // A new hit replaces the rest of the last one. The length is always 22: (3, 4) becomes (13.2,
    // 17.6).
    pushed->jolt = way * (far / way.length());
}

void Elbowroom::arrange(const NormalMap& map) {
    constexpr float elsewhere = 30;
    constexpr size_t seldom = 8;
    // The start shifts by one with each call, so while the order stays the same, each fighter
    // looks around for a better place once in eight calls.
    size_t turn = m_turn++;
    std::vector<Fighter*> fighters;
    for (Fighter& fighter : m_fighters)
        if (isOnTheMap(*fighter.node)) fighters.push_back(&fighter);
    // Equals stay in the order in which they joined, so they don't swap places from call to call.
    std::ranges::stable_sort(fighters, {}, [](const Fighter* fighter) { return rank(*fighter->node); });
    // The first holds places at the ends of paths, the second those of bosses and heroes at this
    // moment.
    Places places(map), onTheWay(map);
    for (Fighter* fighter : fighters) {
        const INode& node = *fighter->node;
        const Point home = homeOf(node);
        const Point stands = fighter->stands;
        const bool keeps =
            !fighter->isNew && (!node.IsMoving() || (home - fighter->home).length() < elsewhere);
        // Only now, since `keeps` compares with the home of the last call.
        fighter->home = home;
        fighter->place =
            places.take(node, {home, home + stands, home + fighter->place, keeps, ++turn % seldom == 0}) -
            home;
        const Point now = node.getPosition();
        if (node.GetNodeInfo()->isSoldier())
            fighter->aside = besideHouses(places, node, fighter->place);
        else
            fighter->aside = onTheWay.take(node, {now + fighter->place, now + stands, now + fighter->aside,
                                                  !node.IsMoving()}) -
                             now;
        if (!node.IsMoving()) fighter->place = fighter->aside;
        // A newcomer is drawn at his place at once instead of walking there.
        if (std::exchange(fighter->isNew, false)) fighter->stands = fighter->aside;
    }
}

// Whoever is on his way keeps to one side of it; whoever stands takes steps, between two blows.
void Elbowroom::walk(Fighter& fighter, UnitMoves& moves, float dt) {
    constexpr float pace = 190, enough = 12;  // map units
    INode& node = *fighter.node;
    const Point way = fighter.aside - fighter.stands;
    const float left = way.length();
    const auto go = [&](float far) {
        // When nothing is left, the first case also avoids a division by zero.
        fighter.stands = left <= far ? fighter.aside : fighter.stands + way * (far / left);
    };
    if (node.IsMoving()) {
        fighter.steps = false;
        const NodeMoveState& move = *node.GetMoveState();
        const float speed = Point{move.velocityX, move.velocityY}.length(),
                    before = (fighter.home - node.getPosition()).length();
        // He arrives there when the battle has him arrive, or clears the view sooner.
        constexpr float most = 1.4f;
        const bool hurries = !node.GetNodeInfo()->isSoldier() || fighter.aside != fighter.place;
        const float least = hurries ? most : 0.4f;
        // With 30 units to go aside, 60 to walk and a speed of 100, the factor is 0.5: both take
        // 0.6 seconds. For those who hurry both limits are 1.4.
        return go(std::clamp(left / std::max(before, 1.f), least, most) * speed * dt);
    }
    const int action = UnitMoves::GetActionType(&node);
    const bool stands = action == ActionStand || action == -1, steps = fighter.steps && action == ActionWalk;
    // During other actions he glides at three quarters of the pace, and the action isn't
    // interrupted.
    if (!stands && !steps) {
        fighter.steps = false;
        return go(0.75f * pace * dt);
    }
    // An offset of 10 units is left alone, but once he has set out he goes on until nothing is
    // left.
    if (left > (steps ? 0 : enough)) {
        moves.PlayStatus(&node, ActionWalk, UnitMoves::GetDir({}, way));
        fighter.steps = true;
        return go(pace * dt);
    }
    if (!steps) return;
    fighter.steps = false;
    const INode* target = fighter.target;
    moves.PlayStatus(&node, ActionStand,
                     target ? UnitMoves::GetDir(node.drawnAt(), target->drawnAt()) : node.facing);
}

// Whom no house may hide: heroes wherever they are, and all who strike.
std::vector<SeeThrough::Fighter> Elbowroom::seen() const {
    std::vector<SeeThrough::Fighter> seen;
    for (const Fighter& fighter : m_fighters) {
        INode& node = *fighter.node;
        const bool strikes = fighter.target && !fighter.target->hidden && !node.IsMoving();
        if (!node.hidden && (strikes || !node.GetNodeInfo()->isSoldier())) seen.push_back({&node, strikes});
    }
    return seen;
}

void Elbowroom::step(NormalMap& map, UnitMoves& moves, float dt) {
    constexpr float between = 0.1f, joltLasts = 0.12f;  // seconds
    // All that follows uses the nodes without a check, so those that are gone must leave first.
    std::erase_if(m_fighters, [](const Fighter& fighter) { return !fighter.node; });
    if ((m_untilNext -= dt) <= 0) {
        m_untilNext = between;
        arrange(map);
        m_houses.look(map, seen(), m_bars.layer());
    }
    m_houses.step(dt);
    std::vector<INode*> fighters;
    for (Fighter& fighter : m_fighters) {
        INode* node = fighter.node;
        fighters.push_back(node);
        if (!isOnTheMap(*node)) continue;
        walk(fighter, moves, dt);
        // A frame of 0.012 seconds leaves nine tenths, so 22 becomes 19.8. Shrinking like this
        // hardly reaches zero, so less than one unit is dropped.
        fighter.jolt = fighter.jolt * std::max(0.f, 1 - dt / joltLasts);
        if (fighter.jolt.length() < 1) fighter.jolt = {};
        const Point before = node->aside();
        node->drawAside(fighter.stands + fighter.jolt);
        if (node->aside() != before) map.PlaceNode(node);
    }
    m_bars.step(map, fighters, dt);
}
