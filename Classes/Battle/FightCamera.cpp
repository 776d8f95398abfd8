#include "Classes/Battle/FightCamera.h"

#include <numeric>

#include "Classes/Battle/BattleNodes.h"
#include "Classes/Battle/kernel/SceneBattleProcessor.h"
#include "Classes/Battle/video/GameBattlePlayer.h"
#include "Classes/Logic/Object/Building.h"
#include "Classes/Logic/Object/GameState.h"
#include "Classes/Logic/scene/SceneManager.h"
#include "Classes/Logic/scene/map/ClearView.h"
#include "engine/base/MainThread.h"

using engine::Point, engine::Rect;

namespace {

constexpr float GlideSeconds = 0.9f;
// If the view already shows what it should, the camera moves only if it can zoom in by at least this factor.
constexpr float MuchNearer = 1.2f;
// If units have left the view, the next view is wider than necessary by this factor. Attackers spread as they
// walk, and more of them may land: the map would have to move again after each second.
constexpr float Spare = 1.1f;
// How many windows wide the map is in the nearest view. Before the player lands troops, the view is wider,
// since he needs to see the grass around the town.
constexpr float FromNear = 2.6f, BeforeLanding = 2.05f;

NormalMap* map() { return SceneManager::GetInstance()->GetCurMap(); }

// A unit or a house. `place`: the rectangle that it covers on the map, with the unit's health bar or the road
// around the house.
struct Seen {
    const CBaseObject* unit;
    Point at;
    Rect place;

    bool isHurt() const { return unit->hp < unit->maxHp; }
};

MapView viewOf(const NormalMap& ground) {
    const Rect now = ground.GetViewRect();
    return {{now.midX(), now.midY()}, ground.GetZoomScale()};
}

// A fifth of the window in the nearest view, in map units.
float nearbyOn(const NormalMap& ground) {
    return 0.2f * ground.GetViewRect().size.width * ground.GetZoomScale() / ground.zoomToWindows(FromNear);
}

// Returns the area that a unit and its health bar cover on the map, or that a building covers.
Rect placeOf(const NormalMap& ground, INode& node) {
    const Point at = node.drawnAt(), head = at + node.GetTipPoint() * node.getScale();
    if (!Building::of(&node)) {
        // Space for the health bar over the head; half as much is added below the feet.
        constexpr float healthBar = 40;
        const float height = head.y - at.y, width = height;
        return {at.x - width / 2, at.y - healthBar / 2, width, height + 1.5f * healthBar};
    }
    const CellBlock block = NormalMap::blockOf(&node, node.column, node.row);
    const auto corner = [&](int column, int row) {
        return ground.grid().GetMapPositionByCell(node.area, column, row, CellPoint::TopCorner);
    };
    const float left = corner(block.column, block.row + block.height).x,
                right = corner(block.column + block.width, block.row).x,
                low = corner(block.column + block.width, block.row + block.height).y;
    return {left, low, right - left, std::max(head.y, corner(block.column, block.row).y) - low};
}

std::vector<Rect> placesOf(const std::vector<Seen>& all) {
    std::vector<Rect> places;
    for (const Seen& one : all) places.push_back(one.place);
    return places;
}
float heightOf(const std::vector<Seen>& all) {
    const std::vector<Rect> places = placesOf(all);
    if (places.empty()) return 0;
    const Rect top = std::ranges::max(places, {}, &Rect::maxY),
               bottom = std::ranges::min(places, {}, &Rect::minY);
    return top.maxY() - bottom.minY();
}
Point middleOf(const std::vector<Seen>& all) {
    const Point sum = std::accumulate(all.begin(), all.end(), Point{},
                                      [](Point before, const Seen& one) { return before + one.at; });
    return sum * (1.f / float(std::max<size_t>(all.size(), 1)));
}
std::vector<Seen> operator+(std::vector<Seen> all, const std::vector<Seen>& more) {
    all.insert(all.end(), more.begin(), more.end());
    return all;
}

// The height that wide controls at the lower edge of the window cover, such as the tray of units.
float trayHeight(const std::vector<Rect>& boards, float windowWidth) {
    float height = 0;
    for (const Rect& board : boards) {
        const bool isAtLowerEdge = board.minY() < board.size.height;
        const bool isWide = board.size.width > windowWidth / 3;
        if (isAtLowerEdge && isWide) height = std::max(height, board.maxY());
    }
    return height;
}

// `nearest` limits the zoom. If the player has changed it since the camera set it to `chosen`, his zoom is
// kept.
ClearView clearOf(const NormalMap& ground, float nearest, float chosen) {
    constexpr float furthest = 0.5f;  // the camera zooms out to this part of `nearest` at most
    ClearView clear{.window = ground.GetViewRect().size * ground.GetZoomScale(),
                    .boards = FightCamera::boards(),
                    .nearest = nearest};
    clear.furthest = std::max({clear.nearest * furthest, clear.window.width / float(ground.GetMapWidth()),
                               clear.window.height / float(ground.GetMapHeight())});
    // The view may extend beyond the land's lower edge, since otherwise the tray would hide units there.
    const float tray = trayHeight(clear.boards, clear.window.width);
    clear.onLand = [&ground, window = clear.window, tray](const MapView& view) {
        return ground.onLand(view.middle, window * (1 / view.zoom), tray / view.zoom);
    };
    constexpr float tolerance = 0.01f;
    const float zoom = ground.GetZoomScale();
    const bool isPlayers = chosen > 0 && std::abs(zoom / chosen - 1) > tolerance;
    if (isPlayers) clear.nearest = clear.furthest = zoom;
    return clear;
}

}  // namespace

