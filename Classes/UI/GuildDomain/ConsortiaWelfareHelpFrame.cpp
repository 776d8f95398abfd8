#include "Classes/UI/GuildDomain/ConsortiaWelfareHelpFrame.h"

#include "Classes/Data/TextTables.h"
#include "Classes/Platform/base/Texts.h"
#include "Classes/UI/GuildDomain/ConsortiaWelfareHouseFrame.h"
#include "Classes/Widgets/D_Canvas.h"

namespace {

enum : uint32_t { TextAboutBoxes = 115045, TextAboutGifts = 115047, TextAboutSalary = 115072 };

// The text with the rules of a tab; the next text is about its rewards.
uint32_t rulesOf(int tab) {
    switch (E_ConsortiaWelfareHouseFrameTab(tab)) {
        case WelfareTabBoxes: return TextAboutBoxes;
        case WelfareTabSalary: return TextAboutSalary;
        case WelfareTabRedPackets: break;
    }
    return TextAboutGifts;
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
    m_rules.attach(get<D_Canvas>("HelpCanvs.RuleCanvs"), "LabelTip", "RuleScrollLabTip", "UpSignImg",
                   "DownSignImg");
    m_rewards.attach(get<D_Canvas>("HelpCanvs.RewardIntroCanvs"), "LabelTip", "RewardScrollLabTip",
                     "UpSignImg", "DownSignImg");
}

void ConsortiaWelfareHelpFrame::_setText() {
    FormBase::_setText();
    SetTitle(GetTextInfo(Texts::Rules));
    setText("HelpCanvs.RuleCanvs.SelectNameLabel", Texts::HowItWorks);
    setText("HelpCanvs.RewardIntroCanvs.SelectNameLabel", Texts::WhatYouWin);
}

void ConsortiaWelfareHelpFrame::_initData() {
    FormBase::_initData();
    m_rules.SetText(GetTextInfo(rulesOf(m_tab)));
    m_rewards.SetText(GetTextInfo(rulesOf(m_tab) + 1));
}
