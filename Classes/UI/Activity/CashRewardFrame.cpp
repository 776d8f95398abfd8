#include "Classes/UI/Activity/CashRewardFrame.h"

#include <map>

#include "Classes/Data/TextTables.h"
#include "Classes/Logic/Activity/CashRewards.h"
#include "Classes/Logic/Notice/Notices.h"
#include "Classes/Logic/Player/PlayerHub.h"
#include "Classes/Logic/SignIn/SignIn.h"
#include "Classes/Logic/Tasks/Achievements.h"
#include "Classes/Platform/base/City.h"
#include "Classes/Platform/base/Screens.h"
#include "Classes/UI/Activity/CashRewardList.h"
#include "Classes/UI/SignIn/PaySignAlertFrame.h"
#include "Classes/UI/SignIn/SignInPage.h"

namespace {

enum : uint32_t {
    TextTitle = 31394,
    TextTasks = 34047,
    TextSignIn = 34212,
    TextGuide = 34829,
    TextRecovery = 34952
};

std::map<int, std::unique_ptr<RewardPage>>& pages() {
    static std::map<int, std::unique_ptr<RewardPage>> all;
    return all;
}

RewardPage* pageOf(int tab) {
    auto found = pages().find(tab);
    return found == pages().end() ? nullptr : found->second.get();
}

}  // namespace

void CashRewardFrame::add(E_CashRewardFrameTab tab, std::unique_ptr<RewardPage> page) {
    pages()[tab] = std::move(page);
}

int CashRewardFrame::waiting() {
    int sum = 0;
    for (const auto& [tab, page] : pages()) sum += page->waiting();
    return sum;
}

void CashRewardFrame::Show(int tab) {
    m_tab = tab >= TaskListTab && tab <= RecoveryTab ? tab : TaskListTab;
    openOrUpdate();
}

void CashRewardFrame::ShowFor(const ScreenTarget& target) {
    Show(target.tab);
    if (RewardPage* page = target.id ? pageOf(m_tab) : nullptr) page->choose(target.id);
    Refresh();
}

void CashRewardFrame::ShowFrame() {
    constexpr bool anew = false;
    for (const auto& [tab, page] : pages()) page->screenOpens(anew);
    FormBase::ShowFrame();
}

void CashRewardFrame::_initUI() {
    FormBase::_initUI();
    // In the order of `E_CashRewardFrameTab`, which begins with `TaskListTab`; `m_tabs` counts from 0.
    m_tabs.attach(this, {"CanvasTab_1", "CanvasTab_2", "CanvasTab_3", "CanvasTab_5"},
                  {"CanvasMain_1", "CanvasSignInfo", "CanvasMain_2", "CanvasResRecovery"});
    m_tabs.onChoose([this](int index) { ChangeTab(index + TaskListTab); });
    for (const auto& [tab, page] : pages()) page->attach(*this);
}

void CashRewardFrame::_setText() {
    FormBase::_setText();
    SetTitle(GetTextInfo(TextTitle));
    int index = 0;
    for (uint32_t text : {TextTasks, TextSignIn, TextGuide, TextRecovery}) m_tabs.setText(index++, text);
}

void CashRewardFrame::_initData() {
    FormBase::_initData();
    constexpr bool anew = true;
    for (const auto& [tab, page] : pages()) page->screenOpens(anew);
    ChangeTab(pageOf(m_tab) ? m_tab : TaskListTab);
}

void CashRewardFrame::ChangeTab(int tab) {
    RewardPage* page = pageOf(tab);
    if (!page) return Screens::reportMissing("CashRewardFrame, page " + std::to_string(tab));
    m_tab = tab;
    m_tabs.select(tab - TaskListTab);
    page->open();
    Refresh();
}

void CashRewardFrame::Refresh() {
    if (!IsShow()) return;
    flights.startGranted(this);
    if (RewardPage* page = pageOf(m_tab)) page->refresh();
    showBadges();
}

void CashRewardFrame::Close(bool animated) {
    flights.stop();
    FormBase::Close(animated);
}

void CashRewardFrame::showBadges() {
    for (int tab = TaskListTab; tab <= RecoveryTab; ++tab) {
        const RewardPage* page = pageOf(tab);
        const int count = page ? page->waiting() : 0;
        D_Canvas* button = m_tabs.tab(tab - TaskListTab);
        button->Show("NumCanvas", page && page->hasNews());
        button->SetText("NumCanvas.Label", count ? std::to_string(count) : "!");
    }
}

void CashRewardFrame::Update(float) {
    if (!IsShow()) return;
    if (RewardPage* page = pageOf(m_tab)) page->update();
}

void CashRewardFrame::DealReqSign() { ShowFrame(); }

void CashRewardFrame::NeedSignInfo() {
    if (isOn(SignInTab)) pageOf(SignInTab)->open();
}

void InstallCashRewardScreen() {
    Screens::add("CashRewardFrame", [] { return CashRewardFrame::Instance(); });
    CashRewardFrame::add(TaskListTab, std::make_unique<CashRewardList>());
    CashRewardFrame::add(SignInTab, std::make_unique<SignInPage>());
    Screens::add("PaySignAlertFrame", [] { return PaySignAlertFrame::Instance(); });
    CashRewards::changed.listen([] { CashRewardFrame::Instance()->Refresh(); });
    SignIn::changed.listen([] {
        CashRewardFrame::Instance()->Refresh();
        City::recount(TipRewards);
    });
    Notices::on(Notices::CashReward, [] {
        if (!signIn->takeAutoOpen()) return false;
        Screens::show("CashRewardFrame", {.tab = SignInTab});
        return true;
    });
    SignIn::outdated.listen([] {
        if (PaySignAlertFrame::Instance()->IsShow()) {
            PaySignAlertFrame::Instance()->Close();
            CashRewardFrame::Instance()->ShowFrame();
        }
        CashRewardFrame::Instance()->NeedSignInfo();
    });
    City::addIcon({.name = "CashRewardCanvas",
                   .picture = "ui/res/main/coins.png",
                   .open = [] { Screens::show("CashRewardFrame", {.tab = SignInTab}); },
                   .state = [] { return CityIcon{.shown = true}; },
                   .glints = {180, 182},
                   .stay = StaysAlways});
    City::addCounter(TipRewards, CashRewardFrame::waiting);
    Achievements::onChange([] { CashRewardFrame::Instance()->Refresh(); });
    PlayerHub::onRefreshUI([](float seconds) { CashRewardFrame::Instance()->Update(seconds); });
}
