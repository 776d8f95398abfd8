#include "Classes/Widgets/RoundMoveCanvas.h"

#include <algorithm>
#include <string>

using namespace engine;

namespace {
constexpr int frontZ = 10000;         // Z order of the item in front; those behind it have lower ones
constexpr float shrinkToBack = 0.5f;  // how much smaller an item at the back is
}  // namespace

RoundMoveCanvas::RoundMoveCanvas(float width, float height, float startAngle)
    : D_Canvas(width, height), m_startAngle(startAngle) {
    SetTouchEnable(false);
    SetZoomEnable(false);
}

RoundMoveCanvas::~RoundMoveCanvas() {
    if (m_ring) m_ring->setDelegate(nullptr);
}

bool RoundMoveCanvas::SetTemplate(D_Canvas* canvas) {
    if (m_template || !canvas) return false;
    m_template = canvas;
    canvas->SetShowTextured(false);  // only its copies are seen
    return true;
}

bool RoundMoveCanvas::SetRoundCanvas(D_Control* area) {
    if (m_area || !area) return false;
    m_ring = QZRoundView::create(area->Width() * 0.5f, area->Height() * 0.5f, m_startAngle);
    if (!m_ring) return false;
    m_area = area;
    area->SetShowTextured(false);
    m_ring->setPosition(area->getPosition());
    m_ring->setDelegate(this);
    addChild(m_ring);
    return true;
}

D_Control* RoundMoveCanvas::Append(bool respread) {
    if (!m_template || !m_ring) return nullptr;
    Ptr<D_Control> item = m_template->Clone();
    if (!Append(item, "Item" + std::to_string(m_items.size() + 1))) return nullptr;
    m_items.push_back(item);
    item->setAnchor({0.5f, 0.5f});
    item->setPlacedByCorner(false);
    m_ring->addPlace();
    if (respread) m_ring->formatChildrenPlace();
    return item;
}

D_Control* RoundMoveCanvas::GetTopChild() const {
    for (D_Control* item : m_items)
        if (item->getZ() == frontZ) return item;
    return nullptr;
}

void RoundMoveCanvas::ClockwiseRotate() {
    if (m_ring) m_ring->turn(1);
}
void RoundMoveCanvas::AnticlockwiseRotate() {
    if (m_ring) m_ring->turn(-1);
}
void RoundMoveCanvas::RelocateContainer(bool animated) {
    if (m_ring) m_ring->relocateContainer(animated);
}

void RoundMoveCanvas::setVisible(bool visible) {
    if (m_ring) m_ring->setVisible(visible);
    D_Canvas::setVisible(visible);
}

void RoundMoveCanvas::relocateNode(const std::vector<Point>& places) {
    const Point corner = m_area->getPosition();
    const int halfWidth = m_area->Width() / 2, halfHeight = m_area->Height() / 2;
    const size_t count = std::min(places.size(), m_items.size());
    std::vector<D_Control*> fromFront;
    for (size_t i = 0; i < count; ++i) {
        m_items[i]->setPosition((1 + places[i].x) * halfWidth + corner.x,
                                (1 + places[i].y) * halfHeight + corner.y);
        fromFront.push_back(m_items[i]);
    }
    // An item that is lower on the screen is closer to the player.
    std::ranges::stable_sort(fromFront, {}, [](const D_Control* item) { return item->getPosition().y; });
    const auto height = float(std::max(1, m_area->Height()));
    for (size_t i = 0; i < fromFront.size(); ++i) {
        D_Control* item = fromFront[i];
        reorder(item, frontZ - int(i));
        item->setScale(1 - (item->getPosition().y - corner.y) / height * shrinkToBack);
    }
}

void RoundMoveCanvas::roundViewStartRotate() {
    if (m_delegate) m_delegate->roundViewStartRotate();
}
void RoundMoveCanvas::roundViewRotating() {
    if (m_delegate) m_delegate->roundViewRotating();
}
void RoundMoveCanvas::roundViewEndRotate() {
    if (m_delegate) m_delegate->roundViewEndRotate();
}
