#include "Classes/UI/Battle/BattleCourse.h"

#include <algorithm>

#include "Classes/Data/ShortTexts.h"
#include "Classes/Platform/base/Say.h"
#include "Classes/Platform/device/AudioManager.h"
#include "Classes/Platform/device/Stage.h"
#include "Classes/UI/Base/BaseFrame.h"
#include "Classes/Widgets/D_Frame.h"
#include "engine/actions/Actions.h"

using namespace engine;

// --- The clock

void BattleTimer::show(int seconds, bool largeAtTheEnd) {
    constexpr int lastSeconds = 3;
    const bool isLarge = largeAtTheEnd && seconds <= lastSeconds;
    if (D_Label* time = m_time) {
        time->SetText(battleClockText(seconds));
        time->setVisible(!isLarge);
    }
    D_Label* number = m_lastSeconds;
    if (!number) return;
    number->setVisible(isLarge);
    if (!isLarge) return;
    number->stopActions();
    number->StopFadeOut();
    number->SetText(std::to_string(seconds));
    number->setScale(1);
    number->run(ScaleBy::create(0.6f, 2));
    number->FadeOut(1);
}

void BattleTimer::hide() {
    for (D_Label* label : {m_time.get(), m_lastSeconds.get()}) {
        if (!label) continue;
        label->stopActions();
        label->setVisible(false);
    }
}

// --- The speed

void BattleSpeed::attach(D_Control* button) {
    m_button = button;
    if (!button) return;
    button->SetTouchEnable(true);
    button->AppendEvent(EvtClick, this, &BattleSpeed::click);
}

void BattleSpeed::show(bool visible) {
    if (D_Control* button = m_button) button->setVisible(visible);
}

void BattleSpeed::set(int factor) {
    m_factor = factor;
    if (apply)
        apply(factor);
    else
        Stage::Instance()->SetSpeedUp(factor);
    auto* button = dynamic_cast<D_Canvas*>(m_button.get());
    if (auto* label = button ? dynamic_cast<D_Label*>(button->GetControl("Label")) : nullptr)
        label->SetText(timesText(factor));
}

void BattleSpeed::click(D_Control*) {
    constexpr int fastest = 4;
    constexpr uint32_t TextSameResult = 34838;
    AudioManager::Instance()->PlayEffect(Tap);
    set(m_factor == fastest ? 1 : m_factor * 2);
    if (m_factor > 1 && !apply) say(TextSameResult);
}

// --- The phases

static std::vector<BattleCourse*>& courses() {
    static auto* all = new std::vector<BattleCourse*>;  // never destroyed, since screens use it until the end
    return *all;
}

BattleCourse::~BattleCourse() { std::erase(courses(), this); }

void BattleCourse::hideForReport(const D_Canvas* report) {
    for (BattleCourse* course : courses()) course->hideAround(report);
}

// Whether `part` contains the report, or is the report itself.
static bool holds(const Node* part, const D_Canvas* report) {
    for (const Node* node = report; node; node = node->getParent())
        if (node == part) return true;
    return false;
}

void BattleCourse::hideAround(const D_Canvas* report) {
    D_Canvas* screen = m_screen;
    if (!screen) return;
    const auto hide = [this](D_Control* part) {
        if (!part->isVisible()) return;
        part->setVisible(false);
        m_hidden.emplace_back(part);
    };
    if (!holds(screen, report)) return hide(screen);
    for (const auto& part : screen->controls())
        if (!holds(part, report)) hide(part);
}

void BattleCourse::attach(const D_Frame& layout) {
    m_screen = layout.GetRoot();
    if (std::ranges::find(courses(), this) == courses().end()) courses().push_back(this);
    const auto label = [&](const char* name) -> D_Label* {
        // Each layout has the clock's panel in one of these places.
        for (const char* panel :
             {"CanvasCenter.CanvasTime.", "BattleCanvas.CanvasTime.", "CanvasTop.CanvasTime.", "CanvasTime."})
            if (auto* found = dynamic_cast<D_Label*>(layout.GetControl(std::string(panel) + name)))
                return found;
        return nullptr;
    };
    D_Label* time = label("LabelTime");
    m_timer.attach(time, label("LabelTime_1"));
    m_tip = label("LabelTip");
    m_clockPanel = time ? time->getParent() : nullptr;
    D_Control* end = layout.GetControl("CanvasCenter.BtnEndBattle");
    if (end && m_clockPanel && end->getParent() == m_clockPanel->getParent()) {
        m_endButton = end;
        m_besideClock = LayoutPosition(end);
    }
    speed->attach(layout.GetControl("BtnSpeed"));
}

const BattlePhase* BattleCourse::present() const {
    const auto found = std::ranges::find(m_phases, m_phase, &BattlePhase::id);
    return found == m_phases.end() ? nullptr : &*found;
}

void BattleCourse::reset() {
    m_phase = NotBegun;
    m_secondsLeft = 0;
    m_timer.hide();
    speed->set(1);
    speed->show(false);
    for (D_Control* part : std::exchange(m_hidden, {}))
        if (part) part->setVisible(true);
}

void BattleCourse::enter(int phase) {
    if (phase == m_phase) return;
    m_phase = phase;
    const BattlePhase* now = present();
    speed->set(1);
    speed->show(fast && now && now->showsSpeedButton);
    m_secondsLeft = now ? now->seconds : 0;
    if (now && now->tip)
        if (D_Label* tip = m_tip) tip->SetTextId(now->tip);
    if (!now) return;
    showClockPanel(now->showsClock || now->tip);
    if (now->showsClock)
        showTime();
    else
        m_timer.hide();
    if (now->begins) now->begins();
}

// Shows or hides the panel of the clock. Without it, the button beside it is centred.
void BattleCourse::showClockPanel(bool visible) {
    if (Node* panel = m_clockPanel) panel->setVisible(visible);
    D_Control* button = m_endButton;
    const D_Canvas* row = button ? button->GetCanvas() : nullptr;
    if (!row) return;
    const float middle = (row->getContentSize().width - button->getContentSize().width) / 2;
    button->setPositionX(visible ? m_besideClock.x() : middle);
}

void BattleCourse::showTime() {
    const BattlePhase* now = present();
    const float rounding = m_rounding == NearestSecond ? 0.5f : 0;
    m_timer.show(int(m_secondsLeft + rounding), now && now->largeLastSeconds);
}

void BattleCourse::update(float seconds) {
    const BattlePhase* now = present();
    if (!now || now->seconds <= 0) return;
    const float battleSeconds = seconds * float(speed->factor());
    // If the number of steps isn't limited, this is true, too.
    const bool allStepsHaveRun = Stage::Instance()->GetBattleFrameCount() < 1;
    const bool isUp = m_secondsLeft <= battleSeconds && allStepsHaveRun;
    m_secondsLeft = std::max(m_secondsLeft - battleSeconds, 0.f);
    if (now->showsClock) showTime();
    if (isUp && now->then) now->then();
}
