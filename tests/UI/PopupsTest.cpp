// Alerts, questions and rewards, which open over other windows.
#include <ranges>

#include "Classes/Data/RewardKinds.h"
#include "Classes/Data/TextTables.h"
#include "Classes/Platform/Ask.h"
#include "Classes/Platform/base/AlertKinds.h"
#include "Classes/Platform/base/Alerts.h"
#include "Classes/Platform/base/Screens.h"
#include "Classes/Platform/base/Texts.h"
#include "Classes/UI/Bag/GetRewardFrame.h"
#include "Classes/UI/Common/AlertFrame.h"
#include "Classes/UI/Common/ExitFrame.h"
#include "Classes/UI/Common/PlayerMoneyFrame.h"
#include "Classes/UI/GuildDomain/ConsortiaWelfareRedRecordFrame.h"
#include "tests/support/ScreenTest.h"

using namespace engine;

namespace {

class PopupsTest : public ScreenTest {
protected:
    ~PopupsTest() override {
        // Restores the actions that a test has replaced.
        for (auto& [kind, actions] : m_real | std::views::reverse) {
            Alerts::ok(kind, actions.ok);
            Alerts::text(kind, actions.text);
        }
    }
    template <class Action>
    void onOk(int kind, Action action) {
        m_real.emplace_back(kind, Alerts::actions(kind));
        Alerts::ok(kind, std::move(action));
    }

    AlertFrame* alert = AlertFrame::Instance();
    PlayerMoneyFrame* caller = PlayerMoneyFrame::Instance();  // a window from which others are opened

private:
    std::vector<std::pair<int, Alerts::Actions>> m_real;
};

}  // namespace

TEST_F(PopupsTest, an_alert_counts_down) {
    alert->Show(AlertTasksPause, {90});
    EXPECT_EQ(textOf(alert, "CanvasMain.TimeLabel"), "00:01:30");
    seconds(1.1f);
    EXPECT_EQ(textOf(alert, "CanvasMain.TimeLabel"), "00:01:29");
    seconds(90);
    EXPECT_EQ(textOf(alert, "CanvasMain.TimeLabel"), "");
    EXPECT_TRUE(alert->IsShow());
    alert->Show(AlertPayStillCounted, {5});
    seconds(4.5f);
    EXPECT_TRUE(alert->IsShow());
    seconds(1);
    EXPECT_FALSE(alert->IsShow());
}

// For example, a window about a new level opens while the reward is still shown.
TEST_F(PopupsTest, a_reward_ignores_taps_while_a_window_covers_it) {
    auto* reward = GetRewardFrame::Instance();
    reward->Show({.rewards = {{.type = RewardCredits, .amount = 5}}});
    seconds(5);
    ASSERT_TRUE(isShown(reward, "ExitBtn"));
    Screens::show("STAlertFrame");
    tap(reward->get("ExitBtn"));
    EXPECT_TRUE(reward->IsShow());
    Screens::close("STAlertFrame", false);
    tap(reward, "ExitBtn");
    EXPECT_FALSE(reward->IsShow());
}

TEST_F(PopupsTest, the_calling_screen_returns_after_cancel_but_mostly_not_after_ok) {
    int accepted = 0;
    onOk(AlertLeaveLayout, [&](const AlertArgs& args) { accepted += args[0]; });
    for (const char* button : {"CanvasMain.SubMitCanvas", "CanvasMain.CloseImg"}) {
        SCOPED_TRACE(button);
        caller->Show();
        alert->Show(AlertLeaveLayout, {7}, caller);
        EXPECT_FALSE(caller->IsShow());
        tap(alert, button);
        EXPECT_FALSE(alert->IsShow());
        EXPECT_EQ(caller->IsShow(), button == std::string("CanvasMain.CloseImg"));
    }
    EXPECT_EQ(accepted, 7);
}

// After some alerts, such as AlertRepeat, the screen from which they were opened is shown again. After other
// alerts it is shown again if their action returns true.
TEST_F(PopupsTest, after_ok_the_calling_screen_returns_if_the_alert_says_so) {
    onOk(AlertStoreAllHouses, [](const AlertArgs&) { return true; });
    for (int kind : {AlertRepeat, AlertStoreAllHouses}) {
        caller->Show();
        alert->Show(kind, {}, caller);
        tap(alert, "CanvasMain.SubMitCanvas");
        EXPECT_TRUE(caller->IsShow()) << kind;
    }
}

