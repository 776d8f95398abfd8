// Where small rewards wait: tasks, the days of the sign-in, advice, and what was missed. Each page belongs to
// a feature, which adds it from its front door:
//     CashRewardFrame::add(SignInTab, std::make_unique<SignInPage>());
#pragma once

#include <memory>

#include "Classes/UI/Base/FormBase.h"
#include "Classes/UI/Base/Refreshable.h"
#include "Classes/UI/Base/TabStrip.h"
#include "Classes/UI/Common/RewardFlights.h"

enum E_CashRewardFrameTab { TaskListTab = 1, SignInTab = 2, GrowthGuideTab = 3, RecoveryTab = 4 };
// Parts of the page of advice, as its table numbers them.
enum E_GrowthGroup { ReadyNow = 4, ForBeginners = 5 };

class CashRewardFrame;

class RewardPage {
public:
    virtual ~RewardPage() = default;
    virtual void attach(CashRewardFrame& screen) = 0;  // once
    virtual void screenOpens(bool /*anew*/) {}         // on whatever page; or it comes back
    virtual void open() {}                             // the player turned to it
    virtual void choose(int /*part*/) {}               // of the page
    virtual void refresh() = 0;
    virtual void update() {}                   // once a second
    virtual int waiting() const { return 0; }  // rewards
    virtual bool hasNews() const { return waiting() > 0; }
};

class CashRewardFrame : public FormBase, public Refreshable {
public:
    CashRewardFrame() : FormBase("CashReward.xml") {}
    static CashRewardFrame* Instance() { return single<CashRewardFrame>(); }
    static void add(E_CashRewardFrameTab tab, std::unique_ptr<RewardPage> page);
    static int waiting();  // rewards on all pages

    void Show() override { Show(TaskListTab); }
    void Show(int tab);
    void ShowFor(const ScreenTarget& target) override;
    void ShowFrame() override;
    void Refresh() override;
    void Close(bool animated = false) override;
    void Update(float seconds);
    void DealReqSign();   // a missed day is being paid for: its button rests until the answer
    void NeedSignInfo();  // the sign-in has to be asked for again
    bool isOn(E_CashRewardFrameTab tab) const { return IsShow() && m_tab == tab; }

    // For the pages.
    RewardFlights flights;  // of what is taken there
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
