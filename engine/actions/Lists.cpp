// Actions that run other actions.
#include <numbers>

#include "engine/actions/Actions.h"

namespace engine {

namespace {
// A part that can't be reversed or copied is replaced by a pause of the same length.
FiniteAction* reversed(const FiniteAction* action) {
    FiniteAction* back = action->reverse();
    return back ? back : Delay::create(action->getDuration());
}
FiniteAction* copied(const FiniteAction* action) {
    FiniteAction* copy = action->copy();
    return copy ? copy : Delay::create(action->getDuration());
}
}  // namespace

// --- Sequence

Sequence* Sequence::create(FiniteAction* first, FiniteAction* second) {
    return autoreleased(new Sequence(first, second));
}

Sequence* Sequence::create(const std::vector<FiniteAction*>& actions) {
    FiniteAction* last = actions.empty() ? Delay::create(0) : actions.back();
    if (actions.size() < 2) return create(last, Delay::create(0));
    for (size_t i = actions.size() - 1; i-- > 0;) last = create(actions[i], last);
    return static_cast<Sequence*>(last);
}

void Sequence::start(Node* target) {
    FiniteAction::start(target);
    m_running = -1;
}

void Sequence::advance(int part, float t) {
    if (m_running != part) {
        m_running = part;
        m_reached = -1;
        m_parts[part]->start(m_target);
    }
    if (m_reached >= 1) return;  // a `Call` runs only once, even if the end is reported twice
    m_reached = t;
    m_parts[part]->update(t);
}

void Sequence::update(float t) {
    float first = m_parts[0]->getDuration(), second = m_parts[1]->getDuration();
    float now = t * (first + second);
    if (t < 1 && now < first) return advance(0, now / first);

    if (m_running < 1) {  // the second part hasn't begun
        advance(0, 1);
        if (!m_target) return;  // the first part has stopped this sequence
        m_parts[0]->stop();
    }
    advance(1, t >= 1 || second <= 0 ? 1 : std::min(1.f, (now - first) / second));
}

void Sequence::stop() {
    if (m_running >= 0) m_parts[m_running]->stop();
    m_running = -1;
    FiniteAction::stop();
}

Sequence* Sequence::reverse() const { return create(reversed(m_parts[1]), reversed(m_parts[0])); }
Sequence* Sequence::copy() const { return create(copied(m_parts[0]), copied(m_parts[1])); }

// --- Together

Together* Together::create(const std::vector<FiniteAction*>& actions) {
    auto* together = new Together;
    for (FiniteAction* action : actions) together->m_parts.push_back({action});
    return autoreleased(together);
}

float Together::getDuration() const {
    float longest = 0;
    for (const Part& part : m_parts) longest = std::max(longest, part.action->getDuration());
    return longest;
}

void Together::start(Node* target) {
    FiniteAction::start(target);
    for (Part& part : m_parts) {
        part.done = false;
        part.action->start(target);
    }
}

void Together::update(float t) {
    float now = t * getDuration();
    for (Part& part : m_parts) {
        if (part.done) continue;
        float duration = part.action->getDuration();
        part.done = t >= 1 || now >= duration;
        part.action->update(part.done ? 1 : now / duration);
        if (!m_target) return;  // the part has stopped this action
        if (part.done) part.action->stop();
    }
}

void Together::stop() {
    for (Part& part : m_parts)
        if (!part.done) part.action->stop();
    FiniteAction::stop();
}

Together* Together::reverse() const {
    std::vector<FiniteAction*> back;
    for (const Part& part : m_parts) back.push_back(reversed(part.action));
    return create(back);
}

Together* Together::copy() const {
    std::vector<FiniteAction*> copies;
    for (const Part& part : m_parts) copies.push_back(copied(part.action));
    return create(copies);
}

// --- Repeat

Repeat* Repeat::create(FiniteAction* inner, int times) { return autoreleased(new Repeat(inner, times)); }

void Repeat::start(Node* target) {
    FiniteAction::start(target);
    m_ended = 0;
    m_inner->start(target);
}

void Repeat::update(float t) {
    float rounds = t * float(m_times);
    while (m_ended < m_times && (t >= 1 || float(m_ended + 1) <= rounds)) {
        m_inner->update(1);
        if (!m_target) return;  // the inner action has stopped this one
        m_inner->stop();
        if (++m_ended < m_times) m_inner->start(m_target);
    }
    if (m_ended < m_times) m_inner->update(rounds - float(m_ended));
}

void Repeat::stop() {
    if (m_ended < m_times) m_inner->stop();
    FiniteAction::stop();
}

Repeat* Repeat::reverse() const { return create(reversed(m_inner), m_times); }
Repeat* Repeat::copy() const { return create(copied(m_inner), m_times); }

RepeatForever* RepeatForever::create(FiniteAction* inner) { return autoreleased(new RepeatForever(inner)); }

void RepeatForever::start(Node* target) {
    Action::start(target);
    m_inner->start(target);
}

void RepeatForever::step(float dt) {
    m_inner->step(dt);
    while (m_target && m_inner->isDone()) {
        float over = m_inner->getElapsed() - m_inner->getDuration();
        m_inner->stop();
        m_inner->start(m_target);
        if (m_inner->getDuration() <= 0) return;  // an action of 0 seconds runs once a frame
        m_inner->step(over);
    }
}

void RepeatForever::stop() {
    m_inner->stop();
    Action::stop();
}

RepeatForever* RepeatForever::reverse() const { return create(reversed(m_inner)); }
RepeatForever* RepeatForever::copy() const { return create(copied(m_inner)); }

// --- Ease

namespace {

constexpr float pi = std::numbers::pi_v<float>;
float slowStart(float t) { return 1 - std::cos(t * pi / 2); }
float slowEnd(float t) { return std::sin(t * pi / 2); }
float slowBoth(float t) { return (1 - std::cos(t * pi)) / 2; }

}  // namespace

Ease* SineIn::create(FiniteAction* inner) { return Ease::create(inner, slowStart, slowEnd); }
Ease* SineOut::create(FiniteAction* inner) { return Ease::create(inner, slowEnd, slowStart); }
Ease* SineInOut::create(FiniteAction* inner) { return Ease::create(inner, slowBoth, slowBoth); }

Ease* Ease::create(FiniteAction* inner, Curve curve, Curve back) {
    return autoreleased(new Ease(inner, curve, back));
}

void Ease::start(Node* target) {
    FiniteAction::start(target);
    m_inner->start(target);
}

void Ease::stop() {
    m_inner->stop();
    FiniteAction::stop();
}

Ease* Ease::reverse() const { return create(reversed(m_inner), m_back, m_curve); }
Ease* Ease::copy() const { return create(copied(m_inner), m_curve, m_back); }

}  // namespace engine
