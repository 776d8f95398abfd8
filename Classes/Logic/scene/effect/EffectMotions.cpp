#include "Classes/Logic/scene/effect/EffectMotions.h"

#include <algorithm>
#include <cmath>

#include "Classes/Logic/scene/NodeTips.h"
#include "engine/render/Carriers.h"

using namespace engine;

namespace {

// Changes the opacity of the node, but not that of its children.
void setOwnOpacity(Node& node, float opacity) {
    auto* carrier = dynamic_cast<ColorCarrier*>(&node);
    if (!carrier) return;
    carrier->setOpacityModifyRGB(true);
    carrier->setOpacity(uint8_t(std::clamp(int(opacity), 0, 255)));
}

}  // namespace

float Amount::spend(float dt) {
    float part = dt * m_rate;
    if (m_rate == 0 || std::abs(m_left) <= std::abs(part)) part = m_left;
    m_left -= part;
    return part;
}

// --- Steps that change values at an even rate

bool IE_Move::update(float dt, Node& node) {
    node.setPosition(node.getPosition() + Point{x.spend(dt), y.spend(dt)});
    return x.spent() && y.spent();
}

bool IE_Scale::update(float dt, Node& node) {
    node.setScaleX(node.getScaleX() + x.spend(dt));
    node.setScaleY(node.getScaleY() + y.spend(dt));
    return x.spent() && y.spent();
}

bool IE_Rotation::update(float dt, Node& node) {
    if (!plain.spent()) node.setRotation(node.getRotation() + plain.spend(dt));
    if (!x.spent()) node.setRotationX(node.getRotationX() + x.spend(dt));
    if (!y.spent()) node.setRotationY(node.getRotationY() + y.spend(dt));
    return plain.spent() && x.spent() && y.spent();
}

void IE_Fade::setOpacity(Node& node, float opacity) {
    setOwnOpacity(node, opacity);
    if (node.getTag() == int(Tip::Health) || node.getTag() == NodeTips::BarTag) return;
    for (Node* child : node.children()) setOpacity(*child, opacity);
}

bool IE_Fade::update(float dt, Node& node) {
    current += amount.spend(dt);
    setOpacity(node, current);
    return amount.spent();
}

// --- Steps that follow a curve

bool IE_EasingQuart::update(float dt, Node& node) {
    elapsed += dt;
    const float part = EffectTool::Elastic(curve, duration, elapsed);
    node.setPosition(start + way * part);
    return part == 1;
}

bool IE_Scale_Easing::update(float dt, Node& node) {
    elapsed += dt;
    const float part = EffectTool::Elastic(curve, duration, elapsed);
    node.setScaleX(base.x + part * change.x);
    node.setScaleY(base.y + part * change.y);
    return part == 1;
}

// --- Steps that repeat

bool Repeating::update(float dt, Node& node) {
    m_elapsed += dt;
    const float period = duration + pause;
    const int cycle = int(m_elapsed / period);
    if (count >= 1 && cycle >= count) {
        end(node);
        return true;
    }
    const float t = m_elapsed - period * float(cycle);
    if (t <= duration) {
        m_holds = false;
        show(t, node);
    } else if (!m_holds) {
        m_holds = true;
        hold(node);
    }
    return false;
}

void IE_Scale_Repeat::show(float t, Node& node) {
    const Point scale = base + rate * (returns ? wave(t) : t);
    node.setScaleX(scale.x);
    node.setScaleY(scale.y);
}

void IE_Scale_Repeat::end(Node& node) {
    if (returns) show(duration, node);  // if `returns` is false, the node keeps its last scale
}

void IE_Fade_Repeat::SetOpacity(Node& node, float opacity) {
    for (Node* child : node.children()) setOwnOpacity(*child, opacity);
    setOwnOpacity(node, opacity);
}

void IE_Fade_Repeat::show(float t, Node& node) { SetOpacity(node, base + rate * (returns ? wave(t) : t)); }

void IE_Rotation_Repeat::show(float t, Node& node) {
    const float angle = base + t * rate;
    if (axis == AboutY) node.setRotationY(angle);
    if (axis == AboutX) node.setRotationX(angle);
    if (axis == InPlane) node.setRotation(angle);
}

void IE_Move_Repeat::show(float t, Node& node) {
    float part = 1;
    if (curve >= 0)
        part = EffectTool::Elastic(curve, duration, t);
    else if (duration > 0)
        part = t / duration;
    node.setPosition(start + way * part);
}

// --- Shaking

void IE_Shake::swing() {
    m_x = Amount(alongX ? amplitude.x : 0, seconds);
    m_y = Amount(alongY ? amplitude.y : 0, seconds);
}

bool IE_Shake::update(float dt, Node& node) {
    constexpr int round = 4;
    node.setPosition(node.getPosition() + Point{m_x.spend(dt), m_y.spend(dt)});
    if (!m_x.spent() || !m_y.spent()) return false;
    ++m_swings;
    const bool isWeak = std::abs(amplitude.x) < 1 && std::abs(amplitude.y) < 1;
    if (m_swings == most || isWeak) return true;

    const bool isRoundOver = m_swings == round;
    const bool changesSide = m_swings % 2 == 1;
    float factor = changesSide ? -1 : 1;
    if (isRoundOver) factor = damping;
    if (alongX) amplitude.x *= factor;
    if (alongY) amplitude.y *= factor;
    if (isRoundOver) {
        m_swings = 0;
        if (byTurns) std::swap(alongX, alongY);
    }
    swing();
    return false;
}
