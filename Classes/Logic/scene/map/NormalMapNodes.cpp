// The nodes of a map: adding, removing and placing them.
#include <algorithm>

#include "Classes/Logic/scene/map/AreaBase.h"
#include "Classes/Logic/scene/map/MapManager.h"
#include "Classes/Logic/scene/map/NormalMap.h"
#include "Classes/Logic/scene/node/NodeInfo.h"
#include "Classes/Logic/scene/node/NodeManager.h"

using namespace engine;

static constexpr int aboveGround = 100;  // lower numbers are for things on the ground

// --- The drawing order: nodes lower on the screen are nearer, and drawn over others

int NormalMap::orderAt(Point ground) const {
    return int((double(m_size.height) - ground.y) * m_size.width + ground.x);
}

int NormalMap::topOrder() const { return int(double(m_size.height) * m_size.width) + aboveGround; }

int NormalMap::zOf(const INode* node) { return node->drawOrder + aboveGround; }

void NormalMap::ResetNodeLayer(INode* node, int layer) {
    switch (NodeLayer(layer)) {
        case LayerByPosition: node->drawOrder = orderAt(node->getPosition()); break;
        case LayerAbove: node->drawOrder = topOrder(); break;
        case LayerTop: node->drawOrder = 2 * topOrder(); break;
        case LayerUnderGround:
        case LayerAsIs: break;
    }
    ReorderNode(node, zOf(node));
}

void NormalMap::ReorderNode(INode* node, int z) {
    if (node->getParent() == m_nodes)
        m_nodes->reorder(node, z);
    else
        node->setZ(z);
}

void NormalMap::placeNode(INode* node, Point order) {
    node->drawOrder = orderAt(order + node->aside()) + (node->layerKind == LayerAbove ? topOrder() : 0);
    ReplaceShadow(node);
    ReorderNode(node, zOf(node));
}

// --- Adding and removing

void NormalMap::AddNode(INode* node, NodeData* data, int layer, float speed) {
    node->layerKind = int8_t(layer);
    ResetNodeLayer(node, layer);
    node->SetData(data);
    if (speed > 0) node->needMoveState().baseSpeed = speed;
    _AddNode(node);
}

INode* NormalMap::PlayOnce(int id, int status, Point at, int layer) {
    INode* node = NodeManager::GetInstance()->GetNode(id);
    node->setPosition(at);
    node->SetPlayStopEvent(bind(this, [this](INode* over) { return RemoveNode(over); }));
    AddNode(node, nullptr, layer);
    node->playOnce(status);
    return node;
}

void NormalMap::_AddNode(INode* node) {
    if (node->layerKind == LayerUnderGround)
        m_background->addChild(node, LayerUnderGround);
    else if (m_updating)
        m_added.emplace_back(node);
    else
        m_nodes->addChild(node, zOf(node));
    ShowNodeShadow(node);
}

bool NormalMap::RemoveNode(INode* node) {
    if (!node) return false;
    const Ptr<INode> kept(node);
    auto waiting = std::find(m_added.begin(), m_added.end(), kept);
    const bool isThere = node->getParent() == m_nodes || node->getParent() == m_background;
    if (!isThere && waiting == m_added.end()) return false;
    node->StopFlashing();
    node->stop();
    RemoveNodeBase(node);
    leaveCells(node);
    node->SetData(nullptr);
    if (waiting != m_added.end()) m_added.erase(waiting);
    if (!isThere) return true;
    if (!m_updating || node->getParent() == m_background) {
        node->remove();
    } else if (std::find(m_removed.begin(), m_removed.end(), kept) == m_removed.end()) {
        // The map's nodes are being updated: this node is removed after that.
        node->setVisible(false);
        m_removed.push_back(kept);
    }
    return true;
}

void NormalMap::ClearNode() {
    for (const auto& node : nodes()) RemoveNode(node);
    while (!m_added.empty()) RemoveNode(m_added.back());
    RemoveMapNode();
    RemoveAreaBase();
}

INode* NormalMap::nodeOf(Node* child) const {
    return child == m_highShadows ? nullptr : static_cast<INode*>(child);
}

std::vector<Ptr<INode>> NormalMap::nodes() const {
    std::vector<Ptr<INode>> all;
    all.reserve(m_nodes->children().size());
    for (Node* child : m_nodes->children())
        if (INode* node = nodeOf(child)) all.emplace_back(node);
    return all;
}

ShadowBase& NormalMap::shadowsOf(const INode* node) const {
    return node->drawOrder < topOrder() ? *m_lowShadows : *m_highShadows;
}

void NormalMap::RemoveNodeBase(INode* node) {
    RemoveNodeShadow(node);
    if (auto plates = m_plates.find(node->area); plates != m_plates.end()) plates->second->RemoveBase(node);
}

// --- Nodes on cells

CellBlock NormalMap::blockOf(const INode* node, int column, int row) {
    const NodeInfo* info = node->GetNodeInfo();
    if (!info) return {.column = column, .row = row};
    const NodeBaseInfo& base = info->base;
    return {.column = column - base.roadColumns,
            .row = row - base.roadRows,
            .width = base.fullWidth,
            .height = base.fullHeight};
}