struct FightCamera::Fight {
    std::vector<Seen> attackers, defenders, houses;  // the houses are the defenders'
    std::vector<Seen> attackerHouses;                // only in races, where both sides attack
    bool fromAllSides = false;
    bool isReplay = false;

    void add(const Region& region, const CBaseObject& unit) {
        INode* node = BattleNodes::of(unit);
        if (unit.hp < 1 || !node) return;
        Seen seen{&unit, {float(unit.x), float(unit.y)}, placeOf(*map(), *node)};
        if (unit.is(UnitType::Hero) || unit.is(UnitType::Soldier))
            (unit.camp == CampAttacker ? attackers : defenders).push_back(seen);
        const Building* house = Building::of(node);
        if (!house || unit.isWall()) return;
        if (!house->isA(HouseType::Town) && !house->isA(HouseType::Defence)) return;
        // The position of a building's unit is a cell, not a point on the map.
        const battle::Point at =
            region.stage.GetMapPositionByCell(int(unit.x), int(unit.y), SceneStage::Centre);
        seen.at = {float(at.x), float(at.y)};
        (unit.camp == CampAttacker ? attackerHouses : houses).push_back(seen);
    }
    // The Great Lamp or the club's hall; without one, the house nearest to the middle.
    std::vector<Seen> heart() const {
        if (houses.empty()) return {};
        const Point middle = middleOf(houses);
        const auto distance = [&](const Seen& house) {
            const Building* building = Building::of(BattleNodes::of(*house.unit));
            const bool isHeart =
                building && (building->isA(HouseKind::GreatLamp) || building->isA(HouseKind::ClubHall));
            return isHeart ? -1 : (house.at - middle).length();
        };
        return {*std::ranges::min_element(houses, {}, distance)};
    }
    // Returns the attackers who are hurt, or less than `near` map units from a house.
    std::vector<Seen> engagedAttackers(float near) const {
        std::vector<Seen> group;
        std::ranges::copy_if(attackers, std::back_inserter(group), [&](const Seen& one) {
            return one.isHurt() || std::ranges::any_of(houses, [&](const Seen& house) {
                       return (house.at - one.at).length() < near;
                   });
        });
        return group;
    }
    // Returns the fighting attacker nearest to `at`, and those at most `near` map units from him. While no
    // attacker fights, all attackers are considered.
    std::vector<Seen> groupAt(Point at, float near) const {
        std::vector<Seen> group = engagedAttackers(near);
        if (group.empty()) group = attackers;
        if (group.empty()) return group;
        const auto distance = [&](const Seen& one) { return (one.at - at).length(); };
        const Point first = std::ranges::min_element(group, {}, distance)->at;
        std::erase_if(group, [&](const Seen& one) { return (one.at - first).length() > near; });
        return group;
    }
    std::vector<Seen> defendingHeroes() const {
        std::vector<Seen> heroes = defenders;
        std::erase_if(heroes, [](const Seen& one) { return !one.unit->is(UnitType::Hero); });
        return heroes;
    }
    // Returns the houses that are no further away from `group` than the Great Lamp is (or the house that
    // `heart` returns instead).
    std::vector<Seen> sideOf(const std::vector<Seen>& group) const {
        const Point from = middleOf(group);
        const float toHeart = (middleOf(heart()) - from).length();
        std::vector<Seen> side = houses;
        std::erase_if(side, [&](const Seen& house) { return (house.at - from).length() > toHeart; });
        return side;
    }
    // Returns what the view should show, the best first. Usually, this is the whole base and all attackers,
    // then the base and the nearest group, then the lamp and the group's side of the base.
    std::vector<std::vector<Seen>> wishes(Moment moment, Point middle, float near) const {
        if (moment == PlaceSeen) return {houses + attackers + defenders};
        if (attackers.empty()) return {houses};
        const std::vector<Seen> group = groupAt(moment == Fights ? middle : middleOf(heart()), near),
                                engaged = moment == Fights ? engagedAttackers(near) : std::vector<Seen>(),
                                lampSide = heart() + sideOf(group);
        // In a replay, attackers who don't fight yet are shown, too, since they soon will.
        if (!engaged.empty() && isReplay) return {houses + attackers, houses + engaged, lampSide + group};
        // Once attackers fight in a defence, the others needn't be in view.
        if (!engaged.empty() && fromAllSides) return {houses + engaged, lampSide + group};
        // When all attackers fight, the view can be nearer, and also shows the defending heroes if they fit.
        if (engaged.size() == attackers.size())
            return {lampSide + attackers + defendingHeroes(), lampSide + group};
        return {houses + attackers, houses + group, lampSide + group};
    }
};

