// Short messages, news that run across the screen, and the announcement of a higher battle power.
#include "Classes/Logic/GameLogic.h"
#include "Classes/Logic/Guide/StepManager.h"
#include "Classes/Logic/Notice/ScrollingNotices.h"
#include "Classes/Logic/Player/Player.h"
#include "Classes/Net/Messages.h"
#include "Classes/Net/NetCenter/ChatMessages.h"
#include "Classes/Net/NetCenter/PlayerMessages.h"
#include "Classes/Platform/base/Interlude.h"
#include "Classes/Platform/base/Screens.h"
#include "Classes/Platform/device/StageHub.h"
#include "Classes/UI/Common/MsgInfoFrame.h"
#include "Classes/UI/Nobility/BattlePowerAddFrame.h"
#include "Classes/Widgets/D_Image.h"
#include "Classes/Widgets/D_Label.h"
#include "Classes/Widgets/D_ListBox.h"
#include "tests/support/ScreenTest.h"

using namespace engine;

namespace {

struct ToastTest : ScreenTest {
    MsgInfoFrame* toasts = MsgInfoFrame::Instance();
};

// An operator's notice runs across the screen over the town. That takes 30 seconds.
struct NoticeTest : ToastTest {
    NoticeTest() {
        GameLogic::Instance()->SetGameState(StateMainCity);
        *scrollingNotices = {};
        GetMainPlayer()->SetServerTime(200, 200);
        MSG_ZDOP_DO_SEND_NOTICE_REQ market{};
        market.notice = {.start = 100, .end = 1000, .id = 7, .playsLeft = 1, .text = "Market day!"};
        Messages::dispatch(Message(market));
        scrollingNotices->_noticeUpdate();
        label =
            control<D_ListBox>(toasts, "BulletinCanvas.InfoListBox")->Data(0)->Find<D_Label>("LabelBulletin");
        band = control<D_Control>(toasts, "BulletinCanvas");
        plate = control<D_Image>(toasts, "BulletinCanvas.FadeLeft");
    }

    static constexpr float ToCross = 31;  // seconds in which a notice crosses the screen, and some more
    D_Label* label = nullptr;             // the text of the notice
    const D_Control* band = nullptr;      // the strip in which the text runs
    const D_Image* plate = nullptr;       // behind the text; transparent while the notice is hidden
};

// Each test begins during a visit to another town.
struct BattlePowerTest : ScreenTest {
    BattlePowerTest() {
        player->pendingBattlePower = 0;
        GameLogic::Instance()->SetGameState(StateVisit);
    }
    static void goHome() { GameLogic::Instance()->SetGameState(StateMainCity); }
    // Returns the texts of the gains that are shown. Each gain is shown in a line of its own.
    std::string gains() const {
        std::string all;
        for (int i = 1; i <= 3; ++i)
            if (auto* line = control<D_Label>(toast, "MsgInfoCanvas.TipLabel_" + std::to_string(i)))
                all += line->GetText();
        return all;
    }

    Player* player = GetMainPlayer();
    BattlePowerAddFrame* toast = BattlePowerAddFrame::Instance();
};

}  // namespace

TEST_F(ToastTest, a_new_message_replaces_the_previous_one) {
    const auto isVisible = [&] { return toasts->layout()->GetControl("MsgInfoCanvas2")->isVisible(); };
    toasts->ShowMsg("Coin Cellar full.");
    seconds(0.5f);
    toasts->ShowMsg("Dew Cistern full.");
    EXPECT_EQ(textOf(toasts, "MsgInfoCanvas2.Label"), "Dew Cistern full.");
    seconds(1.9f);
    EXPECT_TRUE(isVisible());
    seconds(0.3f);
    EXPECT_FALSE(isVisible());
    toasts->ShowMsg("again");
    toasts->ShowMsg("");
    EXPECT_FALSE(isVisible());
}

TEST_F(ToastTest, a_bulletin_is_shown_twice) {
    MSG_CHARGESERVER_GMBULLETIN bulletin{{}, "The fog is back."};
    Messages::dispatch(Message(bulletin));
    const auto isRunning = [&] { return toasts->layout()->GetControl("BulletinCanvas")->isVisible(); };
    for (int pass = 0; pass < 2; ++pass) {
        EXPECT_TRUE(isRunning());
        seconds(29.5f);
        EXPECT_TRUE(isRunning());
        seconds(1);
    }
    EXPECT_FALSE(isRunning());
}

TEST_F(NoticeTest, an_interrupted_notice_is_shown_again) {
    EXPECT_EQ(label->GetText(), "Market day!");
    seconds(5);
    toasts->ShowBulletin("The bridge is open.", 1);
    EXPECT_EQ(label->GetText(), "The bridge is open.");
    seconds(ToCross);
    EXPECT_EQ(label->GetText(), "Market day!");
    EXPECT_TRUE(band->IsVisibleEx());
}

TEST_F(NoticeTest, a_long_text_has_the_same_letter_size) {
    const float height = label->getFontContentSize().height;
    toasts->ShowBulletin(std::string(500, 'm'), 1);
    EXPECT_EQ(label->getFontContentSize().height, height);
}

