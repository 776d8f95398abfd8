#include "Classes/UI/Bag/CountStepper.h"

#include <algorithm>

#include "Classes/Platform/AudioManager.h"
#include "Classes/Widgets/D_Canvas.h"
#include "Classes/Widgets/D_Image.h"

namespace {
constexpr int ClickSound = 158;
// While a button is held: the higher the number, the faster it falls.
int stride(int count) { return count <= 100 ? 5 : count <= 500 ? 20 : 50; }
constexpr int HeldMore = 10;
}  // namespace

void CountStepper::init(engine::Ref* owner, D_Canvas* canvas, std::function<void()> changed) {
    m_changed = std::move(changed);
    auto button = [&](const char* name, auto&& clicked, auto&& held) {
        auto* found = canvas->Find<D_Canvas>(name);
        found->SetTouchEnable(true);
        found->AppendEvent(EvtClick, engine::bind(owner, [=, this](D_Control*) {
                               AudioManager::Instance()->PlayEffect(ClickSound);
                               set(clicked(m_count));
                           }));
        found->AppendEvent(EvtHeld, engine::bind(owner, [=, this](D_Control*) { set(held(m_count)); }));
        return found;
    };
    m_less = button(
        "minusBtn", [](int n) { return n - 1; }, [](int n) { return n - stride(n); });
    m_more = button(
        "plusBtn", [](int n) { return n + 1; }, [](int n) { return n + HeldMore; });
    auto all = [this](int) { return m_most; };
    m_all = button("tomaxBtn", all, all);
}

void CountStepper::start(int most) {
    m_most = std::max(most, 1);
    set(1);
}

void CountStepper::set(int count) {
    m_count = std::clamp(count, 1, m_most);
    enable(m_less, m_count > 1);
    enable(m_more, m_count < m_most);
    enable(m_all, m_count < m_most);
    m_changed();
}

void CountStepper::enable(D_Canvas* button, bool on) {
    button->SetTouchEnable(on);
    button->Find<D_Image>("Img")->SetGray(!on);
}
