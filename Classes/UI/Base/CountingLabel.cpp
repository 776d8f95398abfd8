#include "Classes/UI/Base/CountingLabel.h"

#include "Classes/Platform/base/Helpers.h"
#include "Classes/Widgets/D_Label.h"
#include "engine/scene/Scheduler.h"

using namespace engine;

namespace {
constexpr float tickSeconds = 0.02f;
constexpr int ticks = 50;
}  // namespace

CountingLabel::~CountingLabel() { stop(); }

void CountingLabel::attach(D_Label* label, std::function<void(int)> shown) {
    m_label = label;
    m_shown = std::move(shown);
}

int CountingLabel::value() const { return m_label ? m_label->getTag() : 0; }

void CountingLabel::set(int value) {
    if (!m_label) return;
    m_label->setTag(value);
    m_label->SetText(FormatThousandsSeparator(value, ' '));
    if (m_shown) m_shown(value);
}

void CountingLabel::runTo(int target, std::function<void()> arrived) {
    if (!m_label) return;
    if (!m_step) Scheduler::schedule(bind(this, &CountingLabel::tick), tickSeconds);
    m_target = target;
    m_arrived = std::move(arrived);
    m_step = int((int64_t(target) - value()) / ticks);
    if (!m_step) m_step = target < value() ? -1 : 1;
}

void CountingLabel::stop() {
    m_step = 0;
    Scheduler::unschedule(bind(this, &CountingLabel::tick));
}

void CountingLabel::tick(float) {
    if (value() == m_target) {
        stop();
        if (auto arrived = std::exchange(m_arrived, {})) arrived();
        return;
    }
    const int64_t next = int64_t(value()) + m_step;
    set(int(m_step > 0 ? std::min<int64_t>(next, m_target) : std::max<int64_t>(next, m_target)));
}
