#include "Classes/Battle/FightCamera.h"

#include <numeric>

#include "Classes/Battle/kernel/Battle.h"
#include "Classes/Battle/video/GameBattlePlayer.h"
#include "Classes/Logic/scene/SceneManager.h"

using engine::Point, engine::Size;

namespace {

struct Fight {
    std::vector<const CBaseObject*> attackers, defenders;
    std::vector<Point> houses;  // of those who defend themselves
    bool fromAllSides = false, isRace = false;

    void add(const Region& region, const CBaseObject& unit) {
        if (unit.hp < 1) return;
        const bool walks = unit.is(UnitType::Hero) || unit.is(UnitType::Soldier);
        if (walks) (unit.camp == CampAttacker ? attackers : defenders).push_back(&unit);
        if (!unit.is(UnitType::Building)) return;
        if (unit.camp == CampAttacker) isRace = true;
        if (unit.camp != CampDefender) return;
        const battle::Point house = region.stage.GetMapPositionByCell(unit.x, unit.y, true);
        houses.push_back({float(house.x), float(house.y)});
    }
};

Fight fightOf(Battle& battle) {
    Fight fight{.fromAllSides = gameState(battle.mode()).playerDefends};
    for (auto camp : {CampAttacker, CampDefender}) {
        const auto& side = battle.policy.side(camp);
        for (const CBaseSoldier* unit : side.heroes) fight.add(battle.region, *unit);
        for (const CBaseSoldier* unit : side.soldiers) fight.add(battle.region, *unit);
        for (const CBaseBuilding* unit : side.buildings) fight.add(battle.region, *unit);
    }
    return fight;
}

Fight fightOf(const GameBattlePlayer& replay) {
    Fight fight{.fromAllSides = true};
    for (const auto& [id, unit] : replay.units()) fight.add(replay.region(), *unit);
    return fight;
}

Point placeOf(const CBaseObject* unit) { return {float(unit->x), float(unit->y)}; }
std::vector<Point> placesOf(const std::vector<const CBaseObject*>& units) {
    std::vector<Point> places;
    std::ranges::transform(units, std::back_inserter(places), placeOf);
    return places;
}
Point middleOf(const std::vector<Point>& places) {
    const Point sum = std::accumulate(places.begin(), places.end(), Point{});
    return sum * (1.f / float(places.size()));
}

// Nothing while nobody fights. In a race both sides attack, and are seen together as soon as they are near enough:
// when one has fallen, the other goes on to its house. Those who come from several sides are seen where they fight
// nearest to where the player looks, or on their way. To the fight has come who is hurt, or near a house.
std::optional<Point> placeOf(Fight fight, const engine::Rect& view) {
    if (fight.attackers.empty() && fight.isRace) fight.attackers.swap(fight.defenders);
    if (fight.attackers.empty()) return {};
    const Point looksAt = view.origin + Point{view.size.width, view.size.height} * 0.5f;
    const float near = 0.2f * view.size.width;
    std::vector<Point> group;
    if (fight.fromAllSides)
        for (const CBaseObject* unit : fight.attackers)
            if (unit->hp < unit->maxHp || std::ranges::any_of(fight.houses, [&](Point house) {
                    return (house - placeOf(unit)).length() < near;
                }))
                group.push_back(placeOf(unit));
    if (group.empty()) group = placesOf(fight.attackers);
    if (fight.fromAllSides) {
        const Point first =
            *std::ranges::min_element(group, {}, [&](Point at) { return (at - looksAt).length(); });
        std::erase_if(group, [&](Point at) { return (at - first).length() > near; });
    }
    const Point middle = middleOf(group);
    if (fight.isRace && !fight.defenders.empty()) {
        const Point others = middleOf(placesOf(fight.defenders));
        if (std::abs(others.x - middle.x) < 0.9f * view.size.width) return (middle + others) * 0.5f;
    }
    if (fight.isRace || fight.houses.empty()) return middle;
    // Who comes from the edge of the map is seen with the town to which he goes, not with the grass behind him.
    // Whoever attacks has his purse and his people at the edges of the screen.
    const float aside = fight.fromAllSides ? 0.33f : 0.25f, above = fight.fromAllSides ? 0.2f : 0.12f,
                below = fight.fromAllSides ? 0.28f : 0.12f;
    const Point way = middleOf(fight.houses) - middle;
    return middle + Point{std::clamp(way.x, -aside * view.size.width, aside * view.size.width),
                          std::clamp(way.y, -above * view.size.height, below * view.size.height)};
}

}  // namespace

void FightCamera::follow(Battle& battle, float seconds, float covered) {
    if (const NormalMap* map = looksAgain(seconds))
        show(placeOf(fightOf(battle), map->GetViewRect()), covered);
}

void FightCamera::follow(const GameBattlePlayer& replay, float seconds) {
    if (const NormalMap* map = looksAgain(seconds)) show(placeOf(fightOf(replay), map->GetViewRect()), 0);
}

Point FightCamera::onLand(const NormalMap& map, Point middle, Size view) {
    constexpr Size fog{0.06f, 0.1f};  // of the map, on each side
    constexpr float seen = 0.1f;      // of the view
    const auto keep = [](float at, float length, float deep, float room) {
        const float least = length * deep + room * (0.5f - seen);
        return std::clamp(at, std::min(least, length / 2), std::max(length - least, length / 2));
    };
    return {keep(middle.x, float(map.GetMapWidth()), fog.width, view.width),
            keep(middle.y, float(map.GetMapHeight()), fog.height, view.height)};
}

const NormalMap* FightCamera::looksAgain(float seconds) {
    constexpr int patience = 6;
    const NormalMap* map = SceneManager::GetInstance()->GetCurMap();
    m_waited += seconds;
    if (!map || m_waited < 1) return nullptr;
    m_waited = 0;
    const Point at = map->GetViewRect().origin;
    if (std::exchange(s_glances, false)) {
        m_glides = true;
        m_patience = 1;
    } else if (!std::exchange(m_glides, false) && m_rests && *m_rests != at) {
        m_patience = patience;
    }
    m_rests = at;
    return m_patience > 0 ? (--m_patience, nullptr) : map;
}

void FightCamera::show(std::optional<Point> fight, float covered) {
    constexpr float margin = 0.43f, glide = 0.9f;
    NormalMap* map = SceneManager::GetInstance()->GetCurMap();
    const engine::Rect view = map->GetViewRect();
    const float low = view.size.height * covered, free = view.size.height - low;
    const engine::Rect seen{{view.origin.x + margin * view.size.width, view.origin.y + low + margin * free},
                            {(1 - 2 * margin) * view.size.width, (1 - 2 * margin) * free}};
    if (!fight || seen.contains(*fight)) return;
    const Point at = onLand(*map, *fight, {view.size.width, free});
    map->CameraMoveTo(int(at.x), int(at.y - low / 2), glide);
    m_glides = true;
}