FightCamera::Fight FightCamera::fightOf(Battle& battle) {
    Fight fight{.fromAllSides = gameState(battle.mode()).playerDefends};
    for (auto camp : {CampAttacker, CampDefender}) {
        const auto& side = battle.policy.side(camp);
        for (const CBaseSoldier* unit : side.heroes) fight.add(battle.region, *unit);
        for (const CBaseSoldier* unit : side.soldiers) fight.add(battle.region, *unit);
        for (const CBaseBuilding* unit : side.buildings) fight.add(battle.region, *unit);
    }
    return fight;
}

FightCamera::Fight FightCamera::fightOf(const GameBattlePlayer& replay) {
    Fight fight{.fromAllSides = true, .isReplay = true};
    for (const auto& [id, unit] : replay.units()) fight.add(replay.region(), *unit);
    return fight;
}

// --- On a base

void FightCamera::begin(float seconds) {
    const GameStateInfo& state = gameState(gameState());
    if (!map() || state.stage != SceneKind::Battle || state.battle == BattleKind::None) return;
    s_zoom = 0;
    const Fight fight = state.battle == BattleKind::Replay ? fightOf(*GameBattlePlayer::Instance())
                                                           : fightOf(*SceneBattleProcessor::Instance());
    look(fight, state.playerDefends ? AttackSeen : PlaceSeen, seconds);
}

void FightCamera::showAttackers(float seconds) {
    if (map() && fightOf(*SceneBattleProcessor::Instance()).engagedAttackers(nearbyOn(*map())).empty())
        begin(seconds);
}

void FightCamera::beginSoon() {
    engine::runOnMainThread([] { begin(); });
}

void FightCamera::showTown() {
    if (map()) look(fightOf(*SceneBattleProcessor::Instance()), PlaceSeen, 0);
}

namespace {

struct Shot {
    MapView view;
    std::vector<Rect> places;  // what the view shows; empty if nothing fits
};

// Returns the first wish that fits with a zoom of at least `largeEnough`. If there is none, returns the wish
// that fits with the largest zoom.
Shot choose(const std::vector<std::vector<Seen>>& wishes, const ClearView& clear, float largeEnough) {
    Shot best;
    for (const std::vector<Seen>& wish : wishes) {
        const std::vector<Rect> places = placesOf(wish);
        const MapView found = clear.find(places);
        if (!clear.isClear(found, places) || (!best.places.empty() && found.zoom <= best.view.zoom)) continue;
        best = {found, places};
        if (found.zoom >= largeEnough) break;
    }
    return best;
}

// The zoom at which the houses fill `part` of the window's height. High windows count as if they had the
// usual shape.
float zoomToSee(const std::vector<Seen>& houses, engine::Size window) {
    constexpr float part = 0.4f, usualShape = 16 / 9.f;
    return part * std::min(window.height, window.width / usualShape) / std::max(heightOf(houses), 1.f);
}

}  // namespace

