#include "Classes/Logic/scene/EditScene.h"

#include "Classes/Logic/Player/PlayerBase.h"
#include "Classes/Logic/scene/HillSigns.h"
#include "Classes/Logic/scene/SceneHub.h"
#include "Classes/Logic/scene/node/NodeManager.h"

EditScene::EditScene() : EditScene(*SceneHub::get().homeLayouts) {}
EditScene::EditScene(LayoutOwner& owner) : m_owner(owner), m_walls(*this, owner) { m_wallsPlay = false; }

PlayerBase& EditScene::owner() const { return m_owner.player(); }

void EditScene::SetMap(engine::Ptr<NormalMap> ground) {
    SelfScene::SetMap(std::move(ground));
    map()->SetEnterEvent(engine::bind(this, &EditScene::OnMapEnter));
    map()->SetTestAddNodeEvent({});  // buildings from the store have no buttons to confirm them
    map()->SetTouchMoveEvent(engine::bind(this, &EditScene::OnTouchMove));
    map()->SetTouchUpEvent(engine::bind(this, &EditScene::OnTouchUp));
    showMiddle(TownWidth);
}

void EditScene::ResetAll() {
    m_pending = nullptr;
    if (map()) m_walls.HideWallButton();
    SelfScene::ResetAll();
}

// Hides the signs that only matter in the town.
void EditScene::OnMapEnter(NormalMap*) {
    if (INode* board = map()->GetMapNode(NoticeBoard)) board->Play(BoardPlain);
    for (int id : {NoticeBoard, FriendshipDial, FairTent})
        if (INode* node = map()->GetMapNode(id)) node->hidden = true;
}

// --- Touches

bool EditScene::OnMapTouchDown(int x, int y) {
    m_walls.OnTouchDown(x, y);
    return true;
}

bool EditScene::OnTouchMove(int x, int y) {
    m_walls.OnTouchMove(x, y);
    return true;
}

bool EditScene::OnTouchUp(int, int) {
    m_walls.OnTouchUp();
    return true;
}

void EditScene::MapTouched(int area, int x, int y, INode* node) {
    m_walls.HideWallButton();
    if (area != MainArea) return;
    Building* building = Building::of(node);
    if (building && m_owner.IsRemoving() && owner().CheckBuildMove(building->GetID()))
        return m_owner.RemoveBuilding(building);
    const engine::Point cell = map()->grid().GetCellPosition(x, y);
    // A tap on free ground first places the building that is chosen in the store.
    if (building || !m_owner.placeChosen(int(cell.x), int(cell.y))) BuildingTouched(node);
}

void EditScene::BuildingTouched(INode* node) {
    SelfScene::BuildingTouched(node);
    m_walls.ShowWallButton(node);
}

// --- Moving buildings from the store and back

void EditScene::TestAddNode(Building* building, int column, int row) {
    INode* node = NodeManager::GetInstance()->GetNode(building->GetBaseID(), building->GetNodeLvl());
    if (!node) return;
    NodeMoveEnd();
    node->Play(0);
    constexpr bool keep = true;  // the node stays as soon as it has found free cells
    m_fits = map()->TestAddNodeToCell(MainArea, column, row, node, building, keep);
    if (m_fits) {
        owner().MoveEndGameObject(building, uint16_t(node->column), uint16_t(node->row));
        AddDefenseInfo(node, building);
        ShowOwnDefenseView();
        SetSelectedStatus(node);
        m_walls.ShowWallButton(node);
    } else {
        m_pending = node;
    }
    SetEllipseBase(node, building);
    owner().PickUpGameObject(building);
}

void EditScene::NodeMoveEnd(bool withEffects) {
    m_walls.HideWallButton();
    Building* back = Building::of(std::exchange(m_pending, nullptr).get());
    SelfScene::NodeMoveEnd(withEffects);
    if (back) m_owner.RemoveBuilding(back);
}

void EditScene::OnMoveEnd(INode* node, bool finished, bool& changed) {
    m_walls.HideWallButton();
    const bool wasPending = node == m_pending;
    if (wasPending && (finished || changed)) m_pending = nullptr;
    const bool hasFoundNoCells = wasPending && finished && !changed;
    if (hasFoundNoCells) {
        SetEllipseBase(nullptr, nullptr);
        Building* back = Building::of(node);
        map()->RemoveNode(node);
        return m_owner.RemoveBuilding(back);
    }
    SelfScene::OnMoveEnd(node, finished, changed);
    if (!changed || finished) return;
    if (wasPending) SetSelectedStatus(node);
    m_walls.ShowWallButton(node);
}
