#include "Classes/Logic/scene/BaseScene.h"

#include "Classes/Data/Buildings.h"
#include "Classes/Data/Row.h"
#include "Classes/Data/Tinyxml_loader.h"
#include "Classes/Logic/Object/Building.h"
#include "Classes/Logic/scene/act/ActionPlayer.h"
#include "Classes/Logic/scene/map/DefenseView.h"
#include "Classes/Logic/scene/node/NodeInfo.h"
#include "Classes/Logic/scene/node/NodeManager.h"
#include "Classes/Logic/scene/node/WallNode.h"
#include "engine/actions/Actions.h"

using namespace engine;

namespace {

constexpr int SelectionFlash = 20158, TargetMark = 20160;
constexpr int HopAction = 1;  // the tag of the actions with which a selected node hops

// The marks of a tower's bonuses, by the tower's node id and the heroes' quality, counted from 1.
struct TowerMark {
    int node = 0;
    Point at;
};
const std::map<std::pair<int, int>, TowerMark>& towerMarks() {
    static const auto marks = [] {
        std::map<std::pair<int, int>, TowerMark> all;
        auto file = Tinyxml_loader::LoadTiXmlCodumentFromData("xml/act/AdvancedBuilding.xml");
        for (Row tower : Row(file)) {
            int quality = 0;
            for (Row mark : tower)
                all[{tower.i32("Id"), ++quality}] = {mark.i32("NodeId"),
                                                     {float(mark.i16("posX")), float(mark.i16("posY"))}};
        }
        return all;
    }();
    return marks;
}

bool isWall(const Building& building) { return building.isA(HouseKind::HedgeWall); }
bool isTrap(const Building& building) { return building.isA(HouseType::Trap); }

// Whether a wall has extra pictures for ends and corners.
bool hasEnds(INode* piece) {
    const std::vector<INode*>* parts = piece->GetNodeList();
    const NodeInfo* look = parts && !parts->empty() ? parts->front()->GetNodeInfo() : piece->GetNodeInfo();
    return look && look->statuses.size() > WallNode::AtEnd;
}

// Returns the node that contains the marks of a tower's bonuses, and makes it if needed. The tag of each mark
// is the heroes' quality, from 1 to `qualities`.
Node* marksOn(INode* tower, int qualities) {
    constexpr int marksTag = 6000;
    if (Node* marks = tower->findChild(marksTag)) return marks;
    Node* marks = Node::create();
    marks->setTag(marksTag);
    tower->AddTip(marks);
    const NodeBaseInfo base = tower->footprint();
    marks->setPosition(-base.offsetX / tower->getScaleX(), -base.offsetY / tower->getScaleY());
    for (int quality = 1; quality <= qualities; ++quality) {
        auto found = towerMarks().find({tower->GetNodeId(), quality});
        if (found == towerMarks().end()) continue;
        INode* mark = NodeManager::GetInstance()->GetNode(found->second.node);
        mark->setPosition(found->second.at.x / tower->getScaleX(), found->second.at.y / tower->getScaleY());
        marks->addChild(mark, 0, quality);
    }
    return marks;
}

}  // namespace

void BaseScene::SetMap(Ptr<NormalMap> map) {
    IScene::SetMap(std::move(map));
    InitDefenseInfo();
}

void BaseScene::ResetAll() {
    m_point = m_selected = nullptr;
    forgetSelectedPosition();
    m_wallEffects.clear();
    m_targets.clear();
    DefenseViewManager::GetInstance()->Clear();
    if (!map()) return;
    map()->ClearNode();
    InitDefenseInfo();
    map()->CameraMoveTo(map()->GetMapWidth() / 2, map()->GetMapHeight() / 2, 0);
}

void BaseScene::SetNodePosiont(INode* node, float x, float y, int facing) {
    ActionPlayer::GetInstance()->PlayAction(node, ActionStand, facing);
    node->setPosition(x, y);
    map()->PlaceNode(node);
}

