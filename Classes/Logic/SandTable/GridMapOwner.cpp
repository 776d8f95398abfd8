#include "Classes/Logic/SandTable/GridMapOwner.h"

#include <algorithm>
#include <utility>

#include "Classes/Data/GameStates.h"
#include "Classes/Data/HeroTables.h"
#include "Classes/Logic/Object/GameObjectManager.h"
#include "Classes/Logic/Object/HeroOrder.h"
#include "Classes/Logic/Player/Own.h"
#include "Classes/Logic/scene/PuzzleScene.h"
#include "Classes/Logic/scene/SceneManager.h"
#include "Classes/Logic/scene/act/ActionPlayer.h"
#include "Classes/Logic/scene/life/GameAIManager.h"
#include "Classes/Logic/scene/node/NodeManager.h"
#include "Classes/Platform/device/AudioManager.h"
#include "engine/base/Random.h"
#include "engine/scene/Scheduler.h"

using engine::Point;

namespace {

constexpr uint16_t StepSound = 1045;
constexpr int RingAtHisFeet = 20328;  // id of a node

constexpr uint16_t StandIn = 739;  // the hero who is shown if the line-up is empty
// The object of the figure always has the same kind and id, whatever hero it shows.
constexpr uint16_t FigureKind = StandIn;
constexpr int FigureId = 10'000'000;

ActionPlayer& actions() { return *ActionPlayer::GetInstance(); }

// Returns the figure's `Facing`; Down if it has none yet.
int facingOf(const INode& figure) { return std::max<int>(figure.facing, Facing::Down); }

// Returns the kind of the best hero in the active line-up.
uint16_t bestOf(EType_Team kind) {
    CHeroTeamMgr* teams = CHeroTeamMgr::Instance();
    const HeroLineup* team = teams->GetTeam(kind, teams->GetEnableTeamId(kind));
    std::vector<const Hero*> heroes;
    if (team)
        for (int32_t id : *team)
            if (const Hero* hero = id ? ownHero(uint32_t(id)) : nullptr) heroes.push_back(hero);
    // `SortHero` sorts the best hero first.
    const auto best = std::min_element(heroes.begin(), heroes.end(), SortHero);
    return best == heroes.end() ? StandIn : (*best)->GetBaseID();
}

}  // namespace

GridMapOwner::GridMapOwner(OwnerKind kind, SceneKind scene, EType_Team team)
    : PlayerBase(kind),
      m_sceneKind(scene),
      m_team(team),
      m_detect(engine::Ptr<AreaDetect>::adopt(new AreaDetect(m_region))) {}

PuzzleScene* GridMapOwner::scene() const {
    return SceneManager::GetInstance()->FindScene<PuzzleScene>(m_sceneKind);
}

void GridMapOwner::enterMap() {
    m_state = Runs;
    GameAIManager::Instance()->setCurrHome(nullptr);  // no town is updated while this map is open
    openRegion();
    PuzzleScene* map = scene();
    if (!map) return;
    constexpr float seconds = 0.5f;
    const Point hero = map->GetCellPosition(m_heroCell);
    map->GetMapLayer()->CameraMoveTo(int(hero.x), int(hero.y), seconds);
}

void GridMapOwner::openRegion() {
    m_region.ClearRegionInfo();
    for (int cell = 0; cell < PuzzleMapRegion::Cells; ++cell)
        if (fieldAt(cell)) m_region.AddPuzzle(cell, true);
}

void GridMapOwner::leaveMap() {
    ClearMovePath();
    stopArea();
    // `GridMapOwner::PickUpGameObject` would do nothing if the map isn't in front, or is busy.
    PlayerBase::PickUpGameObject(nullptr);
    removeFigure();
}

void GridMapOwner::update(float) {
    if (m_state != Runs) return;
    updateArea();
    while (!m_cache.IsEmpty() && CanMsgExcute()) m_cache.ProcessMsg();
    if (CanMsgExcute() && std::exchange(m_figureChanged, false)) placeFigure();
}

// --- Taps

void GridMapOwner::PickUpMapCell(int cell) {
    if (!figure()) return;
    GridField* field = fieldAt(cell);
    if (!field || !gather(field)) PickUpGameObject(field);
}

void GridMapOwner::PickUpGameObject(GameObject* field, bool wholeRow) {
    if (!IsOperateable()) return;
    GameObject* before = GetPickedObject();
    ClearMovePath();
    PlayerBase::PickUpGameObject(field, wholeRow);
    selectionChanged(before, field);
    if (field) showWay(static_cast<GridField*>(field)->cell());
}

// --- Paths

GridMapOwner::Way GridMapOwner::MeasureMovePath(int cell, std::vector<int>& way) const {
    way.clear();
    if (m_state != Runs || !figure() || !fieldAt(cell)) return WayNotNow;
    if (!PuzzleMapRegion::hasCell(m_heroCell) || !PuzzleMapRegion::hasCell(cell)) return WayNowhere;
    if (cell == m_heroCell) return WayHere;
    way = m_region.StartSearch(m_heroCell, cell);
    if (way.empty()) return WayBlocked;
    return int(way.size()) > stepsLeft() ? WayTooFar : WayFree;
}

// Shows the path to a cell, even if the hero lacks the stamina for it.
void GridMapOwner::showWay(int cell) {
    MeasureMovePath(cell, m_way);
    PuzzleScene* map = scene();
    if (m_way.empty() || !map) return;
    map->SetDrawPathStartCellId(m_heroCell);
    for (int next : m_way) map->DrawPath(next);
    const Point hero = map->GetCellPosition(m_heroCell), next = map->GetCellPosition(m_way.front());
    actions().PlayAction(figure(), ActionStand, ActionPlayer::GetDir(hero, next));
}

