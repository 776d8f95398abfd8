// Alerts, questions, short messages, and the announcement of a higher battle power.
#include <ranges>

#include "Classes/Data/RewardKinds.h"
#include "Classes/Data/TextTables.h"
#include "Classes/Logic/GameLogic.h"
#include "Classes/Logic/Guide/StepManager.h"
#include "Classes/Logic/Notice/ScrollingNotices.h"
#include "Classes/Logic/Player/Player.h"
#include "Classes/Net/Messages.h"
#include "Classes/Net/NetCenter/ChatMessages.h"
#include "Classes/Net/NetCenter/PlayerMessages.h"
#include "Classes/Platform/Ask.h"
#include "Classes/Platform/base/AlertKinds.h"
#include "Classes/Platform/base/Alerts.h"
#include "Classes/Platform/base/Screens.h"
#include "Classes/Platform/base/Texts.h"
#include "Classes/Platform/device/StageHub.h"
#include "Classes/UI/Bag/GetRewardFrame.h"
#include "Classes/UI/Common/AlertFrame.h"
#include "Classes/UI/Common/ExitFrame.h"
#include "Classes/UI/Common/MsgInfoFrame.h"
#include "Classes/UI/Common/PlayerMoneyFrame.h"
#include "Classes/UI/GuildDomain/ConsortiaWelfareRedRecordFrame.h"
#include "Classes/UI/Nobility/BattlePowerAddFrame.h"
#include "Classes/Widgets/D_Label.h"
#include "Classes/Widgets/D_ListBox.h"
#include "tests/support/ScreenTest.h"

using namespace engine;