bool FightCamera::look(const Fight& fight, Moment moment, float seconds) {
    NormalMap& ground = *map();
    const MapView before = viewOf(ground);
    const auto wishes = fight.wishes(moment, before.middle, nearbyOn(ground));
    if (wishes.front().empty()) return false;
    const bool landsNext =
        moment == PlaceSeen && fight.attackers.empty() && !gameState(gameState()).playerDefends;
    const float nearest = ground.zoomToWindows(landsNext ? BeforeLanding : FromNear);
    ClearView clear = clearOf(ground, nearest, s_zoom);
    Shot shot = choose(wishes, clear, zoomToSee(fight.houses, clear.window));
    // Nothing fits, for instance while the attackers are still behind the tray.
    if (shot.places.empty()) {
        shot.places = placesOf(fight.fromAllSides && !fight.houses.empty() ? fight.houses : wishes.back());
        shot.view = clear.find(shot.places);
    }
    if (moment == Fights && clear.isClear(before, shot.places)) {
        if (shot.view.zoom < before.zoom * MuchNearer) return false;
    } else if (moment == Fights) {
        clear.nearest = std::max(shot.view.zoom / Spare, clear.furthest);
        shot.view = clear.find(shot.places);
    }
    ground.lookAt(shot.view.middle, shot.view.zoom, seconds);
    s_zoom = shot.view.zoom;
    s_justMoved = moment != Fights;
    return true;
}

void FightCamera::follow(Battle& battle, float seconds) {
    if (isDue(seconds)) follow(fightOf(battle));
}

void FightCamera::follow(const GameBattlePlayer& replay, float seconds) {
    if (isDue(seconds)) follow(fightOf(replay));
}

void FightCamera::follow(const Fight& fight) {
    const bool isRace = !fight.attackerHouses.empty() || fight.houses.empty();
    if (isRace)
        followRace(fight);
    else if (!fight.attackers.empty())
        m_movedMap = look(fight, Fights, GlideSeconds);
}

// Whether it is time to look where the fight is: once a second, but not while the player looks around
// himself.
bool FightCamera::isDue(float seconds) {
    constexpr int patience = 6;  // seconds that the camera waits after the player has moved the map
    m_waited += seconds;
    if (!map() || m_waited < 1) return false;
    m_waited = 0;
    const Point view = map()->GetViewRect().origin;
    const bool hasMoved = m_lastView && *m_lastView != view, byCamera = std::exchange(m_movedMap, false);
    if (std::exchange(s_justMoved, false)) {
        m_movedMap = true;
        m_pause = 1;
    } else if (hasMoved && !byCamera) {
        m_pause = patience;
    }
    m_lastView = view;
    if (m_pause == 0) return true;
    --m_pause;
    return false;
}

// --- Races between two line-ups

// Both sides attack. The view shows all living units and each lamp that was hit, no nearer than at the start.
// If they don't fit, it shows only the lamps that were hit; if these don't fit either, the units of one side.
void FightCamera::followRace(const Fight& fight) {
    NormalMap& ground = *map();
    const MapView before = viewOf(ground);
    if (m_raceZoom <= 0) m_raceZoom = s_zoom = before.zoom;
    const ClearView clear = clearOf(ground, m_raceZoom, s_zoom);

    std::vector<Seen> lamps;
    std::ranges::copy_if(fight.houses + fight.attackerHouses, std::back_inserter(lamps), &Seen::isHurt);
    const std::vector<Seen> units = fight.attackers + fight.defenders;
    for (const std::vector<Seen>& wish :
         {units + lamps, lamps.empty() ? units : lamps, fight.attackers, fight.defenders}) {
        const std::vector<Rect> places = placesOf(wish);
        if (places.empty()) continue;
        MapView found = clear.find(places);
        if (!clear.isClear(found, places)) continue;
        // The map moves before a unit reaches the edge.
        const float edge = std::min(0.1f * clear.window.height, clear.air(found, places));
        // Heroes run past each other, so that the view would have to widen again after each second. But they
        // run no further than to the lamps.
        constexpr float spare = 1.25f, muchNearer = 1.5f;
        if (clear.air(before, places) >= edge) {
            if (found.zoom < before.zoom * muchNearer) return;
        } else {
            ClearView wide = clear;
            wide.nearest = std::max(found.zoom / spare, clear.furthest);
            if (const std::vector<Seen> ends = fight.houses + fight.attackerHouses; !ends.empty())
                wide.nearest =
                    std::max(wide.nearest, std::min(clear.find(placesOf(units + ends)).zoom, found.zoom));
            found = wide.find(places);
        }
        ground.lookAt(found.middle, found.zoom, GlideSeconds);
        s_zoom = found.zoom;
        m_movedMap = true;
        return;
    }
}