// --- Buildings

bool BaseScene::AddBuilding(Building* building, bool) {
    return showAt(building, building->GetX(), building->GetY());
}

bool BaseScene::showAt(Building* building, int column, int row) {
    INode* node = NodeManager::GetInstance()->GetNode(building->GetBaseID(), building->GetNodeLvl());
    if (!map() || !node) return false;
    node->Play(0);
    if (!map()->AddNodeToCell(MainArea, column, row, node, building)) return false;
    AddDefenseInfo(node, building);
    return true;
}

std::map<Building*, Point> BaseScene::buildingCells(Point origin) const {
    std::map<Building*, Point> cells;
    map()->ForeachNode([&](INode* node) {
        if (Building* building = Building::of(node))
            cells[building] = Point{float(node->column), float(node->row)} - origin;
    });
    return cells;
}

void BaseScene::UdataBuildingCapacity(Building* building) {
    INode* node = building->GetNode();
    const T_BuildLvlInfo* level = building->GetBuildLvlInfo();
    const bool showsFill = building->isA(HouseKind::DewPress) || building->isA(HouseKind::CoinCellar) ||
                           building->isA(HouseKind::DewCistern);
    if (!node || !level || !showsFill || level->Resources_Stored <= 0) return;
    const int percent = int(int64_t(building->GetStored()) * 100 / level->Resources_Stored);
    constexpr int fuller[] = {20, 50, 80};  // percentages from which the next picture is shown
    const auto look = int(std::ranges::count_if(fuller, [percent](int from) { return percent >= from; }));
    if (node->GetStatus() != look) node->Play(look);
}

void BaseScene::SetAdvancedStatus(Building* building, const std::array<uint8_t, 3>& levels) {
    INode* node = building->GetNode();
    if (!node) return;
    const int qualities = int(levels.size());
    const Node* marks = marksOn(node, qualities);
    for (int quality = 1; quality <= qualities; ++quality) {
        auto* mark = static_cast<INode*>(marks->findChild(quality));
        if (!mark) continue;
        const int level = levels[size_t(quality - 1)];
        mark->setVisible(level > 0);
        if (level > 0 && mark->GetStatus() != level) mark->Play(level);
    }
}

Point BaseScene::frontCornerOf(const INode* node) const {
    const AreaInfo* area = map()->grid().GetAreaInfo(node->area);
    if (!area) return node->getPosition();
    const NodeBaseInfo base = node->footprint();
    const int width = base.baseWidth ? base.baseWidth : base.roadRows;  // flat nodes consist only of road
    Point corner =
        map()->grid().GetMapPositionByCell(node->area, node->column, node->row, CellPoint::TopCorner);
    corner.y -= float(width * area->CellHeight);
    return corner;
}

Point BaseScene::groundMiddleOf(const INode* node, const AreaInfo& area) const {
    const Point corner =
        map()->grid().GetMapPositionByCell(node->area, node->column, node->row, CellPoint::TopCorner);
    return corner - Point{0, float(node->footprint().baseWidth * area.CellHeight) / 2};
}

Point BaseScene::GetNodeEnterPoint(const INode* node) const {
    const NodeBaseInfo base = node->footprint();
    const int column = node->column + base.baseHeight, row = node->row + (base.baseWidth + 1) / 2;
    const bool odd = base.baseWidth % 2;
    const Point at = map()->grid().GetMapPositionByCell(node->area, column, row,
                                                        odd ? CellPoint::Centre : CellPoint::TopCorner);
    constexpr Point intoTheCell{10, -10};  // a point inside a cell, seen from the cell's top corner
    return odd ? at : at + intoTheCell;
}

Point BaseScene::GetNodeEnterPointByData(const GameObject* object) const {
    const INode* node = object ? object->GetNode() : nullptr;
    return node ? GetNodeEnterPoint(node) : Point();
}

// --- What covers the cells of the town

