#include "Classes/Logic/SandTable/GridMapOwner.h"

#include <algorithm>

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
constexpr int RingAtHisFeet = 20328;
constexpr uint16_t FigureKind = 739;  // kind of the figure's object, whatever hero it shows
constexpr int FigureId = 10'000'000;
constexpr int Directions = 8, MostSteps = 255;

constexpr int Narrator = 739;  // the figure of a player without a line-up

ActionPlayer& actions() { return *ActionPlayer::GetInstance(); }

int bestOf(EType_Team kind) {
    CHeroTeamMgr* teams = CHeroTeamMgr::Instance();
    const HeroLineup* team = teams->GetTeam(kind, teams->GetEnableTeamId(kind));
    std::vector<const Hero*> heroes;
    if (team)
        for (int32_t id : *team)
            if (const Hero* hero = id ? ownHero(uint32_t(id)) : nullptr) heroes.push_back(hero);
    const auto best = std::min_element(heroes.begin(), heroes.end(), SortHero);
    return best == heroes.end() ? Narrator : (*best)->GetBaseID();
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
    GameAIManager::Instance()->setCurrHome(nullptr);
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
    PuzzleMapRegion::Pos at;
    if (m_state != Runs || !figure() || !fieldAt(cell)) return WayNotNow;
    if (!PuzzleMapRegion::PuzzleCell2Point(m_heroCell, at) || !PuzzleMapRegion::PuzzleCell2Point(cell, at))
        return WayNowhere;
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
    face(map->GetCellPosition(m_heroCell), map->GetCellPosition(m_way.front()));
}

void GridMapOwner::face(Point from, Point to) {
    const int facing = ActionPlayer::GetDir(from, to);
    if (facing >= 0) actions().PlayAction(figure(), ActionStand, facing);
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
    engine::Scheduler::schedule(engine::bind(this, &GridMapOwner::onFrame));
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
    if (!m_moving) return true;
    if (!m_way.empty()) {
        setHeroCell(m_way.front(), false);
        m_way.erase(m_way.begin());
    }
    if (m_way.empty())
        arrive();
    else
        step();
    return true;
}

void GridMapOwner::arrive() {
    ClearMovePath();
    if (INode* node = figure()) actions().PlayAction(node, ActionStand, std::max<int>(node->facing, 0));
    if (GameObject* field = fieldAt(m_heroCell)) arrived(field);
    update(0);  // handles the messages that arrived on the way
}

void GridMapOwner::stopWalking() {
    m_moving = false;
    engine::Scheduler::unschedule(engine::bind(this, &GridMapOwner::onFrame));
}

// Removes the dots of the path that the figure has passed.
void GridMapOwner::onFrame(float) {
    PuzzleScene* map = scene();
    if (m_state != Runs || !map || !figure()) return stopWalking();
    const Point at = figure()->getPosition();
    const Point cell = map->GetMapLayer()->grid().GetCellPosition(int(at.x), int(at.y));
    if (cell == m_lastCell) return;
    m_lastCell = cell;
    map->ClearPath(int(cell.x), int(cell.y));
}

// --- The figure

INode* GridMapOwner::figure() const { return m_figure ? m_figure->GetNode() : nullptr; }

void GridMapOwner::setHeroCell(int cell, bool place) {
    if (std::exchange(m_heroCell, cell) != cell) areaChanged(AreaAtOnce);
    PuzzleScene* map = scene();
    if (!place || !map || !figure()) return;
    const Point at = map->GetCellPosition(cell);
    map->SetNodePosiont(figure(), at.x, at.y, std::max<int>(figure()->facing, 0));
}

void GridMapOwner::placeFigure() {
    const int hero = bestOf(m_team);
    PuzzleScene* map = scene();
    const T_HeroInfo* row = heroTables().GetHeroInfo(uint16_t(hero));
    INode* node = map && row && !m_moving ? actions().GetHeroNodeByHeroBaseId(hero) : nullptr;
    if (!node) return;
    if (INode* ring = NodeManager::GetInstance()->GetNode(RingAtHisFeet)) {
        constexpr float size = 0.6f;
        ring->setScale(ring->getScale() * size);
        ring->PlayWithoutMap();
        ring->Play(0);
        node->CustomAddNode(ring, -1, RingAtHisFeet);
    }
    removeFigure();
    m_figure = GameObjectManager::Instance()->CreateObject(ObjectHero, FigureKind);
    if (!m_figure) return;
    m_figure->SetID(FigureId);
    node->setPosition(map->GetCellPosition(m_heroCell));
    actions().RegisterRole(node);
    node->SetMoveEndEvent(engine::bind(this, &GridMapOwner::stepEnds));
    actions().PlayAction(node, ActionStand, engine::randomInt() % Directions);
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
    const int steps = std::min(stepsLeft(), MostSteps);
    const AreaDetect::AreaDetectListener listener{[this](const std::vector<int>& cells) {
                                                      m_area.insert(m_area.end(), cells.begin(), cells.end());
                                                      areaFound(m_area, false);
                                                  },
                                                  [this] { areaFound(std::exchange(m_area, {}), true); }};
    if (change & AreaGrows)
        m_detect->FindLayer(m_heroCell, steps, listener);
    else
        m_detect->FindOnce(m_heroCell, steps, listener);
}

void GridMapOwner::areaFound(const std::vector<int>& cells, bool complete) {
    for (int cell = 0; cell < PuzzleMapRegion::Cells; ++cell) {
        GridField* field = fieldAt(cell);
        const bool found = std::ranges::count(cells, cell);
        if (field && (found || complete)) field->SetCanReach(found);
    }
}

void GridMapOwner::stopArea() {
    m_areaChange = 0;
    m_detect->Stop();
}
