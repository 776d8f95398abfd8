// The 21 kinds of steps that effect scripts are made of.
#include <algorithm>
#include <cmath>

#include "Classes/Logic/Object/INode.h"
#include "Classes/Logic/scene/effect/EffectPlayer2.h"
#include "engine/base/Random.h"

using namespace engine;

namespace {

// The parameters of each kind are listed beside it, beginning with p[0]. Times are in seconds, opacity is up
// to 255, `times` 0 means for ever. Sizes, scales and angles are added to the node's, except by kinds that
// begin with "Set".
enum Kind {
    Move = 1,        // time, x, y; 0: to (x, y), 1: by (x, y), 2: by a random part of it, in any direction
    Size_,           // time, width, height
    SetPosition,     // x, y; 1: from the node's position
    AnchorPoint,     // x, y
    Rotation,        // time, 2, degrees; or time, another number, degrees about x, about y
    EasingQuart,     // time, x, y from the node's position, curve
    SetVisible,      // not 0: visible; the status that it then plays
    Fade,            // time, from, to
    SetBlend,        // source, destination
    SetScale,        // x, y
    Scale,           // time, x, y
    SetRotation,     // degrees about x, about y
    ScaleRepeat,     // time, x, y, pause, times
    FadeRepeat,      // time, from, to, pause, times
    Fade2Repeat,     // time there and back, from, to, pause, times
    Scale2Repeat,    // time there and back, x, y, pause, times
    RotationRepeat,  // time, 0: about y, 1: about x, 2: in the plane; degrees, pause, times, from
    Shake,           // time of a swing, x, y, damping, `IE_Shake::mode`, unused, most swings
    SetSize,         // width, height
    MoveRepeat,      // time, x, y; 1: from the node's position; pause, times, curve + 1
    ScaleEasing,     // time, x, y, curve
    kinds
};

// The fewest parameters of a kind, and which of them are lengths on the screen.
struct Shape {
    size_t least;
    int firstLength, lengths;
};
constexpr Shape shapes[kinds] = {{},        {3, 1, 2}, {3, 1, 2}, {2, 0, 2}, {2, 0, 0}, {3, 0, 0},
                                 {3, 1, 2}, {1, 0, 0}, {3, 0, 0}, {2, 0, 0}, {2, 0, 0}, {3, 0, 0},
                                 {2, 0, 0}, {5, 0, 0}, {5, 0, 0}, {5, 0, 0}, {5, 0, 0}, {6, 0, 0},
                                 {5, 1, 2}, {2, 0, 2}, {6, 1, 2}, {3, 0, 0}};

float parameter(const EP_Settings& step, size_t index, float otherwise) {
    return index < step.parameters.size() ? step.parameters[index] : otherwise;
}

// An amount that is used up at an even rate. The parts add up to it exactly.
class Amount {
public:
    Amount() = default;
    Amount(float amount, float seconds) : m_left(amount), m_rate(seconds > 0 ? amount / seconds : 0) {}
    float spend(float dt) {
        float step = dt * m_rate;
        if (m_rate == 0 || std::abs(m_left) <= std::abs(step)) step = m_left;
        m_left -= step;
        return step;
    }
    bool spent() const { return m_left == 0; }

private:
    float m_left = 0, m_rate = 0;
};

// --- Steps that change values at an even rate

struct IE_Move : IEffect {
    Amount x, y;
    bool update(float dt, Node& node) override {
        node.setPosition(node.getPosition() + Point{x.spend(dt), y.spend(dt)});
        return x.spent() && y.spent();
    }
};

struct IE_Scale : IEffect {  // also for sizes
    Amount x, y;
    bool update(float dt, Node& node) override {
        node.setScaleX(node.getScaleX() + x.spend(dt));
        node.setScaleY(node.getScaleY() + y.spend(dt));
        return x.spent() && y.spent();
    }
};

struct IE_Rotation : IEffect {
    Amount plain, x, y;
    bool update(float dt, Node& node) override {
        if (!plain.spent()) node.setRotation(node.getRotation() + plain.spend(dt));
        if (!x.spent()) node.setRotationX(node.getRotationX() + x.spend(dt));
        if (!y.spent()) node.setRotationY(node.getRotationY() + y.spend(dt));
        return plain.spent() && x.spent() && y.spent();
    }
};

uint8_t opacityOf(float value) { return uint8_t(std::clamp(int(value), 0, 255)); }

void setOpacityOf(Node& node, uint8_t opacity) {
    auto* carrier = dynamic_cast<ColorCarrier*>(&node);
    if (!carrier) return;
    carrier->setOpacityModifyRGB(true);
    carrier->setOpacity(opacity);
}

struct IE_Fade : IEffect {
    Amount amount;
    float current = 0;

