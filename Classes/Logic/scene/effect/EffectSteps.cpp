// The kinds of steps that effect scripts are made of.
#include <algorithm>
#include <array>
#include <cmath>

#include "Classes/Logic/Object/INode.h"
#include "Classes/Logic/scene/NodeTips.h"
#include "Classes/Logic/scene/effect/EffectPlayer2.h"
#include "engine/base/Random.h"

using namespace engine;

namespace {

// The parameters of each kind are listed beside it. Times are in seconds, opacity is up to 255, `times` 0
// means for ever. Sizes, scales and angles are added to the node's, except by `RotationRepeat` and by kinds
// that begin with "Set".
enum Kind : int16_t {
    Move = 1,        // time, x, y, a `MoveMode`
    Size_,           // time, width, height
    SetPosition,     // x, y; 1: from the node's position
    AnchorPoint,     // x, y
    Rotation,        // time, `InPlane`, degrees; or time, another number, degrees about x, about y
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
    RotationRepeat,  // time, an `Axis`, degrees, pause, times, from
    Shake,           // time of a swing, to x, y, damping, a `ShakeWay`, unused, swings: 1 to 4, else no limit
    SetSize,         // width, height
    MoveRepeat,      // time, x, y; 1: from the node's position; pause, times, curve + 1
    ScaleEasing,     // time, x, y, curve
};
// `ByRandomPart`: by a random part of x and another one of y, forwards or back.
enum MoveMode { ToPoint = 0, ByDistance = 1, ByRandomPart = 2 };
enum Axis { AboutY = 0, AboutX = 1, InPlane = 2 };
enum ShakeWay { ByTurns = 0, AlongX = 1, AlongY = 2 };  // `ByTurns`: changes its axis every four swings

// What a step of each kind needs, in the order of the kinds.
struct Shape {
    Kind kind;
    size_t least;        // the fewest parameters
    int lengthsAt = -1;  // index of the first of two parameters that are lengths on the screen; -1: none are
};
constexpr Shape shapes[] = {
    {Move, 3, 1},        {Size_, 3, 1},       {SetPosition, 2, 0}, {AnchorPoint, 2}, {Rotation, 3},
    {EasingQuart, 3, 1}, {SetVisible, 1},     {Fade, 3},           {SetBlend, 2},    {SetScale, 2},
    {Scale, 3},          {SetRotation, 2},    {ScaleRepeat, 5},    {FadeRepeat, 5},  {Fade2Repeat, 5},
    {Scale2Repeat, 5},   {RotationRepeat, 6}, {Shake, 5, 1},       {SetSize, 2, 0},  {MoveRepeat, 6, 1},
    {ScaleEasing, 3},
};
static_assert(std::size(shapes) == ScaleEasing);  // `ScaleEasing` is the last kind
static_assert([] {
    for (size_t i = 0; i < std::size(shapes); ++i)
        if (size_t(shapes[i].kind) != i + 1) return false;
    return true;
}());

const Shape* shapeOf(int kind) {
    return kind >= 1 && kind <= int(std::size(shapes)) ? &shapes[kind - 1] : nullptr;
}

// Returns the first parameters of a step, which the caller names. Missing ones are 0.
template <size_t Count>
std::array<float, Count> first(const EP_Settings& step) {
    std::array<float, Count> some{};
    std::copy_n(step.parameters.begin(), std::min(Count, step.parameters.size()), some.begin());
    return some;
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
        setOpacityOf(node, opacity);
        if (node.getTag() == int(Tip::Health) || node.getTag() == NodeTips::BarTag) return;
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
        if (count >= 1 && cycle >= count) {
            end(node);
            return true;
        }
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
    int axis = AboutY;
    float base = 0, rate = 0;
    void show(float t, Node& node) override {
        float angle = base + t * rate;
        if (axis == AboutY) node.setRotationY(angle);
        if (axis == AboutX) node.setRotationX(angle);
        if (axis == InPlane) node.setRotation(angle);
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
    int way = ByTurns, most = 255, swings = 0;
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
        if (way == ByTurns && swings == 0) std::swap(alongX, alongY);
        swing();
        return false;
    }
};

// --- Steps that are done at once

void setVisible(Node& node, const EP_Settings& step) {
    const auto [visible, status] = first<2>(step);
    node.setVisible(visible != 0);
    if (step.parameters.size() < 2) return;
    auto* shown = dynamic_cast<INode*>(&node);
    if (!shown && !node.children().empty()) shown = dynamic_cast<INode*>(node.children()[0]);
    if (!shown) return;
    shown->stop();
    if (visible != 0) shown->Play(int(status));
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
    const auto [x, y, fromHere] = first<3>(step);
    switch (step.kind) {
        case SetPosition:
            node.setPosition(Point{x, y} + (int(fromHere) == 1 ? node.getPosition() : Point()));
            break;
        case AnchorPoint: node.setAnchor({x, y}); break;
        case SetVisible: setVisible(node, step); break;
        case SetBlend: {
            const auto [source, destination] = first<2>(step);
            setBlend(node, int(source), int(destination));
            break;
        }
        case SetScale:
            node.setScaleX(x);
            node.setScaleY(y);
            break;
        case SetRotation:
            node.setRotationX(x);
            node.setRotationY(y);
            break;
        case SetSize: {
            const Size size = node.getContentSize();
            if (size.width <= 0 || size.height <= 0) break;
            node.setScaleX(x / size.width);
            node.setScaleY(y / size.height);
            break;
        }
        default: break;
    }
}

// --- Steps that take their time

std::unique_ptr<IEffect> move(Node& node, const EP_Settings& step) {
    const auto [time, x, y, by] = first<4>(step);
    Point way{x, y};
    if (int(by) == ToPoint) way = way - node.getPosition();
    if (int(by) == ByRandomPart) {
        way.x *= 2 * random01() - 1;
        way.y *= 2 * random01() - 1;
    }
    auto effect = std::make_unique<IE_Move>();
    effect->x = Amount(way.x, time);
    effect->y = Amount(way.y, time);
    return effect;
}

std::unique_ptr<IEffect> ease(Node& node, const EP_Settings& step) {
    const auto [time, x, y, curve] = first<4>(step);
    auto effect = std::make_unique<IE_EasingQuart>();
    effect->start = node.getPosition();
    effect->way = {x, y};
    effect->duration = time;
    effect->curve = int(curve);
    return effect;
}

std::unique_ptr<IEffect> scale(Node& node, const EP_Settings& step) {
    const auto [time, x, y] = first<3>(step);
    Point change{x, y};
    if (step.kind == Size_) {
        const Size size = node.getContentSize();
        if (size.width <= 0 || size.height <= 0) return nullptr;
        change = {x / size.width * node.getScaleX(), y / size.height * node.getScaleY()};
    }
    auto effect = std::make_unique<IE_Scale>();
    effect->x = Amount(change.x, time);
    effect->y = Amount(change.y, time);
    return effect;
}

std::unique_ptr<IEffect> easeScale(Node& node, const EP_Settings& step) {
    const auto [time, x, y, curve] = first<4>(step);
    auto effect = std::make_unique<IE_Scale_Easing>();
    effect->base = {node.getScaleX(), node.getScaleY()};
    effect->change = {x, y};
    effect->duration = time;
    effect->curve = int(curve);
    return effect;
}

std::unique_ptr<IEffect> rotate(const EP_Settings& step) {
    const auto [time, axis, degrees, aboutY] = first<4>(step);
    auto effect = std::make_unique<IE_Rotation>();
    if (int(axis) == InPlane) {
        effect->plain = Amount(degrees, time);
    } else {
        effect->x = Amount(degrees, time);
        effect->y = Amount(aboutY, time);
    }
    return effect;
}

std::unique_ptr<IEffect> fade(Node& node, const EP_Settings& step) {
    const auto [time, from, to] = first<3>(step);
    auto effect = std::make_unique<IE_Fade>();
    effect->current = from;
    effect->amount = Amount(to - from, time);
    IE_Fade::setOpacity(node, opacityOf(from));
    return effect;
}

std::unique_ptr<IEffect> shake(Node& node, const EP_Settings& step) {
    const auto [time, x, y, damping, way, unused, most] = first<7>(step);
    auto effect = std::make_unique<IE_Shake>();
    effect->amplitude = Point{x, y} - node.getPosition();
    effect->seconds = time;
    effect->damping = damping;
    effect->way = uint8_t(way);
    if (step.parameters.size() > 6) effect->most = uint8_t(most);
    if (effect->way == AlongX) effect->amplitude.y = 0;
    if (effect->way == AlongY) effect->amplitude.x = 0;
    effect->alongX = effect->way != AlongY;
    effect->alongY = effect->way >= AlongY;
    effect->swing();
    return effect;
}

template <class T>
std::unique_ptr<T> repeating(float time, float pause, float times) {
    auto effect = std::make_unique<T>();
    effect->duration = time;
    effect->pause = pause;
    effect->count = int(times);
    return effect;
}

std::unique_ptr<IEffect> repeatScale(Node& node, const EP_Settings& step) {
    const auto [time, x, y, pause, times] = first<5>(step);
    auto effect = repeating<IE_Scale_Repeat>(time, pause, times);
    effect->back = step.kind == Scale2Repeat;
    effect->base = {node.getScaleX(), node.getScaleY()};
    effect->rate = Point{x, y} * ((effect->back ? 2 : 1) / std::max(time, 1e-6f));
    return effect;
}

std::unique_ptr<IEffect> repeatFade(Node& node, const EP_Settings& step) {
    const auto [time, from, to, pause, times] = first<5>(step);
    auto effect = repeating<IE_Fade_Repeat>(time, pause, times);
    effect->back = step.kind == Fade2Repeat;
    effect->base = from;
    effect->rate = (to - from) * (effect->back ? 2 : 1) / std::max(time, 1e-6f);
    if (effect->back) IE_Fade_Repeat::SetOpacity(node, opacityOf(from));
    return effect;
}

std::unique_ptr<IEffect> repeatRotation(const EP_Settings& step) {
    const auto [time, axis, degrees, pause, times, from] = first<6>(step);
    auto effect = repeating<IE_Rotation_Repeat>(time, pause, times);
    effect->axis = int(axis);
    effect->base = from;
    effect->rate = degrees / std::max(time, 1e-6f);
    return effect;
}

std::unique_ptr<IEffect> repeatMove(Node& node, const EP_Settings& step) {
    const auto [time, x, y, fromHere, pause, times, curve] = first<7>(step);
    auto effect = repeating<IE_Move_Repeat>(time, pause, times);
    effect->start = node.getPosition();
    effect->way = int(fromHere) == 1 ? Point{x, y} : Point{x, y} - effect->start;
    effect->curve = int(curve) - 1;
    // If a script sets the curve to 0, x and y are the distance per second.
    if (step.parameters.size() > 6 && effect->curve < 0) effect->way = effect->way * time;
    return effect;
}

}  // namespace

