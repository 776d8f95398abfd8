// The kinds of steps that effect scripts are made of, and their parameters. For a step that takes time, an
// object of a class in EffectMotions.h is made.
#include <algorithm>
#include <array>

#include "Classes/Logic/Object/INode.h"
#include "Classes/Logic/scene/effect/EffectMotions.h"
#include "engine/base/Random.h"
#include "engine/render/Carriers.h"

using namespace engine;

namespace {

// The parameters of each kind are listed beside it. Times are in seconds, opacity is up to 255, `times` 0
// means for ever. Sizes, scales and angles are added to the node's, except by `RotationRepeat` and by kinds
// that begin with "Set". Each kind needs a row in `shapes`.
enum Kind : int16_t {
    Move = 1,        // time, x, y, a `MoveMode`
    ChangeSize,      // time, width, height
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
// `ByTurns`: the node changes its axis every four swings. Other numbers: it shakes along both axes at once.
enum ShakeWay { ByTurns = 0, AlongX = 1, AlongY = 2 };
constexpr int InPlane = IE_Rotation_Repeat::InPlane;

// What a step of each kind needs, in the order of the kinds. Indices are -1 if there is no such parameter.
struct Shape {
    Kind kind;
    size_t least;        // the fewest parameters
    int lengthsAt = -1;  // index of the first of two parameters that are lengths on the screen
    int pauseAt = -1;    // index of the pause between repetitions
};
constexpr Shape shapes[] = {
    {.kind = Move, .least = 3, .lengthsAt = 1},
    {.kind = ChangeSize, .least = 3, .lengthsAt = 1},
    {.kind = SetPosition, .least = 2, .lengthsAt = 0},
    {.kind = AnchorPoint, .least = 2},
    {.kind = Rotation, .least = 3},
    {.kind = EasingQuart, .least = 3, .lengthsAt = 1},
    {.kind = SetVisible, .least = 1},
    {.kind = Fade, .least = 3},
    {.kind = SetBlend, .least = 2},
    {.kind = SetScale, .least = 2},
    {.kind = Scale, .least = 3},
    {.kind = SetRotation, .least = 2},
    {.kind = ScaleRepeat, .least = 5, .pauseAt = 3},
    {.kind = FadeRepeat, .least = 5, .pauseAt = 3},
    {.kind = Fade2Repeat, .least = 5, .pauseAt = 3},
    {.kind = Scale2Repeat, .least = 5, .pauseAt = 3},
    {.kind = RotationRepeat, .least = 6, .pauseAt = 3},
    {.kind = Shake, .least = 5, .lengthsAt = 1},
    {.kind = SetSize, .least = 2, .lengthsAt = 0},
    {.kind = MoveRepeat, .least = 6, .lengthsAt = 1, .pauseAt = 4},
    {.kind = ScaleEasing, .least = 3},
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

// Returns the change per second of a step that repeats.
float rateOf(float change, float time) {
    constexpr float shortest = 1e-6f;
    return change / std::max(time, shortest);
}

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

void setBlend(Node& node, const EP_Settings& step) {
    const auto [source, destination] = first<2>(step);
    for (Node* child : node.children()) {
        auto* blend = dynamic_cast<BlendCarrier*>(child);
        if (auto* color = dynamic_cast<ColorCarrier*>(child); color && blend) {
            color->setOpacityModifyRGB(true);
            blend->setBlend(int(source), int(destination));
        }
    }
    if (auto* blend = dynamic_cast<BlendCarrier*>(&node)) blend->setBlend(int(source), int(destination));
}

void setPosition(Node& node, const EP_Settings& step) {
    const auto [x, y, fromHere] = first<3>(step);
    node.setPosition(Point{x, y} + (int(fromHere) == 1 ? node.getPosition() : Point()));
}

void setSize(Node& node, const EP_Settings& step) {
    const auto [width, height] = first<2>(step);
    const Size size = node.getContentSize();
    if (size.width <= 0 || size.height <= 0) return;
    node.setScaleX(width / size.width);
    node.setScaleY(height / size.height);
}

// --- Steps that take their time

std::unique_ptr<IEffect> move(Node& node, const EP_Settings& step) {
    const auto [time, x, y, mode] = first<4>(step);
    Point way{x, y};
    if (int(mode) == ToPoint) way = way - node.getPosition();
    if (int(mode) == ByRandomPart) {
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

std::unique_ptr<IEffect> scale(Point change, float time) {
    auto effect = std::make_unique<IE_Scale>();
    effect->x = Amount(change.x, time);
    effect->y = Amount(change.y, time);
    return effect;
}

// Returns null for a node without a size.
std::unique_ptr<IEffect> changeSize(Node& node, const EP_Settings& step) {
    const auto [time, width, height] = first<3>(step);
    const Size size = node.getContentSize();
    if (size.width <= 0 || size.height <= 0) return nullptr;
    return scale({width / size.width * node.getScaleX(), height / size.height * node.getScaleY()}, time);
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
    IE_Fade::setOpacity(node, from);
    return effect;
}

std::unique_ptr<IEffect> shake(Node& node, const EP_Settings& step) {
    const auto [time, x, y, damping, way, unused, swings] = first<7>(step);
    auto effect = std::make_unique<IE_Shake>();
    effect->amplitude = Point{x, y} - node.getPosition();
    effect->seconds = time;
    effect->damping = damping;
    effect->most = uint8_t(swings);
    const int axis = uint8_t(way);
    if (axis == AlongX) effect->amplitude.y = 0;
    if (axis == AlongY) effect->amplitude.x = 0;
    effect->byTurns = axis == ByTurns;
    effect->alongX = axis != AlongY;
    effect->alongY = axis >= AlongY;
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

// `returns`: the node changes its scale and changes it back in the same time.
std::unique_ptr<IEffect> repeatScale(Node& node, const EP_Settings& step, bool returns) {
    const auto [time, x, y, pause, times] = first<5>(step);
    auto effect = repeating<IE_Scale_Repeat>(time, pause, times);
    effect->returns = returns;
    effect->base = {node.getScaleX(), node.getScaleY()};
    effect->rate = Point{x, y} * rateOf(returns ? 2 : 1, time);
    return effect;
}

std::unique_ptr<IEffect> repeatFade(Node& node, const EP_Settings& step, bool returns) {
    const auto [time, from, to, pause, times] = first<5>(step);
    auto effect = repeating<IE_Fade_Repeat>(time, pause, times);
    effect->returns = returns;
    effect->base = from;
    effect->rate = rateOf((to - from) * (returns ? 2 : 1), time);
    if (returns) IE_Fade_Repeat::SetOpacity(node, from);
    return effect;
}

std::unique_ptr<IEffect> repeatRotation(const EP_Settings& step) {
    const auto [time, axis, degrees, pause, times, from] = first<6>(step);
    auto effect = repeating<IE_Rotation_Repeat>(time, pause, times);
    effect->axis = int(axis);
    effect->base = from;
    effect->rate = rateOf(degrees, time);
    return effect;
}

std::unique_ptr<IEffect> repeatMove(Node& node, const EP_Settings& step) {
    const auto [time, x, y, fromHere, pause, times, curve] = first<7>(step);
    auto effect = repeating<IE_Move_Repeat>(time, pause, times);
    effect->start = node.getPosition();
    effect->way = int(fromHere) == 1 ? Point{x, y} : Point{x, y} - effect->start;
    effect->curve = int(curve) - 1;
    // If a script sets the curve to 0, x and y are the distance per second.
    const bool hasCurve = step.parameters.size() > 6;
    if (hasCurve && effect->curve < 0) effect->way = effect->way * time;
    return effect;
}

}  // namespace

bool prepareEffectStep(EP_Settings& step, float scale) {
    const Shape* shape = shapeOf(step.kind);
    std::vector<float>& parameters = step.parameters;
    if (!shape || parameters.size() < shape->least) return false;
    if (shape->lengthsAt >= 0)
        for (int i : {0, 1}) parameters[size_t(shape->lengthsAt + i)] *= scale;
    if (shape->pauseAt >= 0) {  // a repetition that takes no time would never end
        const float time = parameters[0], pause = parameters[size_t(shape->pauseAt)];
        return time + pause > 0;
    }
    if (step.kind == Rotation) {  // about two axes, it needs one more parameter
        const auto [time, axis] = first<2>(step);
        return int(axis) == InPlane || parameters.size() >= 4;
    }
    return true;
}

std::unique_ptr<IEffect> startEffectStep(Node& node, const EP_Settings& step) {
    const auto [x, y] = first<2>(step);  // the two values of steps that only set these
    constexpr bool returns = true;
    switch (Kind(step.kind)) {
        case SetPosition: setPosition(node, step); break;
        case AnchorPoint: node.setAnchor({x, y}); break;
        case SetVisible: setVisible(node, step); break;
        case SetBlend: setBlend(node, step); break;
        case SetScale:
            node.setScaleX(x);
            node.setScaleY(y);
            break;
        case SetRotation:
            node.setRotationX(x);
            node.setRotationY(y);
            break;
        case SetSize: setSize(node, step); break;

        case Move: return move(node, step);
        case ChangeSize: return changeSize(node, step);
        case Scale: {
            const auto [time, changeX, changeY] = first<3>(step);
            return scale({changeX, changeY}, time);
        }
        case Rotation: return rotate(step);
        case Fade: return fade(node, step);
        case EasingQuart: return ease(node, step);
        case ScaleEasing: return easeScale(node, step);
        case Shake: return shake(node, step);
        case ScaleRepeat: return repeatScale(node, step, !returns);
        case Scale2Repeat: return repeatScale(node, step, returns);
        case FadeRepeat: return repeatFade(node, step, !returns);
        case Fade2Repeat: return repeatFade(node, step, returns);
        case RotationRepeat: return repeatRotation(step);
        case MoveRepeat: return repeatMove(node, step);
    }
    return nullptr;
}