    // Changes the node and all below it, except what is below hit-point tips and their bars.
    static void setOpacity(Node& node, uint8_t opacity) {
        constexpr int hitPointTip = 200, tipBar = 250;
        setOpacityOf(node, opacity);
        if (node.getTag() == hitPointTip || node.getTag() == tipBar) return;
        for (Node* child : node.children()) setOpacity(*child, opacity);
    }
    bool update(float dt, Node& node) override {
        current += amount.spend(dt);
        setOpacity(node, opacityOf(current));
        return amount.spent();
    }
};

// --- Steps that follow a curve

struct IE_EasingQuart : IEffect {
    Point start, way;
    float duration = 0, elapsed = 0;
    int curve = 0;
    bool update(float dt, Node& node) override {
        elapsed += dt;
        float part = EffectTool::Elastic(curve, duration, elapsed);
        node.setPosition(start + way * part);
        return part == 1;
    }
};

struct IE_Scale_Easing : IEffect {
    Point base, change;
    float duration = 0, elapsed = 0;
    int curve = 0;
    bool update(float dt, Node& node) override {
        elapsed += dt;
        float part = EffectTool::Elastic(curve, duration, elapsed);
        node.setScaleX(base.x + part * change.x);
        node.setScaleY(base.y + part * change.y);
        return part == 1;
    }
};

// --- Steps that repeat

// Repeats a cycle and a pause `count` times; 0: for ever.
struct Repeating : IEffect {
    float duration = 0, pause = 0, elapsed = 0;
    int count = 0;
    bool holding = false;

    virtual void show(float t, Node& node) = 0;  // within the cycle
    virtual void hold(Node& node) { show(duration, node); }
    virtual void end(Node& node) { show(duration, node); }

    bool update(float dt, Node& node) override {
        elapsed += dt;
        float period = duration + pause;
        int cycle = int(elapsed / period);
        if (count >= 1 && cycle >= count) return end(node), true;
        float t = elapsed - period * float(cycle);
        if (t <= duration) {
            holding = false;
            show(t, node);
        } else if (!holding) {
            holding = true;
            hold(node);
        }
        return false;
    }
    // Rises until the middle of a cycle, then falls.
    float wave(float t) const { return t < duration * 0.5f ? t : duration - t; }
};

struct IE_Scale_Repeat : Repeating {
    Point base, rate;
    bool back = false;  // goes back within the cycle
    void show(float t, Node& node) override {
        Point scale = base + rate * (back ? wave(t) : t);
        node.setScaleX(scale.x);
        node.setScaleY(scale.y);
    }
    void end(Node& node) override {
        if (back) show(duration, node);
    }
};

struct IE_Fade_Repeat : Repeating {
    float base = 0, rate = 0;
    bool back = false;
    // Changes the node and its direct children.
    static void SetOpacity(Node& node, uint8_t opacity) {
        for (Node* child : node.children()) setOpacityOf(*child, opacity);
        setOpacityOf(node, opacity);
    }
    void show(float t, Node& node) override {
        SetOpacity(node, opacityOf(base + rate * (back ? wave(t) : t)));
    }
};

struct IE_Rotation_Repeat : Repeating {
    int axis = 0;
    float base = 0, rate = 0;
    void show(float t, Node& node) override {
        float angle = base + t * rate;
        if (axis == 0) node.setRotationY(angle);
        if (axis == 1) node.setRotationX(angle);
        if (axis == 2) node.setRotation(angle);
    }
};

struct IE_Move_Repeat : Repeating {
    Point start, way;
    int curve = -1;  // -1: at an even speed
    void show(float t, Node& node) override {
        float part = curve >= 0 ? EffectTool::Elastic(curve, duration, t) : duration > 0 ? t / duration : 1;
        node.setPosition(start + way * part);
    }
    void hold(Node& node) override { node.setPosition(start + way); }
    void end(Node& node) override { hold(node); }
};

// Swings to one side, back, to the other side and back; weaker after every fourth swing.
struct IE_Shake : IEffect {
    Point amplitude;
    float seconds = 0, damping = 0;
    int mode = 0, most = 255, swings = 0;  // mode 0 changes its axis every four swings
    bool alongX = true, alongY = false;
    Amount x, y;