void BaseScene::InitDefenseInfo() {
    const AreaInfo* area = map()->grid().GetAreaInfo(MainArea);
    m_defence.reset(area ? area->CellX : 0, area ? area->CellY : 0);
}

void BaseScene::MeasureDefenseInfo() {
    const AreaInfo* area = map()->grid().GetAreaInfo(MainArea);
    m_defence.resize(area ? area->CellX : 0, area ? area->CellY : 0);
}

DefenseInfo::Cover BaseScene::coverOf(const INode* node, const Building& building) const {
    const NodeBaseInfo base = node->footprint();
    return {.column = node->baseColumn,
            .row = node->baseRow,
            .width = base.baseWidth,
            .height = base.baseHeight,
            .road = base.roadRows,
            .margin = building.GetBuildInfo()->Lattice3,
            .wall = isWall(building)};
}

void BaseScene::AddDefenseInfo(INode* node, const Building* building) {
    if (!building || !building->GetBuildInfo() || isTrap(*building)) return;
    m_defence.add(coverOf(node, *building));
    if (isWall(*building)) joinWalls(node);
}

void BaseScene::RemoveDefenseInfo(INode* node, const Building* building) {
    if (!building || !building->GetBuildInfo() || isTrap(*building)) return;
    m_defence.remove(coverOf(node, *building));
    if (!isWall(*building)) return;
    m_wallEffects.remove(node);
    joinWalls(node);
}

void BaseScene::RemoveBase(INode* node) {
    const Building* building = Building::of(node);
    if (building && building->GetBuildInfo() && !isTrap(*building))
        m_defence.markDestroyed(coverOf(node, *building));
}

static constexpr float Opaque = 255, Invisible = 1;  // the opacity from which marks fade

void BaseScene::showDefence(float seconds, Marks marks) {
    const AreaInfo* area = map() ? map()->grid().GetAreaInfo(MainArea) : nullptr;
    if (!area || !m_defence.columns()) return;
    auto* views = DefenseViewManager::GetInstance();
    DefenseView* view = marks == Marks::White ? views->GetSelfDefenseView(m_defence, *area)
                                              : views->GetBattleDefenseView(m_defence, *area);
    const bool isThere = view->getParent();
    if (!isThere) map()->AddAreaBase(view);
    if (seconds > 0)
        view->SetFadeOutCallback(seconds, bind(map(), &NormalMap::RemoveAreaBase),
                                 isThere ? Opaque : Invisible);
    else
        view->stay();
}

void BaseScene::HideDefenseView(float seconds) {
    const AreaInfo* area = map() ? map()->grid().GetAreaInfo(MainArea) : nullptr;
    if (!area) return;
    DefenseView* view = DefenseViewManager::GetInstance()->GetBattleDefenseView(m_defence, *area);
    if (!view->getParent() || view->isFading()) return;
    if (seconds > 0) view->SetFadeOutCallback(seconds, bind(map(), &NormalMap::RemoveAreaBase), Opaque);
}

// --- Walls

// Updates the pictures of a wall piece, if it is still on the map, and of the pieces beside it.
void BaseScene::joinWalls(INode* piece) {
    constexpr int offsets[][2] = {
        {0, 0}, {0, -WallNode::Pitch}, {-WallNode::Pitch, 0}, {0, WallNode::Pitch}, {WallNode::Pitch, 0}};
    for (auto [columns, rows] : offsets) {
        const int column = piece->column + columns, row = piece->row + rows;
        if (!m_defence.isWall(column, row)) continue;
        INode* wall = columns || rows ? map()->grid().GetNodeByCell(piece->area, column, row) : piece;
        if (wall) PlayWallStatus(wall, m_defence.wallStatus(column, row, hasEnds(wall)));
    }
}

bool BaseScene::isWallPiece(const INode* node) {
    const Building* building = Building::of(node);
    return building && isWall(*building);
}

void BaseScene::PlayWallStatus(INode* piece, int status) {
    piece->Play(status);
    m_wallEffects.remove(piece);
    m_wallEffects.add(piece);
}

