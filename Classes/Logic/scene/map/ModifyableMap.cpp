#include "Classes/Logic/scene/map/ModifyableMap.h"

#include "Classes/Logic/scene/node/NodeInfo.h"
#include "engine/scene/Director.h"

using namespace engine;

namespace {

constexpr int UnderPicture = -1, ToolsTag = -99;

// Whether a point is behind a building other than the selected one. Buildings hide the ground up to three
// cells behind them.
bool isBehindHouse(const MapGrid& grid, Point map, const INode* chosen) {
    constexpr int hidden = 3;
    int area = -1;
    const Point cell = grid.GetCellPosition(int(map.x), int(map.y), &area);
    for (int i = 0; i <= hidden; ++i) {
        const INode* house = grid.GetNodeByCell(area, int(cell.x) + i, int(cell.y) + i);
        if (house && house != chosen) return true;
    }
    return false;
}

}  // namespace

ModifyableMap::ModifyableMap()
    : m_plate(Ptr<NodeBase>::adopt(new NodeBase)), m_line(Ptr<ChosenLine>::adopt(new ChosenLine)) {}

// --- Selecting

void ModifyableMap::MoveNodeBegin(INode* node) {
    if (!node || node == m_node) return;
    MoveNodeCancel();
    m_node = node;
    rememberCells();
    showTools();
}

void ModifyableMap::rememberCells() {
    m_held = blockOf(m_node, m_node->column, m_node->row);
    m_startColumn = m_node->column;
    m_startRow = m_node->row;
}

// Adds a plate and a line under the node's picture, and arrows on the ground. All are placed relative to the
// top corner of the cells that the node covers.
void ModifyableMap::showTools() {
    const AreaInfo* area = grid().GetAreaInfo(m_node->area);
    if (!area) return;
    const NodeBaseInfo base = m_node->footprint();
    const float scale = 1 / m_node->getScale();
    m_corner = {-base.offsetX * scale, float(base.roadRows * area->CellHeight - base.offsetY) * scale};
    m_plate->SetBaseInfo(*area, base.fullWidth, base.fullHeight, m_fits);
    m_plate->setVisible(false);
    if (m_arrows) m_arrows->remove();
    m_arrows = MoveArrowTip::GetMoveArrowTip(*area, base.fullWidth, base.fullHeight);
    addToGround(m_arrows);
    m_arrows->schedule(bind(this, &ModifyableMap::placeArrows));
    placeArrows(0);
    m_line->SetSize(*area, base.fullWidth, base.fullHeight);
    for (Node* tool : {static_cast<Node*>(m_plate), static_cast<Node*>(m_line)}) {
        tool->remove();
        tool->setScale(scale);
        tool->setPosition(m_corner);
        m_node->CustomAddNode(tool, UnderPicture, ToolsTag);
    }
}

// Moves the arrows with the node. Arrows behind a building are hidden, since only a piece of them would be
// visible.
void ModifyableMap::placeArrows(float) {
    if (!m_node || !m_arrows) return;
    m_arrows->setPosition(m_node->toParent(m_corner));
    for (Node* arrow : m_arrows->children())
        arrow->setVisible(!isBehindHouse(grid(), m_arrows->toParent(arrow->getPosition()), m_node));
}

void ModifyableMap::HideArrowTip() {
    if (m_arrows) m_arrows->setVisible(false);
}

void ModifyableMap::deselect() {
    if (m_dragging) endDrag();
    m_node = nullptr;
    m_inAir = false;
    m_fits = true;
    m_trial = Trial::None;
    m_plate->remove();
    m_line->remove();
    if (m_arrows) m_arrows->remove();
    m_arrows = nullptr;
}

void ModifyableMap::MoveNodeEnd(bool revert) {
    const Ptr<INode> node(m_node.get());
    if (!node) return;
    if (revert) {
        grid().leave(node->area, m_held, node);  // its shape may have changed
        _AddNodeToCell2(node->area, m_startColumn, m_startRow, node);
    }
    ResetNodeLayer(node, LayerAsIs);
    deselect();
    constexpr bool finished = true;
    bool changed = revert;
    m_dropped(node, finished, changed);
}

