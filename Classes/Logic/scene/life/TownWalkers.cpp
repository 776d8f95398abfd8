/*
 * Runs each person through a few states: on his way, at work, then on to another house or home.
 * `step` sees that someone has arrived by his figure standing still, so it needs no message from
 * the action player. A person's goal also reserves that house against the others. Figures are held
 * weakly and may vanish, so people without one are dropped before the rest are used.
 */
#include "Classes/Logic/scene/life/TownWalkers.h"

#include <algorithm>

#include "Classes/Logic/Object/Building.h"
#include "Classes/Logic/Player/PlayerBase.h"
#include "Classes/Logic/scene/BaseScene.h"
#include "Classes/Logic/scene/act/ActionPlayer.h"

namespace {

constexpr size_t Most = 8;        // most people in a town
constexpr float PerHouse = 0.2f;  // people per house
constexpr int WorkTime = 3000;    // milliseconds

ActionPlayer& actions() { return *ActionPlayer::GetInstance(); }

}  // namespace

// Leaves the people alone, so `step` can call it again to refresh the ids when the number of
// buildings changes. The city centre is in the list and counts towards the number of people, but
// `getRandBuilding` rejects it.
void TownWalkers::setTown(PlayerBase* owner, BaseScene* scene) {
    m_owner = owner;
    m_scene = scene;
    m_buildings = owner->GetBuildingCount();
    m_places.clear();
    for (auto [id, building] : owner->GetBuildingList())
        if (!building->isA(HouseType::Trap) && !building->isA(HouseKind::HedgeWall)) m_places.push_back(id);
}

// Draws once and doesn't try again, so callers must expect null. If 10 places include the city
// centre and two reserved houses, at most 7 draws in 10 succeed.
Building* TownWalkers::getRandBuilding() const {
    if (m_places.empty()) return nullptr;
    const int32_t id = m_places[size_t(randomBelow(int(m_places.size())))];
    const bool isTaken = std::any_of(m_walkers.begin(), m_walkers.end(),
                                     [id](const Walker& walker) { return walker.goal == id; });
    Building* building = m_owner->GetBuilding(id);
    const bool isThere = building && building->GetNode();
    if (isTaken || !isThere || building == m_owner->GetCityCenter()) return nullptr;
    return building;
}

// The returned reference is valid only until `m_walkers` grows or shrinks.
TownWalkers::Walker& TownWalkers::add(const Building& at, const Building& goal) {
    INode* node = m_scene->CreateNPC(Figure, m_scene->GetNodeEnterPoint(at.GetNode()));
    actions().RegisterRole(node);
    return m_walkers.emplace_back(Walker{.node = node, .goal = goal.GetID()});
}

bool TownWalkers::send(Paths& paths, const Walker& walker, const Building& goal, float speedBonus) {
    return paths.appendPath(walker.node, m_scene->GetNodeEnterPoint(goal.GetNode()), speedBonus);
}

void TownWalkers::remove(size_t walker) {
    if (INode* node = m_walkers[walker].node) m_scene->DeleteNPC(node);
    m_walkers.erase(m_walkers.begin() + long(walker));
}

void TownWalkers::begin() {
    constexpr int part = 600;  // milliseconds of work that a person has already done
    std::erase_if(m_walkers, [](const Walker& walker) { return !walker.node; });
    if (!m_owner->GetCityCenter() || !m_walkers.empty()) return;
    // 23 places give 4.6, so 4 tries, and a failed draw adds nobody. Each person appears at his
    // goal without a path, so `step` finds him standing and puts him to work. The different head
    // starts, 0 to 1800 ms, keep them from all leaving together.
    for (size_t tries = std::min(Most, size_t(PerHouse * float(m_places.size()))); tries > 0; --tries)
        if (const Building* house = getRandBuilding()) add(*house, *house).counter = randomBelow(4) * part;
}

// Adds a person who leaves the city centre for a random house.
void TownWalkers::createFromCityCenter(Paths& paths) {
    const Building *home = m_owner->GetCityCenter(), *goal = getRandBuilding();
    if (!home || !home->GetNode() || !goal) return;
    const Walker& walker = add(*home, *goal);
    if (!send(paths, walker, *goal)) remove(m_walkers.size() - 1);
}

