#include "Classes/Logic/scene/map/ModifyableMap.h"

#include "Classes/Logic/scene/node/NodeInfo.h"
#include "engine/scene/Director.h"

using namespace engine;

namespace {

constexpr int UnderPicture = -1, ToolsTag = -99;
constexpr bool Revert = true;  // parameter of `MoveNodeEnd`

// Returns the nearest position at which a building's road begins on even cells, so that buildings are
// aligned. `block`: the cells that the building covers at (column, row).
Point inLine(const CellBlock& block, int column, int row) {
    return {float(column - block.column % 2), float(row - block.row % 2)};
}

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

// --- Dragging

bool ModifyableMap::isTouched(Point map) const {
    int area = -1;
    const Point cell = grid().GetCellPosition(int(map.x), int(map.y), &area);
    if (!m_node || area != m_node->area) return false;
    const CellBlock block = blockOf(m_node, m_node->column, m_node->row);
    const bool isOnPicture = NodeTouched(m_node, map) && hidesPoint(m_node, map);
    const bool isOnCells = cell.x >= block.column && cell.x <= block.column + block.width &&
                           cell.y >= block.row && cell.y <= block.row + block.height;
    return isOnPicture || isOnCells;
}

Point ModifyableMap::evenCell(Point map, int* area) const {
    const Point cell = grid().GetCellPosition(int(map.x), int(map.y), area);
    return {float(int(cell.x) / 2 * 2), float(int(cell.y) / 2 * 2)};
}

void ModifyableMap::grab(Point map) {
    if (!isTouched(map)) return;
    if (m_trial == Trial::None && !m_inAir) {
        m_inAir = true;
        m_lifted(m_node);
        if (!m_node) return;  // the scene has removed it
    }
    m_dragging = true;
    SetOffsetStatus(true);
    m_grabbed = evenCell(map, nullptr);
    RemoveNodeBase(m_node);
    m_plate->setVisible(true);
}

void ModifyableMap::drag(Point map) {
    int area = -1;
    const Point cell = evenCell(map, &area), step = cell - m_grabbed;
    if (area != m_node->area || step == Point()) return;
    m_grabbed = cell;
    m_moved = true;
    const int column = m_node->column + int(step.x), row = m_node->row + int(step.y);
    const Point to = inLine(blockOf(m_node, column, row), column, row);
    showFits(standAt(area, int(to.x), int(to.y), m_node));
    placeAdditionalBase();
    const FitsEvent& event = m_trial == Trial::None ? m_dragged : m_tried;
    event(m_node, m_fits);
}

void ModifyableMap::showFits(bool fits) {
    m_fits = fits;
    m_plate->SetBaseEnable(fits);
    if (!fits) return ResetNodeLayer(m_node, LayerAbove);
    // Flat nodes are ordered by the top corner of their cells, so that others are drawn over them. While they
    // are held, the middle counts.
    const NodeBaseInfo base = m_node->footprint();
    if (base.baseWidth == 0)
        m_node->drawOrder +=
            GetMapWidth() * grid().GetAreaInfo(m_node->area)->CellHeight * (base.fullWidth / 2);
    ResetNodeLayer(m_node, LayerAsIs);
}

void ModifyableMap::endDrag() {
    m_dragging = m_moved = false;
    SetOffsetStatus(false);
}

void ModifyableMap::drop() {
    const Ptr<INode> node(m_node.get());
    endDrag();
    constexpr bool finished = false;  // the node stays selected
    bool changed = m_fits;
    m_dropped(node, finished, changed);
    // The scene may have removed the node, or selected another.
    if (m_node == node && changed && putDown()) m_trial = Trial::None;
}

bool ModifyableMap::putDown() {
    INode* node = m_node;
    if (!standAt(node->area, node->column, node->row, node)) return false;
    grid().leave(node->area, m_held, node);
    _AddNodeToCell2(node->area, node->column, node->row, node);
    ResetNodeLayer(node, LayerAsIs);
    rememberCells();
    m_inAir = false;
    m_plate->setVisible(false);
    return true;
}

bool ModifyableMap::touchBegan(Touch* touch) {
    fingerCame();
    if (m_dragging) return false;  // other fingers are ignored during a drag
    const bool isOnlyFinger = fingers() < 2;
    m_finger = isOnlyFinger ? touch->getId() : NoFinger;
    if (!isOnlyFinger) return true;
    grab(ScenePointToMapPoint(touch->getLocation()));
    fingerDown(touch);
    return true;
}

void ModifyableMap::touchMoved(Touch* touch) {
    fingerMoved(touch);
    if (touch->getId() != m_finger) return;
    const Point at = ScenePointToMapPoint(touch->getLocation());
    m_touchMoved(int(at.x), int(at.y));
    if (m_dragging && !isTap()) drag(at);  // a tap in which the finger moves a little doesn't drag
}

void ModifyableMap::deselectByTap(Point window) {
    MoveNodeEnd(m_inAir);
    tapped(window);
}

void ModifyableMap::touchEnded(Touch* touch) {
    const Point at = touch->getLocation();
    fingerMoved(touch);
    if (touch->getId() != m_finger) {
        // Players who collect quickly tap with two thumbs by turns, so that a second finger can tap while the
        // first is still down.
        if (isTap() && !m_dragging && m_trial == Trial::None) deselectByTap(at);
        return;
    }
    m_finger = NoFinger;
    if (m_trial == Trial::OnlyShown) {
        if (!m_dragging) return;
        endDrag();
        if (!m_fits) return;
        AddNodeBase(m_node);
        m_plate->setVisible(false);
        return;
    }
    m_touchUp(int(at.x), int(at.y));
    if (isTap() && !m_moved && m_trial == Trial::None) {
        deselectByTap(at);
    } else if (m_dragging) {
        drop();
    } else if (isTap()) {  // beside a node that is tried out
        MoveNodeEnd(!Revert);
    }
}

void ModifyableMap::touchCancelled(Touch* touch) {
    if (touch->getId() != m_finger) return;
    m_finger = NoFinger;
    if (!m_dragging) return;
    endDrag();
    if (m_trial == Trial::None) MoveNodeEnd(Revert);
}

// --- Trying out a new node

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
    deselect();
    SetAdditionalBase(nullptr, nullptr);
    NormalMap::ClearNode();
}

Point ModifyableMap::GetRandomCellByNode(const INode* node) const {
    if (node != m_node || !m_inAir) return NormalMap::GetRandomCellByNode(node);
    return MapGrid::randomRoadCell(m_held, node->footprint().roadRows);
}

void ModifyableMap::onExit() {
    EndTestAddNode();
    NormalMap::onExit();
}
