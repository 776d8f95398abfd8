#include "Classes/UI/Battle/BattleCourse.h"

#include <algorithm>

#include "Classes/Data/ShortTexts.h"
#include "Classes/Platform/base/Say.h"
#include "Classes/Platform/device/AudioManager.h"
#include "Classes/Platform/device/Stage.h"
#include "Classes/Widgets/D_Frame.h"
#include "Classes/Widgets/D_Label.h"
#include "engine/actions/Actions.h"

using namespace engine;

// --- The clock

void BattleTimer::show(int seconds, bool counts) {
    constexpr int last = 3;
    const bool ends = counts && seconds <= last;
    if (D_Label* time = m_time) {
        time->SetText(battleClockText(seconds));
        time->setVisible(!ends);
    }
    D_Label* number = m_last;
    if (!number) return;
    number->setVisible(ends);
    if (!ends) return;
    number->stopActions();
    number->StopFadeOut();
    number->SetText(std::to_string(seconds));
    number->setScale(1);
    number->run(ScaleBy::create(0.6f, 2));
    number->FadeOut(1);
}

void BattleTimer::hide() {
    for (D_Label* label : {m_time.get(), m_last.get()}) {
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
    constexpr int sound = 158, fastest = 4;
    constexpr uint32_t fast = 34838;
    AudioManager::Instance()->PlayEffect(sound);
    set(m_factor == fastest ? 1 : m_factor * 2);
    if (m_factor > 1 && !apply) say(fast);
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

void BattleCourse::hideAround(const D_Canvas* report) {
    D_Canvas* screen = m_screen;
    if (!screen) return;
    const auto holdsReport = [=](const Node* part) {
        for (const Node* node = report; node; node = node->getParent())
            if (node == part) return true;
        return false;
    };
    const auto hide = [this](D_Control* part) {
        if (!part->isVisible()) return;
        part->setVisible(false);
        m_hidden.emplace_back(part);
    };
    if (!holdsReport(screen)) return hide(screen);
    for (const auto& part : screen->controls())
        if (!holdsReport(part)) hide(part);
}

void BattleCourse::attach(const D_Frame& layout) {
    m_screen = layout.GetRoot();
    if (std::ranges::find(courses(), this) == courses().end()) courses().push_back(this);
    const auto label = [&](const char* name) {
        for (const char* place :
             {"CanvasCenter.CanvasTime.", "BattleCanvas.CanvasTime.", "CanvasTop.CanvasTime.", "CanvasTime."})
            if (auto* found = dynamic_cast<D_Label*>(layout.GetControl(std::string(place) + name)))
                return found;
        return static_cast<D_Label*>(nullptr);
    };
    D_Label* time = label("LabelTime");
    m_timer.attach(time, label("LabelTime_1"));
    m_tip = label("LabelTip");
    m_sign = time ? time->getParent() : nullptr;
    D_Control* end = layout.GetControl("CanvasCenter.BtnEndBattle");
    if (end && m_sign && end->getParent() == m_sign->getParent()) m_end = end, m_besideSign = end;
    speed->attach(layout.GetControl("BtnSpeed"));
}

const BattlePhase* BattleCourse::row() const {
    const auto found = std::find_if(m_phases.begin(), m_phases.end(),
                                    [this](const BattlePhase& phase) { return phase.id == m_phase; });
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
    const BattlePhase* now = row();
    speed->set(1);
    speed->show(fast && now && now->fights);
    m_secondsLeft = now ? now->seconds : 0;
    if (now && now->tip)
        if (D_Label* tip = m_tip) tip->SetTextId(now->tip);
    if (!now) return;
    // The panel of the clock is only shown if there is a clock or a text on it.
    showSign(now->timed || now->tip);
    if (now->timed)
        show();
    else
        m_timer.hide();
    if (now->begins) now->begins();
}

// Shows or hides the panel of the clock. Without it, the button beside it is centred.
void BattleCourse::showSign(bool visible) {
    if (Node* sign = m_sign) sign->setVisible(visible);
    D_Control* end = m_end;
    const D_Canvas* pane = end ? end->GetCanvas() : nullptr;
    if (!pane) return;
    const float middle = (pane->getContentSize().width - end->getContentSize().width) / 2;
    end->setPositionX(visible ? m_besideSign.x() : middle);
}

void BattleCourse::show() {
    const BattlePhase* now = row();
    m_timer.show(int(m_secondsLeft + (m_shown == NearestSecond ? 0.5f : 0)), now && now->lastSeconds);
}

void BattleCourse::update(float seconds) {
    const BattlePhase* now = row();
    if (!now || now->seconds <= 0) return;
    const float step = seconds * float(speed->factor());
    const bool up = m_secondsLeft <= step && Stage::Instance()->GetBattleFrameCount() < 1;
    m_secondsLeft = std::max(m_secondsLeft - step, 0.f);
    if (now->timed) show();
    if (up && now->then) now->then();
}