void BaseScene::OnFrame(float dt) {
    IScene::OnFrame(dt);
    if (m_wallsPlay) m_wallEffects.update(dt);
}

// --- People and marks

INode* BaseScene::CreateNPC(int kind, Point at) {
    INode* npc = NodeManager::GetInstance()->GetNode(kind);
    npc->setPosition(at);
    ActionPlayer::GetInstance()->RegisterRole(npc);
    ActionPlayer::GetInstance()->PlayAction(npc, ActionStand, Facing::DownRight);
    map()->AddNode(npc);
    return npc;
}

void BaseScene::endHop() {
    INode* node = m_selected.get();
    if (!node || m_hopsFrom == Nowhere) return;
    node->stopActions(HopAction);
    node->setScale(NodeManager::GetInstance()->usualScale(*node));
    node->setPosition(m_hopsFrom);
    forgetSelectedPosition();
}

void BaseScene::deselect() {
    const Ptr<INode> old(m_selected.get());
    if (!old) return;
    endHop();
    m_selected = nullptr;
    old->StopFlashing();
}

void BaseScene::SetSelectedStatus(INode* node) {
    constexpr float up = 0.15f, down = up;  // seconds
    constexpr float height = 30, swell = 1.3f;
    if (!node) return;
    deselect();  // else a node that is still hopping would stay in the air
    m_selected = node;
    m_hopsFrom = node->getPosition();
    const float scale = NodeManager::GetInstance()->usualScale(*node);
    node->run(Sequence::create(ScaleTo::create(up, scale * swell), ScaleTo::create(down, scale)))
        ->setTag(HopAction);
    node->run(JumpTo::create(up + down, m_hopsFrom, height, 1))->setTag(HopAction);
    node->RunFlashing();
    PlaySelectedAction(node);
}

void BaseScene::PlaySelectedAction(INode* node) {
    INode* flash = map()->PlayOnce(SelectionFlash, 0,
                                   node->getPosition() + Point{0, node->getContentSize().height}, LayerAsIs);
    flash->drawOrder = node->drawOrder;
    map()->ResetNodeLayer(flash, LayerAsIs);
}

void BaseScene::AddPointAction(int id, int column, int row, float scale) {
    const AreaInfo* area = map()->grid().GetAreaInfo(MainArea);
    if (!area) return;
    if (column < 0) column = area->CellX / 2, row = area->CellY / 2;
    INode* point = m_point.get();
    if (!point) {
        point = NodeManager::GetInstance()->GetNode(id);
        point->setScale(point->getScale() * scale);
        map()->AddNode(point, nullptr, LayerAbove);
        m_point = point;
    }
    point->setPosition(map()->grid().GetMapPositionByCell(MainArea, column, row, CellPoint::Centre));
    point->Play(0);
}

void BaseScene::RemovePoint() {
    map()->RemoveNode(m_point.get());
    m_point = nullptr;
}

void BaseScene::TargetTo(INode* node) {
    constexpr size_t most = 31;
    std::erase_if(m_targets, [](const Weak<INode>& target) { return !target; });
    const auto isNode = [node](const Weak<INode>& target) { return target.get() == node; };
    if (!node || m_targets.size() >= most || std::any_of(m_targets.begin(), m_targets.end(), isNode)) return;
    const AreaInfo* area = Building::of(node) ? map()->grid().GetAreaInfo(node->area) : nullptr;
    const Point at = area ? groundMiddleOf(node, *area)
                          : node->drawnAt() + Point{0, node->getContentSize().height / 2};
    m_targets.emplace_back(node);
    INode* mark = map()->PlayOnce(TargetMark, 0, at, LayerAbove);
    map()->ResetNodeLayer(mark, LayerTop);
    mark->SetPlayStopEvent(bind(this, [this, isNode](INode* over) {
        std::erase_if(m_targets, isNode);
        return map()->RemoveNode(over);
    }));
}
