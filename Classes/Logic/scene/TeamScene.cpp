#include "Classes/Logic/scene/TeamScene.h"

#include "Classes/Data/Row.h"
#include "Classes/Logic/Object/Building.h"
#include "Classes/Logic/scene/QuarterTurn.h"
#include "Classes/Logic/scene/SceneHub.h"
#include "Classes/Logic/scene/map/MapManager.h"
#include "Classes/Logic/scene/node/NodeManager.h"
#include "Classes/Logic/scene/node/WallNode.h"

using namespace engine;

namespace {

using QuarterTurn::Edge;
constexpr int Across = 4;         // places in a row
constexpr int Shared = 2 * Edge;  // cells that two places beside each other share
}  // namespace

void TeamScene::SetMap(Ptr<NormalMap> ground) {
    BaseScene::SetMap(std::move(ground));
    showMiddle(1);
    m_blockNode = Row(MapManager::GetInstance()->GetMapXml(GetMapId())).child("AreaBlock").i32("NodeId");
    const AreaInfo& area = *map()->grid().GetAreaInfo(MainArea);  // all places have the same size
    m_selection = Ptr<NodeBase>::adopt(new NodeBase);
    m_selection->SetBaseInfo(area, area.CellX - 2 * Edge, area.CellY - 2 * Edge);
    SetSelectedArea(NoPlace);
}

void TeamScene::ResetAll() {
    m_places.clear();
    m_blocks.clear();
    BaseScene::ResetAll();
    map()->ShowMapNode();
    SetSelectedArea(NoPlace);
}

void TeamScene::MapTouched(int area, int, int, INode*) {
    TeamDefendScreen* screen = SceneHub::get().teamDefend;
    if (area < 0 || !screen->CheckSetPos(area)) return;
    SetSelectedArea(area);
    screen->SelectRoomPos(area);
}

void TeamScene::SetSelectedArea(int place) {
    map()->AddAreaBase(m_selection);
    m_selection->setVisible(map()->grid().GetAreaInfo(place));
    if (m_selection->isVisible())
        m_selection->setPosition(map()->grid().GetMapPositionByCell(place, Edge, Edge, CellPoint::TopCorner));
}

void TeamScene::SetAreaEnabled(int place, bool enabled) {
    const AreaInfo* area = map()->grid().GetAreaInfo(place);
    auto& block = m_blocks[place];
    if (!area || enabled == (block.get() != nullptr)) return;
    if (!enabled) {
        map()->RemoveNode(block);
        block = nullptr;
        return;
    }
    INode* node = NodeManager::GetInstance()->GetNode(m_blockNode);
    node->Play(0);
    node->setPosition(area->PositionX, area->PositionY);
    map()->AddNode(node, nullptr, LayerUnderGround);
    block = node;
}

// --- Nodes on a place

bool TeamScene::AddBuilding(int place, Building* building) {
    INode* node = NodeManager::GetInstance()->GetNode(building->GetBaseID(), building->GetNodeLvl());
    if (!node) return false;
    node->Play(0);
    if (!map()->AddNodeToCell(place, building->GetX() + Edge, building->GetY() + Edge, node, building))
        return false;
    m_places[place].emplace_back(node);
    joinWall(node);
    joinNeighbours(node);
    return true;
}

void TeamScene::AddNode(int place, INode* node, NodeData* record, int layer, float speed) {
    m_places[place].emplace_back(node);
    map()->AddNode(node, record, layer, speed);
}

void TeamScene::RemoveBuilding(int place, Building* building) {
    if (INode* node = building->GetNode()) RemoveNode(place, node);
}

void TeamScene::RemoveNode(int place, INode* node) {
    const Ptr<INode> kept(node);
    std::erase(m_places[place], kept);
    map()->RemoveNode(node);
    joinNeighbours(node);
}

void TeamScene::RemoveArea(int place) {
    // Taken out of `m_places` first, since `RemoveNode` changes it.
    const auto nodes = m_places.extract(place);
    if (nodes)
        for (INode* node : nodes.mapped()) RemoveNode(place, node);
    m_places.erase(place);
}

void TeamScene::RotateArea(int place, int turns) {
    auto nodes = m_places.extract(place);
    if (!nodes) return;
    const auto lifted = QuarterTurn::lift(*map(), nodes.mapped());
    for (const auto& each : lifted) joinNeighbours(each.node);
    for (const auto& each : lifted) {
        if (!QuarterTurn::putBack(*map(), place, each, turns)) continue;
        m_places[place].push_back(each.node);
        joinWall(each.node);
        joinNeighbours(each.node);
    }
}

std::map<Building*, Point> TeamScene::GetAllBuildin() const {
    const AreaInfo& area = *map()->grid().GetAreaInfo(MainArea);  // all places have the same size
    std::map<Building*, Point> all;
    for (const auto& [place, nodes] : m_places)
        for (INode* node : nodes)
            if (Building* building = Building::of(node))
                all[building] = {float(place % Across * (area.CellX - Shared) + node->column),
                                 float(place / Across * (area.CellY - Shared) + node->row)};
    return all;
}

// --- Walls, which are joined across the borders of places

// Returns the wall piece on a cell of a place; null if there is none. The cells at the edge of a place also
// belong to the place beside it: for these cells, that place is searched.
INode* TeamScene::wallAt(int place, int column, int row) const {
    const MapGrid& grid = map()->grid();
    const AreaInfo* area = grid.GetAreaInfo(place);
    if (!area) return nullptr;
    const int width = area->CellX - Shared, height = area->CellY - Shared;
    int x = place % Across, y = place / Across;
    if (column < Edge) {
        --x;
        column += width;
    } else if (column >= area->CellX - Edge) {
        ++x;
        column -= width;
    } else if (row < Edge) {
        --y;
        row += height;
    } else if (row >= area->CellY - Edge) {
        ++y;
        row -= height;
    }
    if (x < 0 || y < 0 || x >= Across || y >= Across) return nullptr;
    INode* node = grid.GetNodeByCell(y * Across + x, column, row);
    return isWallPiece(node) ? node : nullptr;
}

// Updates the picture of a wall piece, which depends on the pieces above it and at its left.
void TeamScene::joinWall(INode* piece) {
    if (!isWallPiece(piece)) return;
    const bool up = wallAt(piece->area, piece->column, piece->row - WallNode::Pitch),
               left = wallAt(piece->area, piece->column - WallNode::Pitch, piece->row);
    piece->Play(WallNode::look(up, left));
}

// Updates the wall pieces whose pictures depend on this node.
void TeamScene::joinNeighbours(const INode* node) {
    for (INode* next : {wallAt(node->area, node->column + WallNode::Pitch, node->row),
                        wallAt(node->area, node->column, node->row + WallNode::Pitch)})
        if (next) joinWall(next);
}
