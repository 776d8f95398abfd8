// The screen with small rewards: tasks, the days of the sign-in, advice, and what was missed. Install
// functions add the pages:
//     CashRewardFrame::add(SignInTab, std::make_unique<SignInPage>());
#pragma once

#include <memory>

#include "Classes/UI/Base/FormBase.h"
#include "Classes/UI/Base/Refreshable.h"
#include "Classes/UI/Base/TabStrip.h"
#include "Classes/UI/Common/RewardFlights.h"

enum E_CashRewardFrameTab { TaskListTab = 1, SignInTab = 2, GrowthGuideTab = 3, RecoveryTab = 4 };
// Groups on the page of advice, by their ids in the table.
enum E_GrowthGroup { FirstGroup = 1, ReadyNow = 4, ForBeginners = 5 };

class CashRewardFrame;

class RewardPage {
public:
    virtual ~RewardPage() = default;
    virtual void attach(CashRewardFrame& screen) = 0;  // called when the window is built
    // Called for every page. `anew` is false if the screen is shown again as it was, after another one.
    virtual void screenOpens(bool /*anew*/) {}
    virtual void open() {}                // called when the player turns to the page, before `refresh`
    virtual void choose(int /*part*/) {}  // opens a part of the page; pages define their numbers
    virtual void refresh() = 0;
    virtual void update() {}                                // updates the times on the page
    virtual int waiting() const { return 0; }               // how many rewards wait
    virtual bool hasNews() const { return waiting() > 0; }  // the page's tab has a badge: "!", or the number
};

class CashRewardFrame : public FormBase, public Refreshable {
public:
    CashRewardFrame() : FormBase("CashReward.xml") {}
    static CashRewardFrame* Instance() { return single<CashRewardFrame>(); }
    static void add(E_CashRewardFrameTab tab, std::unique_ptr<RewardPage> page);
    static int waiting();  // the sum of the numbers on all tabs

    void Show() override { Show(TaskListTab); }
    void Show(int tab);                                 // an `E_CashRewardFrameTab`
    void ShowFor(const ScreenTarget& target) override;  // uses `tab`, and `id` as a part of that page
    void ShowFrame() override;
    void Refresh() override;
    void Close(bool animated = false) override;
    void Update(float seconds);
    void DealReqSign();   // opens again after the player has paid for a missed day
    void NeedSignInfo();  // requests the sign-in again if its page is open
    bool isOn(E_CashRewardFrameTab tab) const { return IsShow() && m_tab == tab; }

    // Used by the pages.
    RewardFlights flights;  // for the rewards that the player takes
    using BaseFrame::enable;
    using BaseFrame::setPicture;
    using BaseFrame::setText;
    using BaseFrame::show;
    void tap(const std::string& path, std::function<void()> tapped) { onClick(path, std::move(tapped)); }

protected:
    void _initUI() override;
    void _initData() override;
    void _setText() override;

private:
    void ChangeTab(int tab);
    void showBadges();

    int m_tab = TaskListTab;
    TabStrip m_tabs;
};
