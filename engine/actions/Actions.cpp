#include "engine/actions/Actions.h"

#include <algorithm>
#include <cmath>
#include <numbers>

#include "engine/render/ProgressTimer.h"
#include "engine/scene/Node.h"

namespace engine {

namespace {
float between(float begin, float end, float t) { return t >= 1 ? end : begin + (end - begin) * t; }
Point between(Point begin, Point end, float t) {
    return {between(begin.x, end.x, t), between(begin.y, end.y, t)};
}
}  // namespace

Delay* Delay::create(float seconds) { return autoreleased(new Delay(seconds)); }
MoveBy* MoveBy::create(float seconds, Point offset) { return autoreleased(new MoveBy(seconds, offset)); }
MoveTo* MoveTo::create(float seconds, Point end) { return autoreleased(new MoveTo(seconds, end)); }
JumpTo* JumpTo::create(float seconds, Point end, float height, int jumps) {
    return autoreleased(new JumpTo(seconds, end, height, jumps));
}
BezierTo* BezierTo::create(float seconds, Point control1, Point control2, Point end) {
    return autoreleased(new BezierTo(seconds, control1, control2, end));
}
ScaleTo* ScaleTo::create(float seconds, float x, float y) {
    return autoreleased(new ScaleTo(seconds, {x, y}));
}
ScaleBy* ScaleBy::create(float seconds, float x, float y) {
    return autoreleased(new ScaleBy(seconds, {x, y}));
}
RotateTo* RotateTo::create(float seconds, float x, float y) {
    return autoreleased(new RotateTo(seconds, {x, y}));
}
RotateBy* RotateBy::create(float seconds, float degrees) {
    return autoreleased(new RotateBy(seconds, degrees));
}
TurnFlip* TurnFlip::create(float seconds, float fromDegrees, float toDegrees) {
    return autoreleased(new TurnFlip(seconds, fromDegrees, toDegrees));
}
FadeTo* FadeTo::create(float seconds, uint8_t opacity) { return autoreleased(new FadeTo(seconds, opacity)); }
FadeIn* FadeIn::create(float seconds) { return autoreleased(new FadeIn(seconds)); }
FadeOut* FadeOut::create(float seconds) { return autoreleased(new FadeOut(seconds)); }
TintTo* TintTo::create(float seconds, Color3 color) {
    return autoreleased(new TintTo(seconds, {color.r, color.g, color.b}));
}
TintBy* TintBy::create(float seconds, int r, int g, int b) {
    return autoreleased(new TintBy(seconds, {r, g, b}));
}
PercentTo* PercentTo::create(float seconds, float percent) {
    return autoreleased(new PercentTo(seconds, percent));
}
PercentFromTo* PercentFromTo::create(float seconds, float from, float to) {
    return autoreleased(new PercentFromTo(seconds, from, to));
}

Call* Call::create(const Callback<void()>& callback) {
    auto* call = new Call;
    call->m_plain = callback;
    return autoreleased(call);
}

Call* Call::create(const Callback<void(Node*)>& callback) {
    auto* call = new Call;
    call->m_withNode = callback;
    return autoreleased(call);
}

void Call::update(float) {
    m_plain();  // only one of these two functions is set
    m_withNode(m_target);
}

Call* Call::copy() const {
    Call* call = create(m_plain);
    call->m_withNode = m_withNode;
    return call;
}

// --- Position

void MoveBy::start(Node* target) {
    FiniteAction::start(target);
    m_moved = {};
}

void MoveBy::update(float t) {
    Point now = m_offset * t;
    m_target->setPosition(m_target->getPosition() + (now - m_moved));
    m_moved = now;
}

void MoveTo::start(Node* target) {
    FiniteAction::start(target);
    m_begin = target->getPosition();
}

void MoveTo::update(float t) { m_target->setPosition(t >= 1 ? m_end : at(t)); }

Point JumpTo::at(float t) const {
    float jump = std::fmod(t * float(m_jumps), 1.f);  // the part of the present jump that is over
    float up = m_height * 4 * jump * (1 - jump);      // `m_height` in the middle of the jump
    return m_begin + (m_end - m_begin) * t + Point{0, up};
}

Point BezierTo::at(float t) const {
    float s = 1 - t;
    return m_begin * (s * s * s) + m_control1 * (3 * s * s * t) + m_control2 * (3 * s * t * t) +
           m_end * (t * t * t);
}

// --- Scale and rotation

void ScaleTo::start(Node* target) {
    FiniteAction::start(target);
    m_begin = {target->getScaleX(), target->getScaleY()};
}

void ScaleTo::update(float t) {
    Point scale = between(m_begin, m_end, t);
    m_target->setScale(scale.x, scale.y);
}

void ScaleBy::start(Node* target) {
    ScaleTo::start(target);
    m_end = {m_begin.x * m_factor.x, m_begin.y * m_factor.y};
}

void RotateTo::start(Node* target) {
    FiniteAction::start(target);
    m_begin = {target->getRotationX(), target->getRotationY()};
}

void RotateTo::update(float t) {
    Point angle = between(m_begin, m_end, t);
    m_target->setRotationX(angle.x);
    m_target->setRotationY(angle.y);
}

void RotateBy::start(Node* target) {
    RotateTo::start(target);
    m_end = m_begin + Point{m_degrees, m_degrees};
}

void TurnFlip::update(float t) {
    float degrees = between(m_from, m_to, t);
    m_target->setFlipScale(std::cos(degrees * std::numbers::pi_v<float> / 180));
}

// --- Colour

void FadeTo::start(Node* target) {
    FiniteAction::start(target);
    m_carrier = dynamic_cast<ColorCarrier*>(target);
    if (m_carrier) m_begin = m_carrier->getOpacity();
}

void FadeTo::update(float t) {
    if (m_carrier) m_carrier->setOpacity(uint8_t(std::lround(between(float(m_begin), float(m_end), t))));
}

void FadeIn::start(Node* target) {
    FadeTo::start(target);
    m_begin = 0;
}

void FadeOut::start(Node* target) {
    FadeTo::start(target);
    m_begin = 255;
}

FadeTo* FadeIn::reverse() const { return FadeOut::create(getDuration()); }
FadeTo* FadeOut::reverse() const { return FadeIn::create(getDuration()); }

void TintTo::start(Node* target) {
    FiniteAction::start(target);
    m_carrier = dynamic_cast<ColorCarrier*>(target);
    if (!m_carrier) return;
    Color3 color = m_carrier->getColor();
    m_begin = {color.r, color.g, color.b};
}

void TintTo::update(float t) {
    if (!m_carrier) return;
    auto channel = [&](int i) {
        return uint8_t(std::clamp(between(float(m_begin[i]), float(m_end[i]), t), 0.f, 255.f));
    };
    m_carrier->setColor({channel(0), channel(1), channel(2)});
}

TintTo* TintTo::copy() const {
    return create(getDuration(), {uint8_t(m_end[0]), uint8_t(m_end[1]), uint8_t(m_end[2])});
}

void TintBy::start(Node* target) {
    TintTo::start(target);
    for (int i = 0; i < 3; ++i) m_end[i] = m_begin[i] + m_change[i];
}

// --- Pictures

void PercentTo::start(Node* target) {
    FiniteAction::start(target);
    m_timer = dynamic_cast<ProgressTimer*>(target);
    if (m_timer) m_begin = m_timer->getPercentage();
}

void PercentTo::update(float t) {
    if (m_timer) m_timer->setPercentage(between(m_begin, m_end, t));
}

void PercentFromTo::start(Node* target) {
    PercentTo::start(target);
    m_begin = m_from;
}

Frames* Frames::create(const std::vector<std::string>& files, float secondsEach) {
    auto* frames = new Frames(secondsEach * float(files.size()));
    frames->m_files = files;
    return autoreleased(frames);
}

void Frames::start(Node* target) {
    FiniteAction::start(target);
    m_shown = -1;
}

void Frames::update(float t) {
    auto* sprite = dynamic_cast<Sprite*>(m_target);
    int count = int(m_files.size()), now = std::min(int(t * float(count)), count - 1);
    if (!sprite || now < 0 || now == m_shown) return;
    m_shown = now;
    sprite->init(m_files[size_t(now)]);
}

}  // namespace engine
