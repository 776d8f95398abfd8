#include "Classes/UI/WorldBoss/WorldBossHelpFrame.h"

#include "Classes/Data/EventTables.h"
#include "Classes/Data/TextTables.h"
#include "Classes/Platform/base/Texts.h"
#include "Classes/UI/WorldBoss/WorldBossActivityFrame.h"
#include "Classes/Widgets/D_Canvas.h"
#include "Classes/Widgets/D_ListBox.h"

namespace {

enum : uint32_t {
    TextDonated = 110054,
    TextRewards = 110083,
    TextIntro = 110084,
    TextAboutLegion = 110085,
    TextAboutTricks = 110087,
    TextAboutGifts = 110089,
    TextAboutLeader = 110091
};
// The rules of each activity. The text with the next id is about its rewards.
constexpr uint32_t rules[WBActivities] = {TextAboutLegion, TextAboutTricks, TextAboutGifts, TextAboutLeader};

// The ranks or donations of a band, such as "11–50"; "> 200" if it has no end.
std::string rangeText(const T_WorldReward& band) {
    const auto number = &WorldBossMgr::FormatThousandsSeparator;
    if (band.to < 1) return "> " + number(band.from);
    if (band.from == band.to) return number(band.from);
    return number(band.from) + "–" + number(band.to);
}

}  // namespace

void WorldBossHelpFrame::Show(FormBase* caller, int activity) {
    m_activity = activity;
    Show();
    m_caller = caller;
    open(Rules);
}

void WorldBossHelpFrame::ShowIntro() {
    Show();
    m_caller = nullptr;
    open(Intro);
}

void WorldBossHelpFrame::_initUI() {
    FormBase::_initUI();
    m_tabs.attach(this, {"CanvasTab_1", "CanvasTab_2"});
    m_tabs.onChoose([this](int tab) { open(Page(tab)); });
    const auto paged = [this](PagedText& text, const char* canvas) {
        text.attach(get<D_Canvas>(canvas), {.label = "LabelTip", .text = "ScrollLabTip"});
    };
    paged(m_rules, "HelpCanvs.RuleCanvs");
    paged(m_reward, "HelpCanvs.RewardIntroCanvs");
    paged(m_intro, "IntroCanvas");
}

void WorldBossHelpFrame::_setText() {
    FormBase::_setText();
    SetTitle(GetTextInfo(Texts::Rules));
    m_tabs.setText(Rules, Texts::Rules);
    m_tabs.setText(Rewards, TextRewards);
    setText("HelpCanvs.RuleCanvs.NameLabel", Texts::HowItWorks);
    setText("HelpCanvs.RewardIntroCanvs.NameLabel", Texts::WhatYouWin);
    setText("RewardCanvs.LabeReward", Texts::WhatYouWin);
    m_listed = -1;  // the list has numbers in the format of the old language
}

void WorldBossHelpFrame::open(Page page) {
    show("HelpCanvs", page == Rules);
    show("RewardCanvs", page == Rewards);
    show("IntroCanvas", page == Intro);
    for (int tab : {Rules, Rewards}) m_tabs.show(tab, page != Intro);
    show("TitleLabel", page == Intro);  // else the tabs are in its place
    if (page == Intro) return m_intro.SetText(GetTextInfo(TextIntro));
    m_tabs.select(page);
    if (page == Rewards) return listRewards();
    m_rules.SetText(GetTextInfo(rules[m_activity]));
    m_reward.SetText(GetTextInfo(rules[m_activity] + 1));
}

void WorldBossHelpFrame::listRewards() {
    setText("RewardCanvs.LabeRank", m_activity == WBDonation ? TextDonated : Texts::Rank);
    if (m_listed == m_activity) return;
    m_listed = m_activity;
    const T_WorldRewardInfo* table = worldTables().GetWorldRewardInfo(rewardTableOf(m_activity));
    auto* list = get<D_ListBox>("RewardCanvs.ListBoxReward");
    list->Build(table ? int(table->bands.size()) : 0);
    for (int i = 0; i < list->Count(); ++i) {
        const T_WorldReward& band = table->bands[size_t(i)];
        auto* row = list->Data(i)->Find<D_Canvas>("CanvasItem");
        row->SetText("LabeRank", rangeText(band));
        showWorldBossRewards(row, band.items, this);
    }
}
