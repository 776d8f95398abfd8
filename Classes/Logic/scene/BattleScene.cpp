#include "Classes/Logic/scene/BattleScene.h"

#include <utility>

#include "Classes/Logic/Object/Building.h"
#include "Classes/Logic/Object/GameState.h"
#include "Classes/Logic/Player/Owners.h"
#include "Classes/Logic/scene/HillSigns.h"
#include "Classes/Logic/scene/SceneHub.h"
#include "Classes/Logic/scene/act/ActionPlayer.h"
#include "Classes/Logic/scene/act/EffectPlayer.h"
#include "Classes/Logic/scene/act/MagicPlayer.h"
#include "Classes/Logic/scene/map/GroundEdge.h"
#include "Classes/Logic/scene/map/MapManager.h"
#include "Classes/Logic/scene/node/NodeManager.h"
#include "Classes/Widgets/LastTap.h"
#include "engine/base/Time.h"

using namespace engine;

void BattleScene::SetMap(Ptr<NormalMap> ground) {
    BaseScene::SetMap(std::move(ground));
    map()->SetEnterEvent(bind(this, &BattleScene::OnMapEnter));
    map()->SetTouchDownEvent(bind(this, &BattleScene::fingerDown));
    map()->SetAccelerateEvent(bind(MagicPlayer::GetInstance(), &MagicPlayer::OnAccelerateEvent));
    showMiddle(2.05f);  // shows a little more of the map than at home
}

bool BattleScene::ChangeMap(int id) {
    MapManager* maps = MapManager::GetInstance();
    const MapInfo* info = maps->GetMapInfo(id);
    if (!map() || !info || !map()->ChangeMap(*info, maps->GetMapXml(id))) return false;
    map()->RemoveMapNode();
    map()->ShowMapNode();
    MeasureDefenseInfo();
    return true;
}

void BattleScene::ResetAll() {
    ActionPlayer::GetInstance()->ClearActionList();
    BaseScene::ResetAll();
    MagicPlayer::GetInstance()->Clear();
    EffectPlayer::GetInstance()->Clear();
    if (map()) map()->ShowMapNode();
    m_shown = false;
}

// --- What is shown

void BattleScene::Reshow() {
    m_entered = Time::now();
    if (!map()) return;
    // These signs only concern the owner of the town.
    for (int sign : {NoticeBoard, FriendshipDial, FairTent})
        if (INode* node = map()->GetMapNode(sign)) setShown(node, false);
    if (std::exchange(m_shown, false)) return;
    constexpr float stays = 0;
    ShowDefenseView(stays);
}

void BattleScene::OnMapEnter(NormalMap*) {
    Reshow();
    m_shown = true;
}

bool BattleScene::AddBuilding(Building* building, bool) {
    INode* node = building->GetBuildInfo()
                      ? NodeManager::GetInstance()->GetNode(building->GetBaseID(), building->GetNodeLvl())
                      : nullptr;
    if (!map() || !node) return false;
    const bool trap = building->isA(HouseType::Trap);
    if (!trap) node->Play(0);
    if (map()->AddNodeToCell(MainArea, building->GetX(), building->GetY(), node, building)) {
        if (trap) map()->RemoveNodeShadow(node);
        AddDefenseInfo(node, building);
    } else {
        // If its cells are already taken, both buildings are shown.
        node->setPosition(map()->grid().GetMapPositionByCell(MainArea, building->GetX(), building->GetY(),
                                                             CellPoint::Centre));
        map()->AddNode(node, building);
    }
    return true;
}

// --- Taps

uint8_t BattleScene::GetCellValueByPosion(Point& at, bool clamp) const {
    int area = MainArea;
    Point cell = map()->grid().GetCellPosition(int(at.x), int(at.y), &area, clamp);
    const AreaInfo* ground = map()->grid().GetAreaInfo(area);
    if (area < 0 || !ground) return OffTheMap;
    // For a point beside the area, `cell` is the nearest cell, negated. (0, 0) can mean a point inside or
    // beside it.
    if (cell.x < 0 || cell.y < 0 || cell == Point{}) {
        cell = {std::abs(cell.x), std::abs(cell.y)};
        at = map()->grid().GetMapPositionByCell(area, int(cell.x), int(cell.y), CellPoint::Centre);
    }
    const int column = int(cell.x), row = int(cell.y);
    if (isAtEdge(column, row, ground->CellX, ground->CellY)) return DefenseInfo::Free;
    return GetCellValue(column, row);
}

bool BattleScene::isOnField(Point at) const {
    return map()->grid().GetCellPosition(int(at.x), int(at.y)).x >= 0;
}

bool BattleScene::fingerDown(int x, int y) {
    const double last = std::exchange(m_lastTouch, Time::now());
    if (m_lastTouch - last > 1000 * m_pause) acceptTaps();
    // If the player has tapped "Raid" several times, the last taps don't send troops to where that button
    // was.
    m_ignoresFinger =
        m_pause > 0 || LastTap::hurriesSince(m_entered) || (m_ignoresFinger && LastTap::isDoubleTap());
    return MagicPlayer::GetInstance()->OnTouchDown(x, y);
}

void BattleScene::MapTouched(int, int x, int y, INode* node) {
    if (gameState() == StateVisit) return visit(node);
    if (m_ignoresFinger) return;
    SceneHub::get().battlefield(*map(), {float(x), float(y)});
}

void BattleScene::visit(INode* node) {
    deselect();
    Building* building = Building::of(node);
    if (building) SetSelectedStatus(node);
    Owners::get(OwnerKind::Chosen)->PickUpGameObject(building);
}