    void swing() {
        x = Amount(alongX ? amplitude.x : 0, seconds);
        y = Amount(alongY ? amplitude.y : 0, seconds);
    }
    bool update(float dt, Node& node) override {
        node.setPosition(node.getPosition() + Point{x.spend(dt), y.spend(dt)});
        if (!x.spent() || !y.spent()) return false;
        ++swings;
        if (most != 0 && swings == most) return true;
        if (std::abs(amplitude.x) < 1 && std::abs(amplitude.y) < 1) return true;
        for (auto [active, size] : {std::pair(alongX, &amplitude.x), std::pair(alongY, &amplitude.y)}) {
            if (!active) continue;
            if (swings % 4 == 0) {
                *size *= damping;
                swings = 0;
            }
            if (swings % 2 == 1) *size = -*size;
        }
        if (mode == 0 && swings == 0) std::swap(alongX, alongY);
        swing();
        return false;
    }
};

// --- Steps that are done at once

void setVisible(Node& node, const EP_Settings& step) {
    bool visible = step.parameters[0] != 0;
    node.setVisible(visible);
    if (step.parameters.size() < 2) return;
    auto* shown = dynamic_cast<INode*>(&node);
    if (!shown && !node.children().empty()) shown = dynamic_cast<INode*>(node.children()[0]);
    if (!shown) return;
    shown->stop();
    if (visible) shown->Play(int(step.parameters[1]));
}

void setBlend(Node& node, int source, int destination) {
    for (Node* child : node.children()) {
        auto* blend = dynamic_cast<BlendCarrier*>(child);
        if (auto* color = dynamic_cast<ColorCarrier*>(child); color && blend) {
            color->setOpacityModifyRGB(true);
            blend->setBlend(source, destination);
        }
    }
    if (auto* blend = dynamic_cast<BlendCarrier*>(&node)) blend->setBlend(source, destination);
}

void setAtOnce(Node& node, const EP_Settings& step) {
    const auto& p = step.parameters;
    const Size size = node.getContentSize();
    switch (step.kind) {
        case SetPosition:
            node.setPosition(Point{p[0], p[1]} +
                             (int(parameter(step, 2, 0)) == 1 ? node.getPosition() : Point()));
            break;
        case AnchorPoint: node.setAnchor({p[0], p[1]}); break;
        case SetVisible: setVisible(node, step); break;
        case SetBlend: setBlend(node, int(p[0]), int(p[1])); break;
        case SetScale:
            node.setScaleX(p[0]);
            node.setScaleY(p[1]);
            break;
        case SetRotation:
            node.setRotationX(p[0]);
            node.setRotationY(p[1]);
            break;
        case SetSize:
            if (size.width <= 0 || size.height <= 0) break;
            node.setScaleX(p[0] / size.width);
            node.setScaleY(p[1] / size.height);
            break;
        default: break;
    }
}

// --- Steps that take their time

template <class T>
std::unique_ptr<T> repeating(const EP_Settings& step, size_t pauseAt) {
    auto effect = std::make_unique<T>();
    effect->duration = step.parameters[0];
    effect->pause = step.parameters[pauseAt];
    effect->count = int(step.parameters[pauseAt + 1]);
    return effect;
}

std::unique_ptr<IEffect> shake(Node& node, const EP_Settings& step) {
    const auto& p = step.parameters;
    auto effect = std::make_unique<IE_Shake>();
    effect->amplitude = Point{p[1], p[2]} - node.getPosition();
    effect->seconds = p[0];
    effect->damping = p[3];
    effect->mode = uint8_t(p[4]);
    effect->most = uint8_t(parameter(step, 6, 255));
    if (effect->mode == 1) effect->amplitude.y = 0;
    if (effect->mode == 2) effect->amplitude.x = 0;
    effect->alongX = effect->mode != 2;
    effect->alongY = effect->mode >= 2;
    effect->swing();
    return effect;
}

std::unique_ptr<IEffect> move(Node& node, const EP_Settings& step) {
    const auto& p = step.parameters;
    Point way = Point{p[1], p[2]};
    int mode = int(parameter(step, 3, 0));
    if (mode == 0) way = way - node.getPosition();
    if (mode == 2) {
        way.x *= 2 * random01() - 1;
        way.y *= 2 * random01() - 1;
    }
    auto effect = std::make_unique<IE_Move>();
    effect->x = Amount(way.x, p[0]);
    effect->y = Amount(way.y, p[0]);
    return effect;
}

std::unique_ptr<IEffect> repeat(Node& node, const EP_Settings& step) {
    const auto& p = step.parameters;
    switch (step.kind) {
        case ScaleRepeat:
        case Scale2Repeat: {
            auto effect = repeating<IE_Scale_Repeat>(step, 3);
            effect->back = step.kind == Scale2Repeat;
            effect->base = {node.getScaleX(), node.getScaleY()};
            effect->rate = Point{p[1], p[2]} * ((effect->back ? 2 : 1) / std::max(p[0], 1e-6f));
            return effect;
        }
        case FadeRepeat:
        case Fade2Repeat: {
            auto effect = repeating<IE_Fade_Repeat>(step, 3);
            effect->back = step.kind == Fade2Repeat;
            effect->base = p[1];
            effect->rate = (p[2] - p[1]) * (effect->back ? 2 : 1) / std::max(p[0], 1e-6f);
            if (effect->back) IE_Fade_Repeat::SetOpacity(node, opacityOf(p[1]));
            return effect;
        }
        case RotationRepeat: {
            auto effect = repeating<IE_Rotation_Repeat>(step, 3);
            effect->axis = int(p[1]);
            effect->base = p[5];
            effect->rate = p[2] / std::max(p[0], 1e-6f);
            return effect;
        }
        case MoveRepeat: {
            auto effect = repeating<IE_Move_Repeat>(step, 4);
            effect->start = node.getPosition();
            effect->way = int(p[3]) == 1 ? Point{p[1], p[2]} : Point{p[1], p[2]} - effect->start;
            effect->curve = int(parameter(step, 6, 0)) - 1;
            // If a script sets the curve to 0, x and y are the distance per second.
            if (p.size() > 6 && effect->curve < 0) effect->way = effect->way * effect->duration;
            return effect;
        }
        default: return nullptr;
    }
}

}  // namespace

