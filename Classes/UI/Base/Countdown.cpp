#include "Classes/UI/Base/Countdown.h"

#include <algorithm>
#include <utility>

#include "Classes/Platform/base/NumberTexts.h"
#include "Classes/Widgets/D_Label.h"
#include "engine/base/Time.h"
#include "engine/scene/Scheduler.h"

using namespace engine;

std::string remainingTime(int64_t seconds) {
    constexpr int64_t day = 86'400;
    return seconds >= day ? FormateTimeTrim(seconds, 2) : FormateDateTime(seconds);
}

Countdown::~Countdown() { stop(); }

void Countdown::attach(D_Label* label, std::function<std::string(int64_t)> form) {
    m_label = label;
    m_form = std::move(form);
}

void Countdown::start(int64_t seconds, std::function<void()> over) {
    stop();
    if (!m_label) return;
    m_label->setVisible(seconds > 0);
    if (seconds <= 0) return;
    m_over = std::move(over);
    m_end = Time::now() + double(seconds) * 1000;
    m_label->SetText(m_form(seconds));
    Scheduler::schedule(bind(this, &Countdown::tick), 1);
}

void Countdown::stop() {
    if (std::exchange(m_end, 0) > 0) Scheduler::unschedule(bind(this, &Countdown::tick));
}

int64_t Countdown::left() const {
    return m_end > 0 ? std::max<int64_t>(0, int64_t((m_end - Time::now()) / 1000 + 0.5)) : 0;
}

void Countdown::tick(float) {
    const int64_t seconds = left();
    m_label->SetText(m_form(seconds));
    if (seconds > 0) return;
    stop();
    m_label->setVisible(false);
    if (const auto over = std::exchange(m_over, {})) over();
}
