#include "engine/render/TintedNode.h"

namespace engine {

namespace {

uint8_t times(uint8_t a, uint8_t b) { return uint8_t((a * b + 127) / 255); }
Color3 times(Color3 a, Color3 b) { return {times(a.r, b.r), times(a.g, b.g), times(a.b, b.b)}; }

template <class F>
void eachCarrier(const Node& node, F&& f) {
    for (Node* child : node.children())
        if (auto* carrier = dynamic_cast<ColorCarrier*>(child)) f(*carrier);
}

}  // namespace

void TintedNode::setColor(Color3 color) {
    m_color = color;
    auto* parent = dynamic_cast<ColorCarrier*>(getParent());
    updateDisplayedColor(parent && parent->isCascadeColorEnabled() ? parent->getDisplayedColor() : Color3{});
}

void TintedNode::setOpacity(uint8_t opacity) {
    m_opacity = opacity;
    auto* parent = dynamic_cast<ColorCarrier*>(getParent());
    updateDisplayedOpacity(parent && parent->isCascadeOpacityEnabled() ? parent->getDisplayedOpacity() : 255);
}

void TintedNode::updateDisplayedColor(Color3 parent) {
    m_shownColor = times(m_color, parent);
    if (m_cascadeColor) eachCarrier(*this, [this](ColorCarrier& c) { c.updateDisplayedColor(m_shownColor); });
}

void TintedNode::updateDisplayedOpacity(uint8_t parent) {
    m_shownOpacity = times(m_opacity, parent);
    if (m_cascadeOpacity)
        eachCarrier(*this, [this](ColorCarrier& c) { c.updateDisplayedOpacity(m_shownOpacity); });
}

void TintedNode::setCascadeColorEnabled(bool cascade) {
    if (cascade == m_cascadeColor) return;
    m_cascadeColor = cascade;
    eachCarrier(*this, [&](ColorCarrier& c) { c.updateDisplayedColor(cascade ? m_shownColor : Color3{}); });
}

void TintedNode::setCascadeOpacityEnabled(bool cascade) {
    if (cascade == m_cascadeOpacity) return;
    m_cascadeOpacity = cascade;
    eachCarrier(*this, [&](ColorCarrier& c) { c.updateDisplayedOpacity(cascade ? m_shownOpacity : 255); });
}

void TintedNode::addChild(Node* child, int z, int tag) {
    Node::addChild(child, z, tag);
    auto* carrier = m_cascadeColor || m_cascadeOpacity ? dynamic_cast<ColorCarrier*>(child) : nullptr;
    if (!carrier) return;
    if (m_cascadeColor) carrier->updateDisplayedColor(m_shownColor);
    if (m_cascadeOpacity) carrier->updateDisplayedOpacity(m_shownOpacity);
}

Color4 TintedNode::multiplied() const {
    Color3 c = times(m_shownColor, {m_shownOpacity, m_shownOpacity, m_shownOpacity});
    return {c.r, c.g, c.b, m_shownOpacity};
}

void TintedNode::adoptAlpha(bool premultiplied) {
    if (premultiplied == m_premultiplied) return;
    m_premultiplied = premultiplied;
    m_blend = Blend::usual(premultiplied);
    m_modifyRGB = premultiplied;
}

}  // namespace engine