void GridMapOwner::ClearMovePath() {
    m_way.clear();
    stopWalking();
    if (PuzzleScene* map = scene()) map->ClearAllPath();
}

// --- Walking

void GridMapOwner::MoveTo(int cell) {
    if (m_state != Runs || !figure() || m_way.empty() || m_way.back() != cell) return;
    actions().ClearPath(figure());
    actions().Stop(figure());
    m_moving = true;
    engine::Scheduler::schedule(engine::bind(this, &GridMapOwner::clearPassed));
    const int steps = int(m_way.size());
    if (step()) tellMove(cell, steps);
}

bool GridMapOwner::step() {
    PuzzleScene* map = scene();
    if (m_way.empty() || !map || !figure() || stepsLeft() < 1) {
        stopWalking();
        return false;
    }
    const Point to = map->GetCellPosition(m_way.front());
    actions().MoveTo(figure(), to.x, to.y);
    AudioManager::Instance()->PlayEffect(StepSound);
    spendStamina();
    return true;
}

bool GridMapOwner::stepEnds(INode*) {
    if (!m_moving) return true;  // the walk has already been ended
    setHeroCell(m_way.front());
    m_way.erase(m_way.begin());
    if (m_way.empty())
        arrive();
    else
        step();
    return true;
}

void GridMapOwner::arrive() {
    ClearMovePath();
    if (INode* node = figure()) actions().PlayAction(node, ActionStand, facingOf(*node));
    if (GameObject* field = fieldAt(m_heroCell)) arrived(field);
    update(0);  // handles the messages that arrived on the way
}

void GridMapOwner::stopWalking() {
    m_moving = false;
    engine::Scheduler::unschedule(engine::bind(this, &GridMapOwner::clearPassed));
}

// Runs every frame while the hero walks: removes the dots of the path that the figure has passed.
void GridMapOwner::clearPassed(float) {
    PuzzleScene* map = scene();
    if (m_state != Runs || !map || !figure()) return stopWalking();
    const Point at = figure()->getPosition();
    const Point mapCell = map->GetMapLayer()->grid().GetCellPosition(int(at.x), int(at.y));
    if (mapCell == m_lastMapCell) return;
    m_lastMapCell = mapCell;
    map->ClearPath(int(mapCell.x), int(mapCell.y));
}

// --- The figure

INode* GridMapOwner::figure() const { return m_figure ? m_figure->GetNode() : nullptr; }

void GridMapOwner::setHeroCell(int cell) {
    if (std::exchange(m_heroCell, cell) != cell) areaChanged(AreaAtOnce);
}

void GridMapOwner::moveFigure() {
    PuzzleScene* map = scene();
    if (!map || !figure()) return;
    const Point at = map->GetCellPosition(m_heroCell);
    map->SetNodePosiont(figure(), at.x, at.y, facingOf(*figure()));
}

void GridMapOwner::placeFigure() {
    PuzzleScene* map = scene();
    if (!map || m_moving) return;
    const uint16_t hero = bestOf(m_team);
    const T_HeroInfo* row = heroTables().GetHeroInfo(hero);
    INode* node = row ? actions().GetHeroNodeByHeroBaseId(hero) : nullptr;
    if (!node) return;
    if (INode* ring = NodeManager::GetInstance()->GetNode(RingAtHisFeet)) {
        constexpr float size = 0.6f;
        constexpr int underHero = -1;
        ring->setScale(ring->getScale() * size);
        ring->PlayWithoutMap();
        ring->Play(0);
        node->CustomAddNode(ring, underHero, RingAtHisFeet);
    }
    removeFigure();
    m_figure = GameObjectManager::Instance()->CreateObject(ObjectHero, FigureKind);
    if (!m_figure) return;
    m_figure->SetID(FigureId);
    node->setPosition(map->GetCellPosition(m_heroCell));
    actions().RegisterRole(node);
    // Replaces the event that `RegisterRole` has set.
    node->SetMoveEndEvent(engine::bind(this, &GridMapOwner::stepEnds));
    constexpr int directions = 8;  // the number of directions in which a figure can look
    actions().PlayAction(node, ActionStand, engine::randomInt() % directions);
    map->GetMapLayer()->AddNode(node, m_figure, LayerByPosition, float(row->Move_Speed));
}

void GridMapOwner::removeFigure() {
    if (PuzzleScene* map = scene()) map->GetMapLayer()->RemoveNode(figure());
    GameObjectManager::Instance()->DestoryObject(std::exchange(m_figure, nullptr));
}

// --- Cells within reach

void GridMapOwner::updateArea() {
    const uint8_t change = std::exchange(m_areaChange, uint8_t(0));
    if (!change) return;
    m_area.clear();
    AreaDetect::AreaDetectListener listener;
    listener.NotifyFindPath = [this](const std::vector<int>& cells) {
        m_area.insert(m_area.end(), cells.begin(), cells.end());
        markArea(GoesOn);
    };
    listener.OnEnd = [this] { markArea(HasEnded); };
    if (change & AreaGrows)
        m_detect->FindLayer(m_heroCell, stepsLeft(), listener);
    else
        m_detect->FindOnce(m_heroCell, stepsLeft(), listener);
}

void GridMapOwner::markArea(Search search) {
    for (int cell = 0; cell < PuzzleMapRegion::Cells; ++cell) {
        GridField* field = fieldAt(cell);
        const bool found = std::ranges::count(m_area, cell);
        if (field && (found || search == HasEnded)) field->SetCanReach(found);
    }
}

void GridMapOwner::stopArea() {
    m_areaChange = 0;
    m_detect->Stop();
}
