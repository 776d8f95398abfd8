#include "Classes/Battle/FightCamera.h"

#include "Classes/Battle/kernel/Battle.h"
#include "Classes/Logic/scene/SceneManager.h"

using engine::Point;

namespace {

// The middle of it; nothing while nobody fights. Who is near a house has come to it; while nobody is, or no house
// stands any more, all of them count.
std::optional<Point> placeOf(Battle& battle, float near) {
    const auto attackers = battle.policy.side(CampAttacker), defenders = battle.policy.side(CampDefender);
    const bool homeFirst = gameState(battle.mode()).playerDefends;
    const auto isNearHome = [&](Point at) {
        return std::ranges::any_of(defenders.buildings, [&](const CBaseBuilding* house) {
            const battle::Point there = battle.region.stage.GetMapPositionByCell(house->x, house->y, true);
            return std::hypot(there.x - at.x, there.y - at.y) < near;
        });
    };
    struct {
        Point sum;
        int count = 0;
        void add(Point at) { sum = sum + at, ++count; }
    } all, atHome;
    for (const auto* group : {&attackers.heroes, &attackers.soldiers})
        for (const CBaseSoldier* unit : *group) {
            const Point at{float(unit->x), float(unit->y)};
            if (unit->hp <= 0) continue;
            all.add(at);
            if (homeFirst && isNearHome(at)) atHome.add(at);
        }
    const auto& fight = atHome.count ? atHome : all;
    if (!fight.count) return {};
    return fight.sum * (1.f / float(fight.count));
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

    const std::optional<Point> fight = placeOf(battle, reach * view.size.width);
    const float low = view.size.height * covered, free = view.size.height - low;
    const engine::Rect seen{{view.origin.x + margin * view.size.width, view.origin.y + low + margin * free},
                            {(1 - 2 * margin) * view.size.width, (1 - 2 * margin) * free}};
    if (!fight || seen.contains(*fight)) return;
    map->CameraMoveTo(int(fight->x), int(fight->y - low / 2), glide);
    m_glides = true;
}
