#include "Classes/Logic/scene/node/NodeActions.h"

#include <numbers>

#include "engine/scene/Node.h"

using namespace engine;

namespace {
constexpr float pi = std::numbers::pi_v<float>;
}

void RoundAction::start(Node* target) {
    FiniteAction::start(target);
    if (m_hasStarted) return;
    m_hasStarted = true;
    m_middle = target->getPosition();
}

CircularAction* CircularAction::create(float seconds, float radius, float startAngle, bool counterClockwise) {
    return autoreleased(new CircularAction(seconds, radius, startAngle, counterClockwise));
}

CircularAction::CircularAction(float seconds, float radius, float startAngle, bool counterClockwise)
    : RoundAction(seconds),
      m_radius(radius),
      m_startAngle(startAngle * pi / 180),
      m_counterClockwise(counterClockwise) {}

void CircularAction::update(float t) {
    const float angle = t * 2 * pi + m_startAngle, up = m_radius * std::sin(angle);
    m_target->setPosition(m_middle + Point{m_radius * std::cos(angle), m_counterClockwise ? up : -up});
}

EllipseMove* EllipseMove::create(float seconds, float width, float height) {
    return autoreleased(new EllipseMove(seconds, width, height));
}

EllipseMove::EllipseMove(float seconds, float width, float height)
    : RoundAction(seconds), m_width(width), m_height(height) {}

void EllipseMove::update(float t) { m_target->setPosition(m_middle + at(t, m_width, m_height)); }

Point EllipseMove::at(float t, float width, float height) {
    const bool returns = t > 0.5f;
    // How much of this half of the round is over, from 0 to 1.
    const float part = 2 * (returns ? t - 0.5f : t);
    // The way back is the same as the way there, but turned by half a turn.
    const Point place{width / 2 * std::cos(pi * (1 - part)), 4 * height * part * (1 - part)};
    return returns ? place * -1 : place;
}

ExtraAction* ExtraAction::create() {
    static auto* shared = new ExtraAction;
    return shared;
}

CustomQZSequence* CustomQZSequence::create(FiniteAction* action, const Callback<void()>& ended, int frames) {
    return autoreleased(new CustomQZSequence(action, ended, frames));
}

CustomQZSequence::CustomQZSequence(FiniteAction* action, const Callback<void()>& ended, int frames)
    : Sequence(action, ExtraAction::create()), m_ended(ended), m_frames(frames) {}

void CustomQZSequence::update(float t) {
    Sequence::update(t);
    m_frame = int(float(m_frames) * t);
    // `m_ended` is empty afterwards, so that it is called only once.
    if (t >= 1) std::exchange(m_ended, nullptr)();
}
