// The daily sign-in: today is free, a missed day costs sparks, and enough days give an extra reward.
#include "Classes/Logic/SignIn/SignIn.h"
#include "Classes/Platform/base/Screens.h"
#include "Classes/UI/Activity/CashRewardFrame.h"
#include "Classes/UI/SignIn/PaySignAlertFrame.h"
#include "tests/support/GameTest.h"

namespace {

struct SignInTest : GameTest {
    SignInTest() {
        enterMainCity();
        Screens::show("CashRewardFrame", {.tab = SignInTab});
    }
    ~SignInTest() override {
        for (const char* screen : {"PaySignAlertFrame", "CashRewardFrame"}) Screens::close(screen, false);
    }
    void sign() { tap(screen, "CanvasSignInfo.CanvasBottom.SignCanvs"); }

    CashRewardFrame* screen = CashRewardFrame::Instance();
};

}  // namespace

TEST_F(SignInTest, signing_in_is_free_but_a_missed_day_costs_sparks) {
    ASSERT_TRUE(screen->IsShow());
    ASSERT_EQ(signIn->today(), 3);
    EXPECT_EQ(signIn->GetSignRewardNum(), 1);
    sign();
    ASSERT_TRUE(until([] { return signIn->isSigned(3); }));
    EXPECT_EQ(signIn->GetSignRewardNum(), 0);

    const int sparks = player->GetCredit();
    tap(screen, "CanvasSignInfo.CanvasItem_2");
    sign();
    ASSERT_TRUE(PaySignAlertFrame::Instance()->IsShow());
    EXPECT_FALSE(signIn->isSigned(2));
    tap(PaySignAlertFrame::Instance(), "CanvasMain.SubMitCanvas");
    EXPECT_TRUE(screen->IsShow());
    EXPECT_FALSE(control<D_Control>(screen, "CanvasSignInfo.CanvasBottom.SignCanvs")->IsTouchEnable());
    ASSERT_TRUE(until([] { return signIn->isSigned(2); }));
    EXPECT_LT(player->GetCredit(), sparks);

    tap(screen, "CanvasSignInfo.CanvasItem_5");
    const int asked = server.count(Requests::SignToday);
    sign();
    frame(30);
    EXPECT_EQ(server.count(Requests::SignToday), asked);
}

TEST_F(SignInTest, a_new_day_enables_the_sign_in_button_again) {
    const auto canSign = [this] {
        return control<D_Control>(screen, "CanvasSignInfo.CanvasBottom.SignCanvs")->IsTouchEnable();
    };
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
    tap(screen, "CanvasSignInfo.CanvasItem_2");
    sign();
    ASSERT_TRUE(PaySignAlertFrame::Instance()->IsShow());
    signIn->_setNeedReqSign();
    EXPECT_FALSE(PaySignAlertFrame::Instance()->IsShow());
    ASSERT_TRUE(screen->IsShow());
    ASSERT_TRUE(until(canSign));
    tap(screen, "CanvasSignInfo.CanvasItem_3");
    sign();
    EXPECT_TRUE(until([] { return signIn->isSigned(3); }));
}

TEST_F(SignInTest, the_current_day_is_selected_by_default) {
    ASSERT_TRUE(until([] { return !SignIn::isAsking(); }));
    const Goods parcel = signIn->rewardOf(3).at(0);
    constexpr uint8_t today = 4;
    MSG_RESP_SIGN_INFO cycle{};
    cycle.seconds = 3'600;
    cycle.today = today;
    cycle.neededDays = 5;
    cycle.rewards[today] = {.count = 1, .items = {{uint16_t(parcel.id), 1}}};
    receive(cycle);
    EXPECT_EQ(signIn->GetSignRewardNum(), 1);
    sign();
    ASSERT_TRUE(until([this] { return server.count(Requests::SignToday) == 1; }));
    EXPECT_EQ(server.last<MSG_REQUEST_SIGN>(Requests::SignToday).day, today);
}