bool NormalMap::standAt(int area, int column, int row, INode* node) {
    const AreaInfo* info = m_grid.GetAreaInfo(area);
    if (!info) return false;
    const NodeBaseInfo base = node->footprint();
    const Point corner = m_grid.GetMapPositionByCell(area, column, row, CellPoint::TopCorner);
    // Buildings are drawn over nodes behind their middle, and flat nodes over those behind their top corner.
    const float ground = base.baseWidth == 0 ? corner.y + info->CellHeight * base.roadRows - 1
                                             : corner.y - info->CellHeight * base.baseWidth * 0.5f;
    node->drawOrder = orderAt({corner.x, float(int(ground))});
    node->setPosition(corner + Point{float(base.offsetX), float(base.offsetY)});
    const CellBlock block = blockOf(node, column, row);
    node->area = int8_t(area);
    node->column = int8_t(column);
    node->row = int8_t(row);
    node->baseColumn = int8_t(block.column);
    node->baseRow = int8_t(block.row);
    return m_grid.isFree(area, block, node);
}

bool NormalMap::_AddNodeToCell2(int area, int column, int row, INode* node, bool enters) {
    if (!standAt(area, column, row, node)) return false;
    AddNodeBase(node);
    if (enters) m_grid.setNode(area, blockOf(node, column, row), node);
    return true;
}

void NormalMap::AddNodeBase(INode* node) {
    if (AreaBase* plates = ShowArea(node->area))
        plates->AddBase(node, node->GetNodeId(), blockOf(node, node->column, node->row),
                        node->footprint().roadRows);
    ShowNodeShadow(node);
}

bool NormalMap::AddNodeToCell(int area, int column, int row, INode* node, NodeData* data) {
    if (!_AddNodeToCell2(area, column, row, node)) return false;
    node->layerKind = LayerByPosition;
    node->SetData(data);
    _AddNode(node);
    return true;
}

bool NormalMap::ReplaceNode(INode* node, int column, int row) {
    if (!node) return false;
    leaveCells(node);
    RemoveNodeBase(node);
    if (!_AddNodeToCell2(node->area, column, row, node)) return false;
    ReorderNode(node, zOf(node));
    return true;
}

void NormalMap::leaveCells(INode* node) {
    if (node->area >= 0) m_grid.leave(node->area, blockOf(node, node->column, node->row), node);
}

Point NormalMap::GetNodeCellPostion(const INode* node) const {
    if (node->area >= 0) return {float(node->column), float(node->row)};
    const NodeMoveState* move = node->GetMoveState();
    const bool jumps = move && move->jumpHeight != 0;
    return jumps ? m_grid.GetCellPosition(move->targetX, move->targetY)
                 : m_grid.GetCellPosition(int(node->getPositionX()), int(node->getPositionY()));
}

Point NormalMap::GetRandomCellByNode(const INode* node) const {
    return MapGrid::randomRoadCell(blockOf(node, node->column, node->row), node->footprint().roadRows);
}

Point NormalMap::GetRandomPositionByNode(const INode* node) const {
    const Point cell = GetRandomCellByNode(node);
    return m_grid.GetRandomPositionByCell(node->area, int(cell.x), int(cell.y));
}

bool NormalMap::NodesIsOverlapped(const INode* a, const INode* b) const {
    const Point cell = m_grid.GetCellPosition(int(a->getPositionX()), int(a->getPositionY()));
    return m_grid.GetNodeByCell(b->area, int(cell.x), int(cell.y)) == b;
}

// --- Nodes of the map's description

void NormalMap::ShowMapNode() {
    if (!m_mapNodes.empty()) return;
    for (const auto& [id, row] : MapManager::GetInstance()->GetMapNodes(m_map.id)) {
        INode* node = NodeManager::GetInstance()->GetNode(row.i32("NodeId"), row.i32("LevelId"));
        node->setPosition(float(row.i32("x")), float(row.i32("y")));
        node->Play(row.i32("Status"));
        AddNode(node, nullptr, row.i32("LayerId"));
        m_mapNodes[id] = Weak<INode>(node);
    }
}

void NormalMap::RemoveMapNode() {
    for (const auto& [id, node] : std::exchange(m_mapNodes, {})) RemoveNode(node.get());
}

INode* NormalMap::GetMapNode(int id) const {
    auto found = m_mapNodes.find(id);
    return found == m_mapNodes.end() ? nullptr : found->second.get();
}

bool NormalMap::ChangeMap(const MapInfo& map, const DataFile* description, GroundLoading loading) {
    if (map.id == m_map.id) return false;
    const AreaInfo* area = m_grid.GetAreaInfo(MainArea);
    const Point before = area ? Point{float(area->PositionX), float(area->PositionY)} : Point();
    if (!SetMap(map, description, loading)) return false;
    area = m_grid.GetAreaInfo(MainArea);
    const Point moved = Point{float(area->PositionX), float(area->PositionY)} - before;
    for (const auto& node : nodes()) {
        if (node->area >= 0) {
            ReplaceNode(node, node->column, node->row);
        } else {
            node->setPosition(node->getPosition() + moved);
            ResetNodeLayer(node, node->layerKind);
            ShowNodeShadow(node);
        }
    }
    return true;
}