bool prepareEffectStep(EP_Settings& step, float scale) {
    const Shape* shape = shapeOf(step.kind);
    if (!shape || step.parameters.size() < shape->least) return false;
    if (shape->lengthsAt >= 0)
        for (int i : {0, 1}) step.parameters[size_t(shape->lengthsAt + i)] *= scale;
    switch (step.kind) {
        case Rotation: {  // about two axes, it needs one more parameter
            const auto [time, axis] = first<2>(step);
            return int(axis) == InPlane || step.parameters.size() >= 4;
        }
        case ScaleRepeat:
        case FadeRepeat:
        case Fade2Repeat:
        case Scale2Repeat:
        case RotationRepeat: {
            const auto [time, second, third, pause] = first<4>(step);
            return time + pause > 0;
        }
        case MoveRepeat: {
            const auto [time, x, y, fromHere, pause] = first<5>(step);
            return time + pause > 0;
        }
        default: return true;
    }
}

std::unique_ptr<IEffect> startEffectStep(Node& node, const EP_Settings& step) {
    switch (Kind(step.kind)) {
        case Move: return move(node, step);
        case Size_:
        case Scale: return scale(node, step);
        case Rotation: return rotate(step);
        case Fade: return fade(node, step);
        case EasingQuart: return ease(node, step);
        case ScaleEasing: return easeScale(node, step);
        case Shake: return shake(node, step);
        case ScaleRepeat:
        case Scale2Repeat: return repeatScale(node, step);
        case FadeRepeat:
        case Fade2Repeat: return repeatFade(node, step);
        case RotationRepeat: return repeatRotation(step);
        case MoveRepeat: return repeatMove(node, step);
        case SetPosition:
        case AnchorPoint:
        case SetVisible:
        case SetBlend:
        case SetScale:
        case SetRotation:
        case SetSize: setAtOnce(node, step); break;
    }
    return nullptr;
}
