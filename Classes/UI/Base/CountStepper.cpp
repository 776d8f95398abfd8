#include "Classes/UI/Base/CountStepper.h"

#include <algorithm>
#include <utility>

#include "Classes/UI/Base/BaseFrame.h"
#include "Classes/Widgets/D_Label.h"

namespace {
// By how much a held button changes the number each time, unless `setHoldStep` was called.
constexpr int defaultMore = 10;
int defaultLess(int count) {
    if (count <= 100) return 5;
    return count <= 500 ? 20 : 50;
}
}  // namespace

void CountStepper::init(engine::Ref* owner, D_Canvas* canvas, std::function<void()> changed) {
    m_canvas = canvas;
    m_changed = std::move(changed);
    // `clicked` and `held` return the new number.
    const auto button = [&](const char* name, auto clicked, auto held) {
        D_Control* found = canvas->GetControl(name);
        if (!found) return;
        onTap(found, owner, [=, this] { set(clicked(m_count)); });
        found->AppendEvent(EvtHeld, engine::bind(owner, [=, this](D_Control*) { set(held(m_count)); }));
    };
    button(
        "minusBtn", [](int n) { return n - 1; },
        [this](int n) { return n - (m_heldLess ? m_heldLess : defaultLess(n)); });
    button(
        "plusBtn", [](int n) { return n + 1; },
        [this](int n) { return n + (m_heldMore ? m_heldMore : defaultMore); });
    const auto leap = [this](int n) { return m_leap ? n + m_leap : m_most; };
    button("tomaxBtn", leap, leap);
}

void CountStepper::start(int most, int least) {
    m_least = least;
    m_most = std::max(most, least);
    set(least);
}

void CountStepper::set(int count) {
    m_count = std::clamp(count, m_least, m_most);
    if (!m_canvas) return;
    const std::pair<const char*, bool> buttons[] = {
        {"minusBtn", m_count > m_least}, {"plusBtn", m_count < m_most}, {"tomaxBtn", m_count < m_most}};
    for (auto [name, useful] : buttons)
        if (m_canvas->GetControl(name)) m_canvas->Enable(name, useful);
    if (auto* label = dynamic_cast<D_Label*>(m_canvas->GetControl("CountLabel")))
        label->SetText(std::to_string(m_count));
    m_changed();
}
