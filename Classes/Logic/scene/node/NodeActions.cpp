#include "Classes/Logic/scene/node/NodeActions.h"

#include <numbers>

#include "engine/scene/Node.h"

using namespace engine;

namespace {
constexpr float pi = std::numbers::pi_v<float>;
}

CircularAction* CircularAction::create(float seconds, float radius, float startAngle, bool counterClockwise) {
    return autoreleased(new CircularAction(seconds, radius, startAngle, counterClockwise));
}

CircularAction::CircularAction(float seconds, float radius, float startAngle, bool counterClockwise)
    : FiniteAction(seconds),
      m_radius(radius),
      m_startAngle(startAngle * pi / 180),
      m_counterClockwise(counterClockwise) {}

void CircularAction::start(Node* target) {
    FiniteAction::start(target);
    if (!std::exchange(m_centred, true)) m_centre = target->getPosition();
}

void CircularAction::update(float t) {
    float angle = t * 2 * pi + m_startAngle, up = m_radius * std::sin(angle);
    m_target->setPosition(m_centre + Point{m_radius * std::cos(angle), m_counterClockwise ? up : -up});
}

EllipseMove* EllipseMove::create(float seconds, float width, float height) {
    return autoreleased(new EllipseMove(seconds, width, height));
}

EllipseMove::EllipseMove(float seconds, float width, float height)
    : FiniteAction(seconds), m_width(width), m_height(height) {}

void EllipseMove::start(Node* target) {
    FiniteAction::start(target);
    if (!std::exchange(m_centred, true)) m_centre = target->getPosition();
}

void EllipseMove::update(float t) { m_target->setPosition(m_centre + at(t, m_width, m_height)); }

Point EllipseMove::at(float t, float width, float height) {
    bool back = t > 0.5f;
    float u = 2 * (back ? t - 0.5f : t);
    Point place{width / 2 * std::cos(pi * (1 - u)), 4 * height * u * (1 - u)};
    return back ? place * -1 : place;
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
    if (t >= 1) std::exchange(m_ended, nullptr)();
}
