// The touches of a map: which of them are taps, and which node they hit.
#include <algorithm>
#include <ranges>

#include "Classes/Logic/scene/map/IScrollView.h"
#include "Classes/Logic/scene/map/NormalMap.h"
#include "Classes/Logic/scene/node/NodeInfo.h"
#include "Classes/Logic/scene/node/NodeManager.h"
#include "engine/render/SolidPicture.h"
#include "engine/render/Sprite.h"

using namespace engine;

bool NormalMap::isPan(const Touch* touch) const { return m_scroll->isDraggedBy(*touch); }

int NormalMap::fingers() const { return m_scroll->TouchedCount(); }

void NormalMap::fingerCame() { m_panned = m_panned && fingers() > 1; }
void NormalMap::fingerMoved(const Touch* touch) { m_panned = m_panned || isPan(touch); }

bool NormalMap::fingerDown(const Touch* touch) {
    const Point at = ScenePointToMapPoint(touch->getLocation());
    return m_touchDown(int(at.x), int(at.y));
}

void NormalMap::tapped(Point window) {
    const Point at = ScenePointToMapPoint(window);
    int area = -1;
    INode* node = GetNodeByPoint(at, nullptr, &area);
    if (!node) node = GetNodeByNodeSize(at, nullptr, area < 0 ? &area : nullptr);
    m_touched(area, int(at.x), int(at.y), node);
}

bool NormalMap::touchBegan(Touch* touch) {
    fingerCame();
    m_holding = m_heldTouch.live > 0 && fingers() < 2;
    m_remaining = m_heldTouch;
    m_heldAt = ScenePointToMapPoint(touch->getLocation());
    if (fingerDown(touch)) m_holding = false;  // the scene uses this finger, so it doesn't tap while held
    return true;
}

void NormalMap::touchMoved(Touch* touch) {
    fingerMoved(touch);
    if (!m_holding) return;
    if (m_remaining.live <= 0) {
        m_heldAt = ScenePointToMapPoint(touch->getLocation());
    } else if (isPan(touch)) {
        m_holding = false;
        SetOffsetStatus(false);
    } else {  // the finger only counts as held when it has rested long enough
        m_remaining.live = std::max(m_remaining.live, m_heldTouch.live - float(touch->getRestTime() / 1000));
    }
}

void NormalMap::touchEnded(Touch* touch) {
    SetOffsetStatus(false);
    m_holding = false;
    fingerMoved(touch);
    if (isTap()) tapped(touch->getLocation());
}

// Called when the system takes the touch away, for example for a phone call: it doesn't tap.
void NormalMap::touchCancelled(Touch*) {
    SetOffsetStatus(false);
    m_holding = false;
}

void NormalMap::CheckContinueTouch(float dt) {
    if (!m_holding || !m_touched) return;
    if (m_remaining.live > 0) {
        m_remaining.live -= dt;
        if (m_remaining.live > 0) return;
        SetOffsetStatus(true);
        m_untilNextTap = m_remaining.interval;
        return;
    }
    if (m_remaining.untilTwiceAsFast > 0) m_remaining.untilTwiceAsFast -= dt;
    m_untilNextTap -= dt;
    if (m_untilNextTap > 0) return;
    m_untilNextTap = m_remaining.untilTwiceAsFast > 0 ? m_remaining.interval : m_remaining.interval / 2;
    m_touched(MainArea, int(m_heldAt.x), int(m_heldAt.y), nullptr);
}

// --- Finding nodes

bool NormalMap::NodeTouched(INode* node, Point map) {
    if (node->nodeType() == NodeType::Composite) return node->NodeTouched(map);
    const Size half = node->getContentSize() * (NodeManager::GetInstance()->scaleBase() * 0.5f);
    const Point offset = map - node->getPosition();
    return std::abs(int(offset.x)) < half.width && std::abs(int(offset.y)) < half.height;
}

// Whether a node's picture is opaque at a point.
static bool isDrawnAt(INode* node, Point world) {
    if (const auto* parts = node->GetNodeList())
        return std::ranges::any_of(*parts, [=](INode* part) { return isDrawnAt(part, world); });
    const Sprite* picture = node->GetTextureBase();
    return picture && picture->isVisible() &&
           isSolidAt(*picture, picture->toWorldTransform().inverse().apply(world));
}

INode* NormalMap::GetNodeByPoint(Point map, Point* cell, int* area) const {
    int areaThere = -1;
    const Point at = m_grid.GetCellPosition(int(map.x), int(map.y), &areaThere);
    if (area) *area = areaThere;
    if (cell) *cell = areaThere < 0 ? map : at;
    INode* node = areaThere < 0 ? nullptr : m_grid.GetNodeByCell(areaThere, int(at.x), int(at.y));
    if (!node) return nullptr;
    // The node that is drawn in front gets the tap, such as a lantern that hides the building behind it.
    const Point world = m_nodes->toWorld(map);
    for (Node* child : std::views::reverse(m_nodes->children())) {
        if (child == node) break;  // all further nodes are drawn behind `node`
        INode* other = nodeOf(child);
        if (other && other->area == areaThere && NodeTouched(other, map) && isDrawnAt(other, world))
            return other;
    }
    return node;
}

// The ground behind a building is hidden. Its picture is wider than its cells and ends below them; there the
// grass is visible.
bool NormalMap::hidesPoint(const INode* node, Point map) const {
    const AreaInfo* area = m_grid.GetAreaInfo(node->area);
    const NodeBaseInfo base = node->footprint();
    if (!area || !base.baseWidth) return true;
    const CellBlock block = blockOf(node, node->column, node->row);
    const float quarterWidth = float(area->CellWidth) / 4, quarterHeight = float(area->CellHeight) / 4;
    const Point middle =
        m_grid.GetMapPositionByCell(node->area, block.column, block.row, CellPoint::TopCorner) +
        Point{float(block.width - block.height) * quarterWidth,
              -float(block.width + block.height) * quarterHeight};
    const float halfHouse = float(base.baseWidth + base.baseHeight) * quarterWidth;
    return std::abs(map.x - middle.x) < halfHouse && map.y >= middle.y;
}

INode* NormalMap::GetNodeByNodeSize(Point map, Point* cell, int* area) const {
    for (Node* child : m_nodes->children()) {
        INode* node = nodeOf(child);
        if (!node || node->area < 0 || !NodeTouched(node, map) || !hidesPoint(node, map)) continue;
        if (area) *area = node->area;
        if (cell) *cell = {float(node->column), float(node->row)};
        return node;
    }
    return nullptr;
}
