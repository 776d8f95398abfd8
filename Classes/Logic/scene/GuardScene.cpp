#include "Classes/Logic/scene/GuardScene.h"

#include "Classes/Logic/Player/HeroPosts.h"
#include "Classes/Logic/scene/QuarterTurn.h"
#include "Classes/Logic/scene/SceneHub.h"
#include "Classes/Logic/scene/node/NodeManager.h"
#include "engine/render/Sprite.h"

using namespace engine;

namespace {
using QuarterTurn::Edge;
constexpr float Opaque = 255, ShowSeconds = 2, HideSeconds = 3;
}  // namespace

GuardScene::GuardScene() : m_plate(Ptr<NodeBase>::adopt(new NodeBase("map/MoveBase1.png.pvr.ccz"))) {}

void GuardScene::SetMap(Ptr<NormalMap> ground) {
    SelfScene::SetMap(std::move(ground));
    showMiddle(1.95f);  // fits between the layout's name above and the list of buildings below
    const AreaInfo& area = *map()->grid().GetAreaInfo(MainArea);
    m_plate->SetBaseInfo(area, area.CellX - 2 * Edge, area.CellY - 2 * Edge);
}

PlayerBase& GuardScene::owner() const { return HeroPosts::now().owner(); }

// --- The layout

bool GuardScene::AddBuilding(Building* building, bool select, int column, int row) {
    // On the map, the layout has an edge of `Edge` cells around it.
    const Point place =
        column < 0 ? FindCellPos(building->GetBaseID()) : Point{float(column + Edge), float(row + Edge)};
    INode* node = place.x < 0
                      ? nullptr
                      : NodeManager::GetInstance()->GetNode(building->GetBaseID(), building->GetNodeLvl());
    if (!node) return false;
    node->Play(0);
    if (!map()->AddNodeToCell(MainArea, int(place.x), int(place.y), node, building)) return false;
    AddDefenseInfo(node, building);
    if (!select) return true;
    PlayUpdateAction(node);
    MoveNode(node);
    return true;
}

std::map<Building*, Point> GuardScene::GetAllBuilding() {
    NodeMoveEnd();
    return buildingCells({Edge, Edge});
}

void GuardScene::RotateMap() {
    NodeMoveEnd();
    std::vector<Ptr<INode>> standing;
    map()->ForeachNode([&](INode* node) {
        if (node->GetData()) standing.emplace_back(node);
    });
    const auto lifted = QuarterTurn::lift(*map(), standing);
    ResetAll();
    map()->ShowMapNode();
    constexpr int quarters = 1;
    for (const auto& each : lifted)
        if (QuarterTurn::putBack(*map(), MainArea, each, quarters) && each.onCells)
            AddDefenseInfo(each.node, Building::of(each.node));
}

// --- Touches and moves

void GuardScene::MapTouched(int, int, int, INode* node) {
    Building* building = Building::of(node);
    if (building)
        MoveNode(node);
    else
        NodeMoveEnd();
    SceneHub::get().teamDefend->SetSelBuilding(building);
}

void GuardScene::NodeMoveEnd(bool) {
    SelfScene::NodeMoveEnd();
    SetEllipseBase(nullptr, nullptr);
    deselect();
}

void GuardScene::OnMoveBegin(INode* node) {
    SelfScene::OnMoveBegin(node);
    fadePlate(Opaque / ShowSeconds);
}

void GuardScene::OnNodeMoving(INode* node, bool fits) {
    SelfScene::OnNodeMoving(node, fits);
    fadePlate(m_fadeSpeed);  // `SelfScene::OnNodeMoving` has removed the plate
}

void GuardScene::OnMoveEnd(INode* node, bool finished, bool& changed) {
    if (changed) {
        AddDefenseInfo(node, Building::of(node));
        SceneHub::get().teamDefend->NodeOnMoveEnd();
    }
    if (finished) {
        deselect();
        SetEllipseBase(nullptr, nullptr);
    }
    fadePlate(-Opaque / HideSeconds);
}

void GuardScene::fadePlate(float perSecond) {
    m_fadeSpeed = perSecond;
    map()->AddAreaBase(m_plate);
    m_plate->setPosition(map()->grid().GetMapPositionByCell(MainArea, Edge, Edge, CellPoint::TopCorner));
}

void GuardScene::OnFrame(float dt) {
    SelfScene::OnFrame(dt);
    if (m_fadeSpeed == 0) return;
    m_opacity = std::clamp(m_opacity + dt * m_fadeSpeed, 0.f, Opaque);
    if (m_opacity == 0 || m_opacity == Opaque) m_fadeSpeed = 0;
    for (Node* tile : m_plate->children()) static_cast<Sprite*>(tile)->setOpacity(uint8_t(m_opacity));
    if (m_opacity == 0) map()->RemoveAreaBase();
}
