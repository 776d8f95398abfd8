#include "Classes/UI/Base/CountingLabel.h"

#include <algorithm>
#include <utility>

#include "Classes/Platform/base/NumberTexts.h"
#include "Classes/Widgets/D_Label.h"
#include "engine/actions/Actions.h"
#include "engine/scene/Scheduler.h"

using namespace engine;

namespace {
constexpr float tickSeconds = 0.02f;
constexpr int leastTicks = 50;  // for large differences
constexpr float pulseSeconds = 0.3f, largest = 1.1f;
}  // namespace

CountingLabel::~CountingLabel() { stop(); }

void CountingLabel::attach(D_Label* label, std::function<void(int)> shown) {
    m_label = label;
    m_shown = std::move(shown);
}

// The number is stored in the label's tag.
int CountingLabel::value() const { return m_label ? m_label->getTag() : 0; }

void CountingLabel::set(int value) {
    const bool wasRunning = isRunning();
    stop();
    show(value);
    if (wasRunning) arrive();
}

void CountingLabel::arrive() {
    if (auto arrived = std::exchange(m_arrived, {})) arrived();
}

void CountingLabel::show(int value) {
    if (!m_label) return;
    m_label->setTag(value);
    m_label->SetText(amountText(value));
    if (m_shown) m_shown(value);
}

void CountingLabel::runTo(int target, std::function<void()> arrived) {
    if (!m_label) return;
    if (!m_step) {
        Scheduler::schedule(bind(this, &CountingLabel::tick), tickSeconds);
        pulse();
    }
    m_target = target;
    m_arrived = std::move(arrived);
    m_step = int((int64_t(target) - value()) / leastTicks);
    if (!m_step) m_step = target < value() ? -1 : 1;
}

void CountingLabel::pulse() {
    m_label->stopActions();
    // Numbers that are aligned to the right grow to the left, so that they stay inside their frame.
    if (m_label->GetHorizontalAlignment() == AlignRight) m_label->setAnchor({1, 0.5f});
    m_label->run(RepeatForever::create(Sequence::create(
        {ScaleTo::create(pulseSeconds, largest, largest), ScaleTo::create(pulseSeconds, 1, 1)})));
}

// Lets the number shrink to its own size as fast as before.
void CountingLabel::endPulse() {
    const float enlarged = (m_label->getScaleX() - 1) / (largest - 1);
    m_label->stopActions();
    m_label->run(ScaleTo::create(pulseSeconds * std::max(enlarged, 0.f), 1, 1));
}

void CountingLabel::stop() {
    if (m_step && m_label) endPulse();
    m_step = 0;
    Scheduler::unschedule(bind(this, &CountingLabel::tick));
}

void CountingLabel::tick(float) {
    if (value() == m_target) {
        stop();
        return arrive();
    }
    const int64_t next = int64_t(value()) + m_step;
    show(int(m_step > 0 ? std::min<int64_t>(next, m_target) : std::max<int64_t>(next, m_target)));
}