bool prepareEffectStep(EP_Settings& step, float scale) {
    if (step.kind < Move || step.kind >= kinds || step.parameters.size() < shapes[step.kind].least)
        return false;
    auto& p = step.parameters;
    const Shape& shape = shapes[step.kind];
    for (int i = 0; i < shape.lengths; ++i) p[size_t(shape.firstLength + i)] *= scale;
    // Rotation about two axes needs one more parameter.
    if (step.kind == Rotation && int(p[1]) != 2 && p.size() < 4) return false;
    switch (step.kind) {
        case ScaleRepeat:
        case FadeRepeat:
        case Fade2Repeat:
        case Scale2Repeat:
        case RotationRepeat: return p[0] + p[3] > 0;
        case MoveRepeat: return p[0] + p[4] > 0;
        default: return true;
    }
}

std::unique_ptr<IEffect> startEffectStep(Node& node, const EP_Settings& step) {
    const auto& p = step.parameters;
    const Point scale{node.getScaleX(), node.getScaleY()};
    switch (step.kind) {
        case Move: return move(node, step);
        case Size_:
        case Scale: {
            auto effect = std::make_unique<IE_Scale>();
            Point change{p[1], p[2]};
            if (step.kind == Size_) {
                const Size size = node.getContentSize();
                if (size.width <= 0 || size.height <= 0) return nullptr;
                change = {p[1] / size.width * scale.x, p[2] / size.height * scale.y};
            }
            effect->x = Amount(change.x, p[0]);
            effect->y = Amount(change.y, p[0]);
            return effect;
        }
        case Rotation: {
            auto effect = std::make_unique<IE_Rotation>();
            if (int(p[1]) == 2) {
                effect->plain = Amount(p[2], p[0]);
            } else {
                effect->x = Amount(p[2], p[0]);
                effect->y = Amount(p[3], p[0]);
            }
            return effect;
        }
        case Fade: {
            auto effect = std::make_unique<IE_Fade>();
            effect->current = p[1];
            effect->amount = Amount(p[2] - p[1], p[0]);
            IE_Fade::setOpacity(node, opacityOf(p[1]));
            return effect;
        }
        case EasingQuart: {
            auto effect = std::make_unique<IE_EasingQuart>();
            effect->start = node.getPosition();
            effect->way = {p[1], p[2]};
            effect->duration = p[0];
            effect->curve = int(parameter(step, 3, 0));
            return effect;
        }
        case ScaleEasing: {
            auto effect = std::make_unique<IE_Scale_Easing>();
            effect->base = scale;
            effect->change = {p[1], p[2]};
            effect->duration = p[0];
            effect->curve = int(parameter(step, 3, 0));
            return effect;
        }
        case Shake: return shake(node, step);
        case ScaleRepeat:
        case Scale2Repeat:
        case FadeRepeat:
        case Fade2Repeat:
        case RotationRepeat:
        case MoveRepeat: return repeat(node, step);
        default: return setAtOnce(node, step), nullptr;
    }
}
