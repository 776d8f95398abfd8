#include "engine/actions/Actions.h"

#include <cmath>
#include <numbers>

#include "engine/render/Carriers.h"
#include "engine/scene/Node.h"

namespace engine {

namespace {

float between(float from, float to, float t) { return t == 1 ? to : from + (to - from) * t; }
Point between(Point from, Point to, float t) { return {between(from.x, to.x, t), between(from.y, to.y, t)}; }
uint8_t shade(int from, int to, float t) { return uint8_t(std::lround(between(float(from), float(to), t))); }

using Parts = std::vector<Ptr<FiniteAction>>;

// Empty when one of them knows no way back.
Parts reversed(const Parts& parts) {
    Parts result;
    for (auto& part : parts) {
        FiniteAction* back = part->reverse();
        if (!back) return {};
        result.push_back(back);
    }
    return result;
}

Parts copied(const Parts& parts) {
    Parts result;
    for (auto& part : parts) result.push_back(part->copy());
    return result;
}

}  // namespace

void FiniteAction::start(Node* target) {
    Action::start(target);
    m_elapsed = 0;
}

void FiniteAction::step(float dt) {
    m_elapsed += dt;
    update(isDone() ? 1 : m_elapsed / m_duration);
}

// --- Sequence

Sequence* Sequence::create(Parts parts) { return autoreleased(new Sequence(std::move(parts))); }

void Sequence::measure() {
    float seconds = 0;
    for (auto& part : m_parts) seconds += part->getDuration();
    setDuration(seconds);
}

void Sequence::start(Node* target) {
    FiniteAction::start(target);
    measure();
    m_current = 0;
    m_started = false;
}

void Sequence::step(float dt) {
    measure();
    FiniteAction::step(dt);
}

void Sequence::update(float t) {
    const float time = t * getDuration();
    float begin = 0;
    for (size_t i = 0; i < m_current; ++i) begin += m_parts[i]->getDuration();

    while (m_current < m_parts.size()) {
        FiniteAction& part = *m_parts[m_current];
        if (!std::exchange(m_started, true)) part.start(target());
        const float length = part.getDuration();
        if (t < 1 && time < begin + length) return part.update((time - begin) / length);
        part.update(1);
        if (!target()) return;  // stopped by what the part did
        part.stop();
        begin += length;
        ++m_current;
        m_started = false;
    }
}

void Sequence::stop() {
    if (m_started && m_current < m_parts.size()) m_parts[m_current]->stop();
    FiniteAction::stop();
}

FiniteAction* Sequence::reverse() {
    Parts parts = reversed(m_parts);
    if (parts.size() != m_parts.size()) return nullptr;
    std::reverse(parts.begin(), parts.end());
    return create(std::move(parts));
}

FiniteAction* Sequence::copy() { return create(copied(m_parts)); }

// --- Together

Together* Together::create(Parts parts) { return autoreleased(new Together(std::move(parts))); }

Together::Together(Parts parts) : FiniteAction(0), m_parts(std::move(parts)) {
    for (auto& part : m_parts) setDuration(std::max(getDuration(), part->getDuration()));
}

void Together::start(Node* target) {
    FiniteAction::start(target);
    m_done.assign(m_parts.size(), false);
    for (auto& part : m_parts) part->start(target);
}

void Together::update(float t) {
    const float time = t * getDuration();
    for (size_t i = 0; i < m_parts.size(); ++i) {
        if (m_done[i]) continue;
        m_done[i] = t == 1 || time >= m_parts[i]->getDuration();
        m_parts[i]->update(m_done[i] ? 1 : time / m_parts[i]->getDuration());
        if (!target()) return;
    }
}

void Together::stop() {
    for (auto& part : m_parts) part->stop();
    FiniteAction::stop();
}

FiniteAction* Together::reverse() {
    Parts parts = reversed(m_parts);
    return parts.size() == m_parts.size() ? create(std::move(parts)) : nullptr;
}

FiniteAction* Together::copy() { return create(copied(m_parts)); }

// --- Repeat

Repeat* Repeat::create(FiniteAction* action, int times) { return autoreleased(new Repeat(action, times)); }

Repeat::Repeat(FiniteAction* action, int times)
    : FiniteAction(action->getDuration() * float(times)), m_action(action), m_times(times) {}

void Repeat::start(Node* target) {
    FiniteAction::start(target);
    m_finished = 0;
    m_action->start(target);
}

void Repeat::update(float t) {
    const float rounds = t * float(m_times);
    const int whole = t == 1 ? m_times : int(rounds);
    while (m_finished < whole) {
        m_action->update(1);
        if (!target()) return;
        m_action->stop();
        if (++m_finished < m_times) m_action->start(target());
    }
    if (m_finished < m_times) m_action->update(rounds - float(m_finished));
}

void Repeat::stop() {
    m_action->stop();
    FiniteAction::stop();
}

void RepeatForever::start(Node* target) {
    Action::start(target);
    m_action->start(target);
}

void RepeatForever::step(float dt) {
    m_action->step(dt);
    while (target() && m_action->isDone()) {
        const float over = m_action->getOverrun();
        m_action->stop();
        m_action->start(target());
        // Something without length runs once a frame.
        if (m_action->getDuration() <= 0) return;
        m_action->step(over);
    }
}

void RepeatForever::stop() {
    m_action->stop();
    Action::stop();
}

// --- Sine

Sine::Sine(Shape shape, FiniteAction* action)
    : FiniteAction(action->getDuration()), m_shape(shape), m_action(action) {}

void Sine::start(Node* target) {
    FiniteAction::start(target);
    m_action->start(target);
}

void Sine::update(float t) {
    constexpr float pi = std::numbers::pi_v<float>;
    if (t > 0 && t < 1) {
        if (m_shape == In) t = 1 - std::cos(t * pi / 2);
        if (m_shape == Out) t = std::sin(t * pi / 2);
        if (m_shape == InOut) t = (1 - std::cos(t * pi)) / 2;
    }
    m_action->update(t);
}

void Sine::stop() {
    m_action->stop();
    FiniteAction::stop();
}

FiniteAction* Sine::reverse() {
    FiniteAction* back = m_action->reverse();
    return back ? autoreleased(new Sine(m_shape == In ? Out : m_shape == Out ? In : InOut, back)) : nullptr;
}

FiniteAction* Sine::copy() { return autoreleased(new Sine(m_shape, m_action->copy())); }

// --- Call

Call* Call::create(Callback<void()> callback) {
    // Held by its target, like the callback itself, so that the target's death ends it.
    Ref* owner = callback.target();
    return create(owner ? bind(owner, [callback](Node*) { callback(); }) : Callback<void(Node*)>());
}

void Call::update(float t) {
    if (t == 1) m_callback(target());
}

// --- Place

void MoveTo::start(Node* target) {
    FiniteAction::start(target);
    m_from = target->getPosition();
}
void MoveTo::update(float t) { target()->setPosition(between(m_from, m_to, t)); }

void MoveBy::start(Node* target) {
    FiniteAction::start(target);
    m_done = 0;
}
void MoveBy::update(float t) {
    target()->setPosition(target()->getPosition() + m_by * (t - m_done));
    m_done = t;
}

void ScaleTo::start(Node* target) {
    FiniteAction::start(target);
    m_from = {target->getScaleX(), target->getScaleY()};
}
void ScaleTo::update(float t) {
    const Point scale = between(m_from, m_to, t);
    target()->setScale(scale.x, scale.y);
}

void ScaleBy::start(Node* target) {
    FiniteAction::start(target);
    m_from = {target->getScaleX(), target->getScaleY()};
}
void ScaleBy::update(float t) {
    target()->setScale(between(m_from.x, m_from.x * m_by.x, t), between(m_from.y, m_from.y * m_by.y, t));
}

void RotateTo::start(Node* target) {
    FiniteAction::start(target);
    m_from = {target->getRotationX(), target->getRotationY()};
}
void RotateTo::update(float t) {
    target()->setRotationX(between(m_from.x, m_to.x, t));
    target()->setRotationY(between(m_from.y, m_to.y, t));
}

void RotateBy::start(Node* target) {
    FiniteAction::start(target);
    m_from = {target->getRotationX(), target->getRotationY()};
}
void RotateBy::update(float t) {
    target()->setRotationX(between(m_from.x, m_from.x + m_by, t));
    target()->setRotationY(between(m_from.y, m_from.y + m_by, t));
}

// --- Colour

void FadeTo::start(Node* target) {
    FiniteAction::start(target);
    auto carrier = dynamic_cast<ColorCarrier*>(target);
    m_from = m_given >= 0 || !carrier ? m_given : carrier->getOpacity();
}
void FadeTo::update(float t) {
    if (auto carrier = dynamic_cast<ColorCarrier*>(target())) carrier->setOpacity(shade(m_from, m_to, t));
}

FiniteAction* FadeIn::reverse() { return FadeOut::create(getDuration()); }

void TintTo::start(Node* target) {
    FiniteAction::start(target);
    if (auto carrier = dynamic_cast<ColorCarrier*>(target)) m_from = carrier->getColor();
}
void TintTo::update(float t) {
    if (auto carrier = dynamic_cast<ColorCarrier*>(target()))
        carrier->setColor(
            {shade(m_from.r, m_to.r, t), shade(m_from.g, m_to.g, t), shade(m_from.b, m_to.b, t)});
}

}  // namespace engine
