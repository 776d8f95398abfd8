// What is paid for: the question, what the server hears, and what comes back afterwards.
#include <set>

#include "Classes/Platform/base/CmdMgr.h"
#include "Classes/UI/Base/Ways.h"
#include "Classes/UI/Common/AlertFrame.h"
#include "Classes/UI/Common/MsgInfoFrame.h"
#include "Classes/UI/Shop/PayAlertFrame.h"
#include "Classes/Widgets/D_Label.h"
#include "tests/support/GameTest.h"

namespace {

struct PayTest : GameTest {
    PayTest() { enterMainCity(); }
    ~PayTest() override { pay->Close(); }

    void ok() { tap(pay, "CanvasMain.SubMitCanvas"); }
    std::string text(const char* label) { return control<D_Label>(pay, label)->GetText(); }

    PayAlertFrame* pay = PayAlertFrame::Instance();
    TestForm caller;
};

}  // namespace

TEST_F(PayTest, the_paying_screen_comes_back_and_only_what_ran_is_spent) {
    static std::vector<std::string> reported;
    NC::AddListener(4004, [] { reported.push_back(NC::GetCurrentArg<std::string>(2)); });
    bool succeeds = false;
    PaidActions::on(PayHeroCamp, [&](const PaidArgs& a) { return succeeds && a.credits; });
    for (bool runs : {false, true}) {
        succeeds = runs;
        caller.Show();
        pay->DoPay(PayCredits, 40, PayHeroCamp, {}, &caller);
        EXPECT_FALSE(caller.IsShow());
        ok();
        EXPECT_FALSE(pay->IsShow());
        EXPECT_TRUE(caller.IsShow());
        EXPECT_EQ(reported.size(), size_t(runs));
    }
    EXPECT_EQ(reported[0], "fb_content_type:82");
    caller.Close();
}

TEST_F(PayTest, nothing_is_paid_that_nobody_does_or_that_lacks_its_values) {
    PaidActions::on(PayHeroCamp, PaidAction{});
    pay->DoPay(PayCredits, 10, PayHeroCamp, {});
    EXPECT_FALSE(pay->IsShow());
    EXPECT_TRUE(MsgInfoFrame::Instance()->IsShow());
    for (int action : {int(PayTrain), int(PayUpgrade), int(PayTalent), 1000})
        pay->DoPay(PayCredits, 10, action, {});
    EXPECT_FALSE(pay->IsShow());
}

TEST_F(PayTest, dont_ask_again_is_handed_to_the_action) {
    std::vector<bool> answers;
    PaidActions::on(PaySoulArmSkill, {.run = [&](const PaidArgs& a) { answers.push_back(a.ticked); },
                                      .ticked = [](const PaidArgs&) { return true; }});
    for (bool untick : {false, true}) {
        pay->DoPay(PayCredits, 1, PaySoulArmSkill, {7});
        if (untick) tap(pay, "CanvasMain.CheckCanvs");
        ok();
    }
    EXPECT_THAT(answers, testing::ElementsAre(true, false));
}

TEST_F(PayTest, some_questions_wait_and_some_expire) {
    int given = 0;
    PaidActions::on(PayDonateToTask, [&](const PaidArgs&) { ++given; });
    pay->DoPay(PayCredits, 12, PayDonateToTask, {5, 0, 0, 3});
    EXPECT_EQ(text("CanvasMain.SubMitCanvas.NumLabel"), "3s");
    ok();
    EXPECT_EQ(given, 0);
    frame(30 * 4);
    EXPECT_EQ(text("CanvasMain.SubMitCanvas.NumLabel"), "12");
    ok();
    EXPECT_EQ(given, 1);
}

TEST_F(PayTest, the_tables_name_what_waits_for_its_feature) {
    std::set<std::string> rows;
    for (const MissingRow& row : PaidActions::missing()) rows.insert(row.row);
    EXPECT_FALSE(rows.contains("paid action 1"));
    for (int action = 1; action <= 97; ++action) {
        const PaidKind* kind = PaidActions::kind(action);
        ASSERT_TRUE(kind);
        EXPECT_EQ(kind->action, action);
        EXPECT_EQ(rows.contains("paid action " + std::to_string(action)), !PaidActions::action(action).run);
    }
    for (const MissingRow& row : Ways::missing()) EXPECT_NE(row.row, "ShopFrame");
}

TEST_F(PayTest, doors_lead_to_the_right_page_or_say_why_not) {
    EXPECT_FALSE(Ways::go(Door::Signpost, 9));
    EXPECT_TRUE(Ways::go(Door::HouseMain, 3, {.building = 3}));
    EXPECT_TRUE(Screens::isShown("BarracksFrame"));
    Screens::close("BarracksFrame", false);
    caller.Show();
    EXPECT_TRUE(Ways::go(Door::Bag, 40, {}, &caller));
    EXPECT_FALSE(caller.IsShow());
    EXPECT_TRUE(Screens::isShown("ShopFrame"));
    Screens::close("ShopFrame", false);
}