// When the connection is lost, all windows close, and none may open again over the login.
TEST_F(PopupsTest, closing_all_windows_reopens_none) {
    auto* list = ConsortiaWelfareRedRecordFrame::Instance();
    constexpr bool animated = true;
    for (bool together : {false, true}) {
        SCOPED_TRACE(together);
        caller->Show();
        list->Show(caller, 1);
        caller->Close();
        if (together)
            Screens::closeAll();
        else
            list->Close(animated);
        seconds(1);
        EXPECT_FALSE(list->IsShow());
        EXPECT_EQ(caller->IsShow(), !together);
    }
}

TEST_F(PopupsTest, ok_uses_the_values_of_the_last_shown_alert) {
    std::vector<int> bought;
    onOk(AlertRecoveryOverflows, [&](const AlertArgs& args) { bought.push_back(args[0]); });
    Alerts::text(AlertRecoveryOverflows,
                 [](const AlertArgs& args) { return "for " + std::to_string(args[0]); });
    alert->Show(AlertRecoveryOverflows, {10});
    alert->Show(AlertRecoveryOverflows, {2000});
    EXPECT_EQ(textOf(alert, "CanvasMain.TipLabel"), "for 2000");
    tap(alert, "CanvasMain.SubMitCanvas");
    EXPECT_THAT(bought, testing::ElementsAre(2000));
}

TEST_F(PopupsTest, ok_does_nothing_if_an_alert_has_too_few_values) {
    int calls = 0;
    onOk(AlertDonateToTask, [&](const AlertArgs&) { ++calls; });
    alert->Show(AlertOwnText91);
    alert->SetTip("before");
    alert->Show(AlertDonateToTask, {1, 2});
    EXPECT_EQ(textOf(alert, "CanvasMain.TipLabel"), "before");  // two values aren't enough for a new text
    tap(alert, "CanvasMain.SubMitCanvas");
    EXPECT_EQ(calls, 0);
    constexpr int unknown = 500;
    alert->Show(unknown);
    EXPECT_EQ(textOf(alert, "CanvasMain.TipLabel"), "");
    tap(alert, "CanvasMain.SubMitCanvas");
    EXPECT_FALSE(alert->IsShow());
}

TEST_F(PopupsTest, alerts_can_be_shown_and_only_a_few_have_no_ok_button) {
    const std::set<int> leaveTheGame = {AlertConnectionLost, AlertNoConnection,  AlertNoAnswer,
                                        AlertIdle,           AlertClientRefused, AlertWaitAndRetry};
    std::vector<int> hidden;
    for (int kind = AlertConnectionLost; kind <= AlertLeaveTeamFight; ++kind) {
        ASSERT_EQ(findAlertKind(kind)->kind, kind);
        if (leaveTheGame.contains(kind)) continue;
        alert->Show(kind, {1, 2, 3}, nullptr, std::string(600, 'x'));
        EXPECT_TRUE(alert->IsShow()) << kind;
        if (!alert->layout()->GetControl("CanvasMain.SubMitCanvas")->isVisible()) hidden.push_back(kind);
        alert->Close();
    }
    EXPECT_THAT(hidden, testing::ElementsAre(AlertLinking, AlertChangingAccount, AlertOffers,
                                             AlertOffersInShop, AlertOffersForRefresh));
}

TEST_F(PopupsTest, a_question_keeps_64_bit_values) {
    caller->Show();
    constexpr long long member = 5'000'000'000;
    long long removed = 0;
    const auto real =
        ExitFrame::onOk(AskLeaveGuild, [&](const ExitFrame::Values& values) { removed = values[0]; });
    ExitFrame* question = ExitFrame::Instance();
    question->Show(AskLeaveGuild, {member}, caller);
    tap(question, "CancelCanvs");
    EXPECT_EQ(removed, 0);
    EXPECT_TRUE(caller->IsShow());
    question->Show(AskLeaveGuild, {member}, caller);
    tap(question, "OKCanvs");
    EXPECT_EQ(removed, member);
    EXPECT_FALSE(question->IsShow());
    EXPECT_TRUE(caller->IsShow());
    ExitFrame::onOk(AskLeaveGuild, real);
}

TEST_F(PopupsTest, a_question_leaves_the_window_below_it_open) {
    caller->Show();
    int agreed = 0;
    for (const char* button : {"CancelCanvs", "OKCanvs"}) {
        SCOPED_TRACE(button);
        askPlayer(Texts::NotNow, [&] { ++agreed; });
        EXPECT_EQ(textOf(ExitFrame::Instance(), "TxtLabel"), GetTextInfo(Texts::NotNow));
        tap(ExitFrame::Instance(), button);
        EXPECT_FALSE(ExitFrame::Instance()->IsShow());
        EXPECT_TRUE(caller->IsShow());
    }
    EXPECT_EQ(agreed, 1);
}
