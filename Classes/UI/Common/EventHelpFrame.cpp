#include "Classes/UI/Common/EventHelpFrame.h"

#include "Classes/Data/TextTables.h"
#include "Classes/Platform/base/Screens.h"
#include "Classes/Platform/base/Texts.h"

namespace {

enum : uint32_t { TextWellClosed = 116004 };

struct Page {
    uint32_t rules = 0, rewards = 0, rulesName = Texts::HowItWorks, rewardsName = Texts::WhatYouWin;
    uint32_t title = Texts::Help;
};
constexpr Page pages[] = {
    {},
    {34729, 34736},
    {34730, 34737},
    {34731, 34738},
    {34732, 34739},
    {34733, 34740},
    {116008, TextWellClosed, Texts::Rules, 116007},
    {117035, 117036},
    {34819, 34820},
    {34843, 34844, Texts::Rules, 34847},
    {121004, 121005},
    {124003, 124004},
    {36514, 36515, Texts::HowItWorks, Texts::WhatYouWin, Texts::Rules},
    {44049, 44050, Texts::HowItWorks, Texts::WhatYouWin, Texts::Rules},
    {34596, 34597, Texts::HowItWorks, Texts::WhatYouWin, Texts::Rules},
    {101025, 101026, Texts::HowItWorks, Texts::WhatYouWin, Texts::Rules},
};

const Page& pageOf(E_EventHelpType type) { return pages[type < std::size(pages) ? type : 0]; }

std::string textOf(uint32_t id) { return id ? GetTextInfo(id) : std::string(); }

}  // namespace

std::function<uint32_t()> EventHelpFrame::wishingWellText;

void EventHelpFrame::Show(BaseFrame* caller, E_EventHelpType type) {
    m_caller = caller;
    m_type = type;
    if (caller) caller->Close(false);
    FormBase::Show();
}

void EventHelpFrame::ShowFor(const ScreenTarget& target) { Show(nullptr, E_EventHelpType(target.kind)); }

void EventHelpFrame::_initUI() {
    FormBase::_initUI();
    m_rules.attach(get<D_Canvas>("HelpCanvs.RuleCanvs"), "LabelTip", "RuleScrollLabTip", "UpSignImg",
                   "DownSignImg");
    m_rewards.attach(get<D_Canvas>("HelpCanvs.RewardIntroCanvs"), "LabelTip", "RewardScrollLabTip",
                     "UpSignImg", "DownSignImg");
    onClick("BackImg", &EventHelpFrame::_btnClick);
}

void EventHelpFrame::_setText() {
    FormBase::_setText();
    _initTitleInfo();
}

void EventHelpFrame::_initData() {
    FormBase::_initData();
    show("BackImg", m_caller);
    _initTitleInfo();
    _initHelpInfo();
}

void EventHelpFrame::_initTitleInfo() {
    const Page& page = pageOf(m_type);
    SetTitle(GetTextInfo(page.title));
    setText("HelpCanvs.RuleCanvs.SelectNameLabel", page.rulesName);
    setText("HelpCanvs.RewardIntroCanvs.SelectNameLabel", page.rewardsName);
}

void EventHelpFrame::_initHelpInfo() {
    const Page& page = pageOf(m_type);
    const uint32_t theme = m_type == EventHelpWishingWell && wishingWellText ? wishingWellText() : 0;
    m_rules.SetText(textOf(page.rules));
    m_rewards.SetText(textOf(theme ? theme : page.rewards));
}

// Only this way leads back; who closes the help is done with the screen, too.
void EventHelpFrame::_btnClick(D_Control*) {
    BaseFrame* caller = std::exchange(m_caller, nullptr);
    Close();
    if (caller) caller->ShowFrame();
}