namespace {

class PopupsTest : public ScreenTest {
protected:
    // Restores the actions that a test has replaced.
    ~PopupsTest() override {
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
    reward->Show({.rewards = {{RewardCredits, 0, 5}}});
    seconds(5);
    ASSERT_TRUE(isShown(reward, "ExitBtn"));
    Screens::show("STAlertFrame");
    tap(reward->get("ExitBtn"));
    EXPECT_TRUE(reward->IsShow());
    Screens::close("STAlertFrame", false);
    tap(reward, "ExitBtn");
    EXPECT_FALSE(reward->IsShow());
}

TEST_F(PopupsTest, the_calling_screen_returns_after_cancel_but_not_always_after_ok) {
    PlayerMoneyFrame& caller = *PlayerMoneyFrame::Instance();
    caller.Show();
    int accepted = 0;
    onOk(AlertLeaveLayout, [&](const AlertArgs& args) { accepted += args[0]; });
    for (const char* button : {"CanvasMain.SubMitCanvas", "CanvasMain.CloseImg"}) {
        SCOPED_TRACE(button);
        caller.Show();
        alert->Show(AlertLeaveLayout, {7}, &caller);
        EXPECT_FALSE(caller.IsShow());
        tap(alert, button);
        EXPECT_FALSE(alert->IsShow());
        EXPECT_EQ(caller.IsShow(), button == std::string("CanvasMain.CloseImg"));
    }
    EXPECT_EQ(accepted, 7);
    // After OK, the calling screen returns for some alerts, such as AlertRepeat, and for others if their
    // action returns true.
    onOk(AlertStoreAllHouses, [](const AlertArgs&) { return true; });
    for (int kind : {AlertRepeat, AlertStoreAllHouses}) {
        alert->Show(kind, {}, &caller);
        tap(alert, "CanvasMain.SubMitCanvas");
        EXPECT_TRUE(caller.IsShow()) << kind;
    }
}

// When the connection is lost, all windows close, and none may open again over the login.
TEST_F(PopupsTest, closing_all_windows_reopens_none) {
    PlayerMoneyFrame& caller = *PlayerMoneyFrame::Instance();
    auto* list = ConsortiaWelfareRedRecordFrame::Instance();
    for (bool together : {false, true}) {
        SCOPED_TRACE(together);
        caller.Show();
        list->Show(&caller, 1);
        caller.Close(false);
        together ? Screens::closeAll() : list->Close(true);
        seconds(1);
        EXPECT_FALSE(list->IsShow());
        EXPECT_EQ(caller.IsShow(), !together);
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
    EXPECT_EQ(textOf(alert, "CanvasMain.TipLabel"), "before");
    tap(alert, "CanvasMain.SubMitCanvas");
    EXPECT_EQ(calls, 0);
    alert->Show(500);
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
    PlayerMoneyFrame& caller = *PlayerMoneyFrame::Instance();
    caller.Show();
    const long long member = 5'000'000'000;
    long long removed = 0;
    const auto real =
        ExitFrame::onOk(AskLeaveGuild, [&](const ExitFrame::Values& values) { removed = values[0]; });
    ExitFrame* question = ExitFrame::Instance();
    question->Show(AskLeaveGuild, {member}, &caller);
    tap(question, "CancelCanvs");
    EXPECT_EQ(removed, 0);
    EXPECT_TRUE(caller.IsShow());
    question->Show(AskLeaveGuild, {member}, &caller);
    tap(question, "OKCanvs");
    EXPECT_EQ(removed, member);
    EXPECT_FALSE(question->IsShow());
    EXPECT_TRUE(caller.IsShow());
    ExitFrame::onOk(AskLeaveGuild, real);
}

TEST_F(PopupsTest, a_question_leaves_the_window_below_it_open) {
    PlayerMoneyFrame& window = *PlayerMoneyFrame::Instance();
    window.Show();
    int agreed = 0;
    for (const char* button : {"CancelCanvs", "OKCanvs"}) {
        SCOPED_TRACE(button);
        askPlayer(Texts::NotNow, [&] { ++agreed; });
        EXPECT_EQ(textOf(ExitFrame::Instance(), "TxtLabel"), GetTextInfo(Texts::NotNow));
        tap(ExitFrame::Instance(), button);
        EXPECT_FALSE(ExitFrame::Instance()->IsShow());
        EXPECT_TRUE(window.IsShow());
    }
    EXPECT_EQ(agreed, 1);
}

TEST_F(PopupsTest, a_new_message_replaces_the_previous_one) {
    MsgInfoFrame* toasts = MsgInfoFrame::Instance();
    auto visible = [&] { return toasts->layout()->GetControl("MsgInfoCanvas2")->isVisible(); };
    toasts->ShowMsg("Coin Cellar full.");
    seconds(0.5f);
    toasts->ShowMsg("Dew Cistern full.");
    EXPECT_EQ(textOf(toasts, "MsgInfoCanvas2.Label"), "Dew Cistern full.");
    seconds(1.9f);
    EXPECT_TRUE(visible());
    seconds(0.3f);
    EXPECT_FALSE(visible());
    toasts->ShowMsg("again");
    toasts->ShowMsg("");
    EXPECT_FALSE(visible());
}

TEST_F(PopupsTest, a_bulletin_is_shown_twice) {
    MSG_CHARGESERVER_GMBULLETIN bulletin{{}, "The fog is back."};
    Messages::dispatch(Message(bulletin));
    MsgInfoFrame* toasts = MsgInfoFrame::Instance();
    auto running = [&] { return toasts->layout()->GetControl("BulletinCanvas")->isVisible(); };
    for (int pass = 0; pass < 2; ++pass) {
        EXPECT_TRUE(running());
        seconds(29.5f);
        EXPECT_TRUE(running());
        seconds(1);
    }
    EXPECT_FALSE(running());
}

TEST_F(PopupsTest, an_interrupted_notice_is_shown_again) {
    GameLogic::Instance()->SetGameState(StateMainCity);
    *scrollingNotices = {};
    GetMainPlayer()->SetServerTime(200, 200);
    MSG_ZDOP_DO_SEND_NOTICE_REQ market{};
    market.notice = {.start = 100, .end = 1000, .id = 7, .playsLeft = 1, .text = "Market day!"};
    Messages::dispatch(Message(market));
    scrollingNotices->_noticeUpdate();
    MsgInfoFrame* toasts = MsgInfoFrame::Instance();
    auto* label =
        control<D_ListBox>(toasts, "BulletinCanvas.InfoListBox")->Data(0)->Find<D_Label>("LabelBulletin");
    const auto words = [&] { return label->GetText(); };
    EXPECT_EQ(words(), "Market day!");
    seconds(5);
    const float height = label->getFontContentSize().height;
    toasts->ShowBulletin(std::string(500, 'm'), 1);
    EXPECT_EQ(label->getFontContentSize().height, height);  // a long text has the same letter size
    toasts->ShowBulletin("The bridge is open.", 1);
    EXPECT_EQ(words(), "The bridge is open.");
    // The text runs along the top of the screen, and above the title if a window is open.
    const auto* band = control<D_Control>(toasts, "BulletinCanvas");
    frames(2);
    const float overTown = band->getPositionY();
    EXPECT_GT(overTown, toasts->layout()->Height() * 0.8f);
    Screens::show("SettingFrame");
    frames(2);
    EXPECT_GT(band->getPositionY(), overTown);
    Screens::close("SettingFrame", false);
    // A tall window leaves space for only one text, beside its crest. So the notice is hidden while a message
    // is shown.
    const float middle = band->getPositionX();
    Screens::show("VipFrame");
    frames(2);
    EXPECT_LT(band->getPositionX(), middle);
    const auto* plate = control<D_Image>(toasts, "BulletinCanvas.FadeLeft");
    EXPECT_GT(plate->getOpacity(), 0);
    toasts->ShowMsg("Saved.");
    frames(1);
    EXPECT_EQ(plate->getOpacity(), 0);
    Screens::close("VipFrame", false);
    seconds(31);
    // The notice also runs during a battle. After that it isn't repeated.
    EXPECT_EQ(words(), "Market day!");
    seconds(5);
    EXPECT_GT(plate->getOpacity(), 0);
    Screens::show("GetRewardFrame");
    frames(2);
    EXPECT_EQ(plate->getOpacity(), 0);
    Screens::close("GetRewardFrame", false);
    GameLogic::Instance()->SetGameState(StateRaid);
    seconds(20);
    EXPECT_TRUE(band->IsVisibleEx());
    EXPECT_TRUE(scrollingNotices->PickNoticeInfo());
    seconds(6);
    EXPECT_FALSE(scrollingNotices->PickNoticeInfo());
    GameLogic::Instance()->SetGameState(StateMainCity);
}

TEST_F(PopupsTest, a_gain_of_battle_power_is_shown_only_in_the_town) {
    Player* player = GetMainPlayer();
    BattlePowerAddFrame* toast = BattlePowerAddFrame::Instance();
    GameLogic::Instance()->SetGameState(StateVisit);
    player->SetBattlePower(5120);
    toast->SetBattlePower(120);
    EXPECT_FALSE(toast->IsShow());
    GameLogic::Instance()->SetGameState(StateMainCity);
    ASSERT_TRUE(toast->IsShow());
    const auto gains = [&] {  // each message uses another line
        std::string all;
        for (int i = 1; i <= 3; ++i)
            if (auto* line = control<D_Label>(toast, "MsgInfoCanvas.TipLabel_" + std::to_string(i)))
                all += line->GetText();
        return all;
    };
    EXPECT_EQ(gains(), "+120");
    EXPECT_EQ(textOf(toast, "InfoCanvas.PowerLabel"), "5 000");
    seconds(0.5f);
    EXPECT_NE(textOf(toast, "InfoCanvas.PowerLabel"), "5 000");
    seconds(1.9f);
    EXPECT_EQ(textOf(toast, "InfoCanvas.PowerLabel"), "5 120");
    EXPECT_TRUE(toast->IsShow());
    seconds(0.3f);
    EXPECT_FALSE(toast->IsShow());
    player->SetBattlePower(149);
    toast->SetBattlePower(100);
    EXPECT_FALSE(toast->IsShow());

    // While a window is open, the message waits.
    player->SetBattlePower(5200);
    Screens::show("SettingFrame");
    toast->SetBattlePower(50);
    toast->SetBattlePower(30);
    EXPECT_FALSE(toast->IsShow());
    Screens::close("SettingFrame", false);
    StageHub::get().everySecond(1);
    EXPECT_TRUE(toast->IsShow());
    EXPECT_EQ(gains(), "+80");
    Screens::show("SettingFrame");  // a window that opens later closes the message
    frames(2);
    EXPECT_FALSE(toast->IsShow());
    Screens::close("SettingFrame", false);
    StageHub::get().everySecond(1);
    EXPECT_FALSE(toast->IsShow());  // each gain is shown only once

    // A gain from outside the town also waits while a guide runs, and isn't counted twice.
    GameLogic::Instance()->SetGameState(StateVisit);
    toast->SetBattlePower(55);
    GuidePlay* guide = Guides::find(Guide::Pet);
    StepManager::Instance()->began(guide);
    GameLogic::Instance()->SetGameState(StateMainCity);
    EXPECT_EQ(player->pendingBattlePower, 55);
    StepManager::Instance()->ended(guide);

    // Very large numbers must not overflow.
    toast->Close();
    player->SetBattlePower(2'000'000'000);
    Screens::show("SettingFrame");
    for (int i = 0; i < 2; ++i) toast->SetBattlePower(1'500'000'000);
    EXPECT_EQ(player->pendingBattlePower, 2'000'000'000);
}
