#include "Classes/UI/GuildDomain/ConsortiaWelfareHelpFrame.h"

#include "Classes/Data/TextTables.h"
#include "Classes/Platform/base/Texts.h"
#include "Classes/UI/GuildDomain/ConsortiaWelfareHouseFrame.h"
#include "Classes/Widgets/D_Canvas.h"

namespace {

struct Help {
    uint32_t rules = 0, rewards = 0;  // ids of texts
};
Help helpFor(int tab) {
    switch (E_ConsortiaWelfareHouseFrameTab(tab)) {
        case WelfareTabBoxes: return {.rules = 115045, .rewards = 115046};
        case WelfareTabRedPackets: return {.rules = 115047, .rewards = 115048};
        case WelfareTabSalary: return {.rules = 115072, .rewards = 115073};
    }
    return {};
}

}  // namespace

void ConsortiaWelfareHelpFrame::Show(FormBase* caller, int tab) {
    m_caller = caller;
    m_tab = tab;
    FormBase::Show();
}

void ConsortiaWelfareHelpFrame::_initUI() {
    FormBase::_initUI();
    onClick("BackImg", [this] { closeToCaller(); });
    m_rules.attach(get<D_Canvas>("HelpCanvs.RuleCanvs"), {.label = "LabelTip", .text = "RuleScrollLabTip"});
    m_rewards.attach(get<D_Canvas>("HelpCanvs.RewardIntroCanvs"),
                     {.label = "LabelTip", .text = "RewardScrollLabTip"});
}

void ConsortiaWelfareHelpFrame::_setText() {
    FormBase::_setText();
    SetTitle(GetTextInfo(Texts::Rules));
    setText("HelpCanvs.RuleCanvs.SelectNameLabel", Texts::HowItWorks);
    setText("HelpCanvs.RewardIntroCanvs.SelectNameLabel", Texts::WhatYouWin);
}

void ConsortiaWelfareHelpFrame::_initData() {
    FormBase::_initData();
    const Help help = helpFor(m_tab);
    m_rules.SetText(GetTextInfo(help.rules));
    m_rewards.SetText(GetTextInfo(help.rewards));
}
