#include "Classes/Battle/FightCamera.h"

#include "Classes/Battle/kernel/Battle.h"
#include "Classes/Logic/scene/SceneManager.h"

using engine::Point;

namespace {

Point middleOf(const std::vector<Point>& all) {
    Point sum;
    for (Point at : all) sum = sum + at;
    return sum * (1.f / float(all.size()));
}

// Nothing while nobody fights. Who attacks the player comes from several sides: then it is the fight nearest to
// where he looks, or whoever is still on the way. To the fight has come who is hurt, or near a house.
std::optional<Point> placeOf(Battle& battle, Point looksAt, float near) {
    const auto &attackers = battle.policy.side(CampAttacker), &defenders = battle.policy.side(CampDefender);
    const auto isNearHome = [&](Point at) {
        return std::ranges::any_of(defenders.buildings, [&](const CBaseBuilding* house) {
            const battle::Point there = battle.region.stage.GetMapPositionByCell(house->x, house->y, true);
            return std::hypot(there.x - at.x, there.y - at.y) < near;
        });
    };
    std::vector<Point> all, fighting;
    for (const auto* group : {&attackers.heroes, &attackers.soldiers})
        for (const CBaseSoldier* unit : *group) {
            if (unit->hp < 1) continue;
            const Point at{float(unit->x), float(unit->y)};
            all.push_back(at);
            if (unit->hp < unit->maxHp || isNearHome(at)) fighting.push_back(at);
        }
    if (all.empty()) return {};
    if (!gameState(battle.mode()).playerDefends) return middleOf(all);

    std::vector<Point>& group = fighting.empty() ? all : fighting;
    const Point first =
        *std::ranges::min_element(group, {}, [&](Point at) { return (at - looksAt).length(); });
    std::erase_if(group, [&](Point at) { return (at - first).length() > near; });
    return middleOf(group);
}

}  // namespace

void FightCamera::follow(Battle& battle, float seconds, float covered) {
    constexpr float margin = 0.33f, glide = 0.9f, reach = 0.2f;
    constexpr int patience = 6;
    NormalMap* map = SceneManager::GetInstance()->GetCurMap();
    m_waited += seconds;
    if (!map || m_waited < 1) return;
    m_waited = 0;
    const engine::Rect view = map->GetViewRect();
    if (std::exchange(s_glances, false)) {
        m_glides = true;
        m_patience = 1;
    } else if (!std::exchange(m_glides, false) && m_rests && *m_rests != view.origin) {
        m_patience = patience;
    }
    m_rests = view.origin;
    if (m_patience > 0) return void(--m_patience);

    const Point middle = view.origin + Point{view.size.width, view.size.height} * 0.5f;
    const std::optional<Point> fight = placeOf(battle, middle, reach * view.size.width);
    const float low = view.size.height * covered, free = view.size.height - low;
    const engine::Rect seen{{view.origin.x + margin * view.size.width, view.origin.y + low + margin * free},
                            {(1 - 2 * margin) * view.size.width, (1 - 2 * margin) * free}};
    if (!fight || seen.contains(*fight)) return;
    map->CameraMoveTo(int(fight->x), int(fight->y - low / 2), glide);
    m_glides = true;
}
