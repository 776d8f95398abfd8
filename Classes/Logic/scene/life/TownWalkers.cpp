#include "Classes/Logic/scene/life/TownWalkers.h"

#include "Classes/Logic/Object/Building.h"
#include "Classes/Logic/Player/PlayerBase.h"
#include "Classes/Logic/scene/BaseScene.h"
#include "Classes/Logic/scene/act/ActionPlayer.h"
#include "engine/base/Random.h"

namespace {

constexpr size_t Most = 8;
constexpr float PerHouse = 0.2f;
constexpr int WorkTime = 3000;  // milliseconds

int chance(int n) { return engine::randomInt() % std::max(n, 1); }
ActionPlayer& actions() { return *ActionPlayer::GetInstance(); }

}  // namespace

void TownWalkers::setTown(PlayerBase* owner, BaseScene* scene) {
    m_owner = owner;
    m_scene = scene;
    m_buildings = owner->GetBuildingCount();
    m_places.clear();
    for (auto [id, building] : owner->GetBuildingList())
        if (!building->isA(HouseType::Trap) && !building->isA(HouseKind::HedgeWall)) m_places.push_back(id);
}

// Returns a random building to visit; null if another person is going there, or it can't be visited.
Building* TownWalkers::getRandBuilding() const {
    if (m_places.empty()) return nullptr;
    const int32_t id = m_places[size_t(chance(int(m_places.size())))];
    const bool taken = std::any_of(m_walkers.begin(), m_walkers.end(),
                                   [id](const Walker& walker) { return walker.goal == id; });
    Building* building = m_owner->GetBuilding(id);
    return taken || !building || !building->GetNode() || building == m_owner->GetCityCenter() ? nullptr
                                                                                              : building;
}

TownWalkers::Walker& TownWalkers::add(Building* at, Building* goal) {
    INode* node = m_scene->CreateNPC(Figure, m_scene->GetNodeEnterPoint(at->GetNode()));
    actions().RegisterRole(node);
    return m_walkers.emplace_back(Walker{node, goal->GetID()});
}

void TownWalkers::remove(size_t walker) {
    if (INode* node = m_walkers[walker].node) m_scene->DeleteNPC(node);
    m_walkers.erase(m_walkers.begin() + long(walker));
}

void TownWalkers::begin() {
    constexpr int pause = 600;
    std::erase_if(m_walkers, [](const Walker& walker) { return !walker.node; });
    if (!m_owner->GetCityCenter() || !m_walkers.empty()) return;
    for (size_t tries = std::min(Most, size_t(PerHouse * float(m_places.size()))); tries > 0; --tries)
        if (Building* building = getRandBuilding()) add(building, building).counter = chance(4) * pause;
}

void TownWalkers::createFromCityCenter(Paths& paths) {
    Building *home = m_owner->GetCityCenter(), *goal = getRandBuilding();
    if (!home || !home->GetNode() || !goal) return;
    Walker& walker = add(home, goal);
    if (!paths.appendPath(walker.node, m_scene->GetNodeEnterPoint(goal->GetNode())))
        remove(m_walkers.size() - 1);
}

void TownWalkers::goHome(Paths& paths, Walker& walker, float speedBonus) {
    const Building* home = m_owner->GetCityCenter();
    walker.state = Walker::GoesHome;
    walker.goal = Nowhere;
    if (home && home->GetNode())
        paths.appendPath(walker.node, m_scene->GetNodeEnterPoint(home->GetNode()), speedBonus);
}

// Sends the person to a random house, or home.
void TownWalkers::nextBuilding(Paths& paths, Walker& walker) {
    walker = {walker.node, Nowhere};
    Building* next = chance(3) < 2 ? getRandBuilding() : nullptr;
    if (next && paths.appendPath(walker.node, m_scene->GetNodeEnterPoint(next->GetNode())))
        walker.goal = next->GetID();
    else
        goHome(paths, walker, 0);
}

void TownWalkers::followMoved(Paths& paths, int32_t id) {
    constexpr int patience = 4;
    const auto found = std::find_if(m_walkers.begin(), m_walkers.end(),
                                    [id](const Walker& walker) { return walker.goal == id; });
    const Building* building = m_owner->GetBuilding(id);
    if (found == m_walkers.end() || !building || !building->GetNode()) return;
    Walker& walker = *found;
    actions().ClearPath(walker.node);
    actions().Stop(walker.node);
    if (walker.state == Walker::AtWork || walker.counter > patience) return nextBuilding(paths, walker);
    ++walker.counter;
    if (!paths.appendPath(walker.node, m_scene->GetNodeEnterPoint(building->GetNode())))
        remove(size_t(found - m_walkers.begin()));
}

void TownWalkers::step(Paths& paths, int milliseconds, int32_t movedBuilding) {
    constexpr int towardsHouse = Facing::UpLeft;
    std::erase_if(m_walkers, [](const Walker& walker) { return !walker.node; });
    if (m_buildings != m_owner->GetBuildingCount()) setTown(m_owner, m_scene);
    if (movedBuilding != Nowhere) followMoved(paths, movedBuilding);
    for (size_t i = 0; i < m_walkers.size(); ++i) {
        Walker& walker = m_walkers[i];
        const int action = ActionPlayer::GetActionType(walker.node);
        if (walker.node->IsMoving() || (action != ActionStand && action != ActionAttack)) continue;
        if (walker.state == Walker::GoesHome) return remove(i);
        if (walker.state == Walker::OnHisWay) {
            actions().PlayAction(walker.node, ActionAttack, towardsHouse);
            walker.state = Walker::AtWork;
            walker.counter += milliseconds;
        } else if (walker.counter < WorkTime) {
            walker.counter += milliseconds;
        } else {
            nextBuilding(paths, walker);
        }
    }
    const size_t count = m_walkers.size();
    if (count < Most && PerHouse * float(m_places.size()) >= float(count) &&
        chance(int(10 * count + 10)) == 0)
        createFromCityCenter(paths);
}

void TownWalkers::hide(Paths& paths) {
    constexpr float hurry = 1.5f;
    for (size_t i = m_walkers.size(); i-- > 0;) {
        Walker& walker = m_walkers[i];
        if (!walker.node || (walker.state == Walker::GoesHome && !walker.node->IsMoving())) {
            remove(i);
        } else if (walker.state != Walker::GoesHome) {
            actions().ClearPath(walker.node);
            actions().Stop(walker.node);
            goHome(paths, walker, hurry);
            if (!walker.node->IsMoving()) remove(i);
        }
    }
}