TEST_F(NoticeTest, news_run_where_they_cover_least) {
    toasts->ShowBulletin("The bridge is open.", 1);
    // News run along the top of the screen or, if a window is open, above its title.
    frames(2);
    const float overTown = band->getPositionY();
    EXPECT_GT(overTown, float(toasts->layout()->Height()) * 0.8f);
    Screens::show("SettingFrame");
    frames(2);
    const float overWindow = band->getPositionY();
    EXPECT_GT(overWindow, overTown);
    constexpr bool animated = true;
    Screens::close("SettingFrame", animated);
    frames(2);
    EXPECT_EQ(band->getPositionY(), overWindow) << "The news cover the title while the window closes";
    Screens::show("SettingFrame");
    // A loading screen hides the news while they move.
    Interlude::show();
    Interlude::whenCovered([] { Screens::close("SettingFrame"); });
    for (int i = 0; i < 60; ++i) {
        if (i == 30) Interlude::hide();
        const float before = band->getPositionY();
        const bool wasHidden = plate->getOpacity() == 0;
        frames();
        EXPECT_TRUE(wasHidden || band->getPositionY() == before) << i;
    }
    EXPECT_EQ(band->getPositionY(), overTown);
    EXPECT_GT(plate->getOpacity(), 0);
    // A tall window leaves space for only one text, beside its crest. So the news are hidden while a message
    // is shown.
    const float middle = band->getPositionX();
    Screens::show("VipFrame");
    frames(2);
    EXPECT_LT(band->getPositionX(), middle);
    EXPECT_GT(plate->getOpacity(), 0);
    toasts->ShowMsg("Saved.");
    frames();
    EXPECT_EQ(plate->getOpacity(), 0);
    Screens::close("VipFrame");
}

TEST_F(NoticeTest, a_notice_is_hidden_while_a_reward_is_presented) {
    seconds(5);
    EXPECT_GT(plate->getOpacity(), 0);
    Screens::show("GetRewardFrame");
    frames(2);
    EXPECT_EQ(plate->getOpacity(), 0);
    Screens::close("GetRewardFrame");
}

TEST_F(NoticeTest, a_notice_goes_on_during_a_battle_and_is_not_repeated_afterwards) {
    seconds(5);
    GameLogic::Instance()->SetGameState(StateRaid);
    seconds(20);
    EXPECT_TRUE(band->IsVisibleEx());
    EXPECT_TRUE(scrollingNotices->PickNoticeInfo());
    seconds(ToCross - 25);
    EXPECT_FALSE(scrollingNotices->PickNoticeInfo());
    GameLogic::Instance()->SetGameState(StateMainCity);  // ends the battle before the next test begins
}

TEST_F(BattlePowerTest, a_gain_is_shown_only_in_the_town) {
    player->SetBattlePower(5120);
    toast->SetBattlePower(120);
    EXPECT_FALSE(toast->IsShow());
    goHome();
    ASSERT_TRUE(toast->IsShow());
    EXPECT_EQ(gains(), "+120");
    // The number in the message runs up to the new battle power. Then the message closes by itself.
    EXPECT_EQ(textOf(toast, "InfoCanvas.PowerLabel"), "5 000");
    seconds(0.5f);
    EXPECT_NE(textOf(toast, "InfoCanvas.PowerLabel"), "5 000");
    seconds(1.9f);
    EXPECT_EQ(textOf(toast, "InfoCanvas.PowerLabel"), "5 120");
    EXPECT_TRUE(toast->IsShow());
    seconds(0.3f);
    EXPECT_FALSE(toast->IsShow());
}

TEST_F(BattlePowerTest, a_beginner_gets_no_message) {
    goHome();
    player->SetBattlePower(149);
    toast->SetBattlePower(100);
    EXPECT_FALSE(toast->IsShow());
}

TEST_F(BattlePowerTest, the_message_waits_while_a_window_is_open) {
    goHome();
    player->SetBattlePower(5200);
    Screens::show("SettingFrame");
    toast->SetBattlePower(50);
    toast->SetBattlePower(30);
    EXPECT_FALSE(toast->IsShow());
    Screens::close("SettingFrame");
    StageHub::get().everySecond(1);
    EXPECT_TRUE(toast->IsShow());
    EXPECT_EQ(gains(), "+80");
    Screens::show("SettingFrame");  // a window that opens later closes the message
    frames(2);
    EXPECT_FALSE(toast->IsShow());
    Screens::close("SettingFrame");
    StageHub::get().everySecond(1);
    EXPECT_FALSE(toast->IsShow());  // each gain is shown only once
}

TEST_F(BattlePowerTest, a_gain_from_outside_the_town_waits_while_a_guide_runs_and_is_not_counted_twice) {
    player->SetBattlePower(5200);
    toast->SetBattlePower(55);
    GuidePlay* guide = Guides::find(Guide::Pet);
    StepManager::Instance()->began(guide);
    goHome();
    EXPECT_EQ(player->pendingBattlePower, 55);
    StepManager::Instance()->ended(guide);
}

TEST_F(BattlePowerTest, very_large_gains_do_not_overflow) {
    goHome();
    player->SetBattlePower(2'000'000'000);
    Screens::show("SettingFrame");
    for (int i = 0; i < 2; ++i) toast->SetBattlePower(1'500'000'000);
    EXPECT_EQ(player->pendingBattlePower, 2'000'000'000);
}
