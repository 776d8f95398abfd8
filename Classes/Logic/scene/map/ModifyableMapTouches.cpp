// How fingers drag the selected node, and deselect it.
#include "Classes/Logic/scene/map/ModifyableMap.h"
#include "Classes/Logic/scene/node/NodeInfo.h"

using namespace engine;

static constexpr bool Revert = true;  // parameter of `MoveNodeEnd`

bool ModifyableMap::isTouched(Point map) const {
    int area = -1;
    const Point cell = grid().GetCellPosition(int(map.x), int(map.y), &area);
    if (!m_node || area != m_node->area) return false;
    const CellBlock block = blockOf(m_node, m_node->column, m_node->row);
    const bool isOnPicture = NodeTouched(m_node, map) && hidesPoint(m_node, map);
    // The column to the right of the cells and the row below them count, too.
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
        if (!m_node) return;  // the scene has removed the node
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
    m_line->SetFits(fits);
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
    constexpr bool finished = false;  // false: the node stays selected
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
    if (m_finger != NoFinger && isLocked()) return false;  // other fingers are ignored during a drag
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
    } else if (isTap()) {  // a tap beside a node that is tried out
        MoveNodeEnd(!Revert);
    }
}

void ModifyableMap::touchCancelled(Touch* touch) {
    if (touch->getId() != m_finger) return;
    m_finger = NoFinger;
    const Point at = touch->getLocation();
    m_touchUp(int(at.x), int(at.y));
    if (!m_dragging) return;
    endDrag();
    if (m_trial == Trial::None) MoveNodeEnd(Revert);
}
