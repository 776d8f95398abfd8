// The daily sign-in: today is free, a missed day costs sparks, and enough days give an extra reward.
#include "Classes/Logic/Notice/Notices.h"
#include "Classes/Logic/SignIn/SignIn.h"
#include "Classes/Platform/base/Screens.h"
#include "Classes/UI/Activity/CashRewardFrame.h"
#include "Classes/UI/Base/ShadeFrame.h"
#include "Classes/UI/Common/AlertFrame.h"
#include "Classes/UI/SignIn/PaySignAlertFrame.h"
#include "Classes/UI/WorldBoss/WorldBossHelpFrame.h"
#include "Classes/Widgets/D_Image.h"
#include "tests/support/GameTest.h"

namespace {

// Days of the cycle, which count from 0. When the account is new, the day before today was missed.
enum : uint8_t { MissedDay = 2, Today = 3, LaterDay = 5 };

struct SignInTest : GameTest {
    SignInTest() {
        enterMainCity();
        Screens::show("CashRewardFrame", {.tab = SignInTab});
    }
    ~SignInTest() override {
        for (const char* screen : {"PaySignAlertFrame", "CashRewardFrame"}) Screens::close(screen, false);
    }
    void choose(int day) { tap(screen, "CanvasSignInfo.CanvasItem_" + std::to_string(day)); }
    void sign() { tap(screen, SignButton); }

    static constexpr const char* SignButton = "CanvasSignInfo.CanvasBottom.SignCanvs";
    CashRewardFrame* screen = CashRewardFrame::Instance();
    PaySignAlertFrame* question = PaySignAlertFrame::Instance();  // asks whether to pay for a missed day
    const std::function<bool()> canSign = [this] {
        return control<D_Control>(screen, SignButton)->IsTouchEnable();
    };
};

}  // namespace

TEST_F(SignInTest, signing_in_is_free_but_a_missed_day_costs_sparks) {
    ASSERT_TRUE(screen->IsShow());
    ASSERT_EQ(signIn->today(), Today);
    EXPECT_EQ(signIn->GetSignRewardNum(), 1);
    sign();
    ASSERT_TRUE(until([] { return signIn->isSigned(Today); }));
    EXPECT_EQ(signIn->GetSignRewardNum(), 0);

    const int sparks = player->GetCredit();
    choose(MissedDay);
    sign();
    ASSERT_TRUE(question->IsShow());
    EXPECT_FALSE(signIn->isSigned(MissedDay));
    tap(question, "CanvasMain.SubMitCanvas");
    EXPECT_TRUE(screen->IsShow());
    EXPECT_FALSE(canSign());
    ASSERT_TRUE(until([] { return signIn->isSigned(MissedDay); }));
    EXPECT_LT(player->GetCredit(), sparks);

    choose(LaterDay);
    const int before = server.count(Requests::SignToday);
    sign();
    frame(30);
    EXPECT_EQ(server.count(Requests::SignToday), before) << "a later day can't be signed";
}

TEST_F(SignInTest, a_new_day_enables_the_sign_in_button_again) {
    ASSERT_TRUE(until(canSign));
    // A new day begins while the screen is open, then while it is closed.
    signIn->_setNeedReqSign();
    EXPECT_FALSE(canSign());
    EXPECT_TRUE(until(canSign));
    screen->Close();
    signIn->_setNeedReqSign();
    Screens::show("CashRewardFrame", {.tab = SignInTab});
    ASSERT_TRUE(until(canSign));
    // A new day begins while the question about a missed day is open.
    choose(MissedDay);
    sign();
    ASSERT_TRUE(question->IsShow());
    signIn->_setNeedReqSign();
    EXPECT_FALSE(question->IsShow());
    ASSERT_TRUE(screen->IsShow());
    ASSERT_TRUE(until(canSign));
    choose(Today);
    sign();
    EXPECT_TRUE(until([] { return signIn->isSigned(Today); }));
}

TEST_F(SignInTest, the_current_day_is_selected_by_default) {
    ASSERT_TRUE(until([] { return !SignIn::isAsking(); }));
    const Goods gift = signIn->rewardOf(Today).at(0);
    constexpr uint8_t newDay = Today + 1;
    MSG_RESP_SIGN_INFO cycle{};
    cycle.seconds = sample::Hour;
    cycle.today = newDay;
    cycle.neededDays = 5;
    cycle.rewards[newDay] = {.count = 1, .items = {{uint16_t(gift.id), 1}}};
    receive(cycle);
    EXPECT_EQ(signIn->GetSignRewardNum(), 1);
    sign();
    ASSERT_TRUE(until([this] { return server.count(Requests::SignToday) == 1; }));
    EXPECT_EQ(server.last<MSG_REQUEST_SIGN>(Requests::SignToday).day, newDay);
}

// The town would flash up between the loading screen and the window, and between two windows.
TEST_F(GameTest, the_windows_of_a_new_day_follow_each_other_without_a_gap) {
    login();
    ASSERT_TRUE(until([this] {
        usleep(1'000);  // the HTTP client has a thread of its own
        return game->GetState() == StateMainCity;
    }));
    EXPECT_TRUE(CashRewardFrame::Instance()->IsShow());
    // What waits until the window has closed: first the same window twice, then a gift's message.
    WorldBossHelpFrame* help = WorldBossHelpFrame::Instance();
    for (int i = 0; i < 2; ++i) playerNotices->tell([=] { help->ShowIntro(); }, {"BagFrame"});
    using Gift = MSG_RESP_PRESENTATIONNOTIFY;
    receive(Gift{.kind = Gift::Coins, .value = 300});
    ShadeFrame* shade = ShadeFrame::Instance();
    const auto* darkness = control<D_Image>(shade, "ImgBkg");
    for (BaseFrame* window : std::initializer_list<BaseFrame*>{CashRewardFrame::Instance(), help, help}) {
        ASSERT_TRUE(window->IsShow());
        tap(window, "CloseImg");
        for (int i = 0; i < 15; ++i) {
            EXPECT_TRUE(shade->IsShow() && darkness->getOpacity() == 255);
            frame();
        }
    }
    EXPECT_EQ(alert(), AlertOwnText);
    // After the last one, the town becomes bright.
    tap(AlertFrame::Instance(), "CanvasMain.SubMitCanvas");
    seconds(1);
    EXPECT_FALSE(shade->IsShow());
}

TEST_F(GameTest, the_boss_is_not_left_in_the_dark_after_the_window_of_a_new_day) {
    login();
    ASSERT_TRUE(until([] {
        usleep(1'000);  // the HTTP client has a thread of its own
        return CashRewardFrame::Instance()->IsShow();
    }));
    Screens::show("WorldBossFrame");  // as one of that window's buttons does
    WorldBossHelpFrame::Instance()->ShowIntro();
    tap(WorldBossHelpFrame::Instance(), "CloseImg");
    seconds(1);
    EXPECT_FALSE(ShadeFrame::Instance()->IsShow());
    Screens::closeAll();
}