bool ModifyableMap::MoveNodeCancel() {
    EndTestAddNode();
    const bool returns = m_inAir;
    MoveNodeEnd(returns);
    return !returns;
}

bool ModifyableMap::ResetMoveNode() {
    if (!m_node) return false;
    RemoveNodeBase(m_node);
    const bool fits = standAt(m_node->area, m_node->column, m_node->row, m_node);
    showTools();
    showFits(fits);
    const bool isDown = fits && putDown();
    m_inAir = !isDown;
    m_plate->setVisible(true);
    return fits;
}

// --- Trying out a new node

Point ModifyableMap::inLine(const CellBlock& block, int column, int row) {
    return {float(column - block.column % 2), float(row - block.row % 2)};
}

Point ModifyableMap::cellInView(const AreaInfo& area) {
    const Size window = Director::winSize();
    const Point middle = ScenePointToMapPoint({window.width / 2, window.height / 2});
    int seen = -1;
    const Point cell = grid().GetCellPosition(int(middle.x), int(middle.y), &seen);
    if (seen == area.Id) return cell;
    const int column = area.CellX / 2, row = area.CellY / 2;
    const Point there = grid().GetMapPositionByCell(area.Id, column, row, CellPoint::Centre);
    CameraMoveTo(int(there.x), int(there.y), 0);
    return {float(column), float(row)};
}

bool ModifyableMap::TestAddNodeToCell(int area, int column, int row, INode* node, NodeData* data, bool keep) {
    MoveNodeCancel();
    const AreaInfo* info = grid().GetAreaInfo(area);
    if (!info) return false;
    node->SetData(data);
    if (column == -1) {
        const Point cell = cellInView(*info);
        column = int(cell.x);
        row = int(cell.y);
    }
    const Point at = inLine(blockOf(node, column, row), column, row);
    node->layerKind = LayerByPosition;
    const bool fits = _AddNodeToCell2(area, int(at.x), int(at.y), node, keep);
    _AddNode(node);
    MoveNodeBegin(node);
    showFits(fits);
    m_plate->setVisible(!fits);
    if (!keep)
        m_trial = Trial::OnlyShown;
    else if (!fits)
        m_trial = Trial::StaysIfItFits;
    return fits;
}

Ptr<INode> ModifyableMap::EndTestAddNode() {
    if (m_trial == Trial::None) return nullptr;
    const Ptr<INode> node(m_node.get());
    deselect();
    NormalMap::RemoveNode(node);
    return node;
}

// --- The additional plate

void ModifyableMap::SetAdditionalBase(INode* node, Node* plate) {
    if (m_additional) m_additional->remove();
    m_additional = plate;
    m_additionalOf = node;
    if (!plate) return;
    addToGround(plate);
    placeAdditionalBase();
}

void ModifyableMap::placeAdditionalBase() {
    const AreaInfo* area = m_additionalOf ? grid().GetAreaInfo(m_additionalOf->area) : nullptr;
    if (!m_additional || !area) return;
    Point middle = grid().GetMapPositionByCell(area->Id, m_additionalOf->column, m_additionalOf->row,
                                               CellPoint::TopCorner);
    middle.y -= m_additionalOf->footprint().baseWidth * area->CellHeight / 2.f;
    m_additional->setPosition(middle);
}

// --- Functions of all maps

bool ModifyableMap::RemoveNode(INode* node) {
    const Ptr<INode> kept(node);
    if (node && node == m_node) MoveNodeEnd(m_inAir);
    return NormalMap::RemoveNode(node);
}

void ModifyableMap::ClearNode() {
    if (m_node) grid().leave(m_node->area, m_held, m_node);  // a lifted node still occupies its old cells
    deselect();
    SetAdditionalBase(nullptr, nullptr);
    NormalMap::ClearNode();
}

Point ModifyableMap::GetRandomCellByNode(const INode* node) const {
    if (node != m_node || !m_inAir) return NormalMap::GetRandomCellByNode(node);
    return MapGrid::randomRoadCell(m_held, node->footprint().roadRows);
}

void ModifyableMap::onExit() {
    m_finger = NoFinger;  // the map isn't notified any more when it is lifted
    EndTestAddNode();
    NormalMap::onExit();
}