// Without a path the person stays where he is, and `step` or `hide` removes him there.
void TownWalkers::goHome(Paths& paths, Walker& walker, float speedBonus) {
    const Building* home = m_owner->GetCityCenter();
    walker.state = Walker::GoesHome;
    walker.goal = Nowhere;
    if (home && home->GetNode()) send(paths, walker, *home, speedBonus);
}

// Sends the person to a random house, or home.
void TownWalkers::nextBuilding(Paths& paths, Walker& walker) {
    // Also gives up the old house, so the draw below may return it again.
    walker = {.node = walker.node, .goal = Nowhere};
    const bool goesOn = randomBelow(3) != 2;
    const Building* next = goesOn ? getRandBuilding() : nullptr;
    if (next && send(paths, walker, *next))
        walker.goal = next->GetID();
    else
        goHome(paths, walker, 0);
}

// Called when a building was moved: the person who goes there gets a new path, or another goal.
void TownWalkers::followMoved(Paths& paths, int32_t id) {
    constexpr int patience = 5;  // how often a person follows the same house when it is moved
    const auto found = std::find_if(m_walkers.begin(), m_walkers.end(),
                                    [id](const Walker& walker) { return walker.goal == id; });
    const Building* building = m_owner->GetBuilding(id);
    if (found == m_walkers.end() || !building || !building->GetNode()) return;
    Walker& walker = *found;
    // The old points have to go first, since `send` only adds to the queue.
    actions().ClearPath(walker.node);
    actions().Stop(walker.node);
    // Moves one to five are followed; at the sixth he looks for another goal.
    if (walker.state == Walker::AtWork || walker.counter >= patience) return nextBuilding(paths, walker);
    ++walker.counter;
    if (!send(paths, walker, *building)) remove(size_t(found - m_walkers.begin()));
}

void TownWalkers::step(Paths& paths, int milliseconds, int32_t movedBuilding) {
    constexpr int towardsHouse = Facing::UpLeft;
    std::erase_if(m_walkers, [](const Walker& walker) { return !walker.node; });
    if (m_buildings != m_owner->GetBuildingCount()) setTown(m_owner, m_scene);
    if (movedBuilding != Nowhere) followMoved(paths, movedBuilding);
    for (size_t i = 0; i < m_walkers.size(); ++i) {
        Walker& walker = m_walkers[i];
        const int action = ActionPlayer::GetActionType(walker.node);
        // People at work play ActionAttack, so it has to count as ready, or their time wouldn't
        // grow while it plays.
        const bool isReady = !walker.node->IsMoving() && (action == ActionStand || action == ActionAttack);
        if (!isReady) continue;
        // The people after him are updated with the next call.
        if (walker.state == Walker::GoesHome) return remove(i);
        if (walker.state == Walker::OnHisWay) {
            actions().PlayAction(walker.node, ActionAttack, towardsHouse);
            walker.state = Walker::AtWork;
            // Added rather than set, so that a head start from `begin` counts. With steps of 600
            // ms and no head start, he has 600 on arrival and 3000 four steps later, and leaves at
            // the step after that.
            walker.counter += milliseconds;
        } else if (walker.counter < WorkTime) {
            walker.counter += milliseconds;
        } else {
            nextBuilding(paths, walker);
        }
    }
    // The fewer people there are, the sooner another one comes. There may be one person more than `begin`
    // adds, but at most `Most`.
    const size_t count = m_walkers.size();
    const bool hasRoom = count < Most && PerHouse * float(m_places.size()) >= float(count);
    // The chance per call is 1 in 10 in an empty town and 1 in 40 with three people.
    if (hasRoom && randomBelow(int(10 * count + 10)) == 0) createFromCityCenter(paths);
}

void TownWalkers::hide(Paths& paths) {
    constexpr float hurry = 1.5f;  // added to the usual speed, which is 1
    // Goes backwards because `remove` shifts the people behind the removed one.
    for (size_t i = m_walkers.size(); i-- > 0;) {
        Walker& walker = m_walkers[i];
        // Whoever is already going home keeps his path, so repeated calls don't restart it.
        const bool goesHome = walker.state == Walker::GoesHome;
        if (!walker.node || (goesHome && !walker.node->IsMoving())) {
            remove(i);
        } else if (!goesHome) {
            actions().ClearPath(walker.node);
            actions().Stop(walker.node);
            goHome(paths, walker, hurry);
            // Still standing here means that no way home was found.
            if (!walker.node->IsMoving()) remove(i);
        }
    }
}
