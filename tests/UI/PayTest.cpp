// Payments: the question, the request to the server, and the screen that opens again afterwards.
#include <ranges>
#include <set>

#include "Classes/Data/HouseKinds.h"
#include "Classes/Data/TextTables.h"
#include "Classes/Net/NetCenter/TownMessages.h"
#include "Classes/Platform/base/Alerts.h"
#include "Classes/Platform/base/CmdMgr.h"
#include "Classes/Platform/base/Screens.h"
#include "Classes/Platform/base/Shortcuts.h"
#include "Classes/Platform/device/Stage.h"
#include "Classes/UI/Common/AlertFrame.h"
#include "Classes/UI/Common/MsgInfoFrame.h"
#include "Classes/UI/Common/PlayerMoneyFrame.h"
#include "Classes/UI/Shop/PayAlertFrame.h"
#include "tests/support/GameTest.h"

namespace {

struct PayTest : GameTest {
    PayTest() { enterMainCity(); }
    ~PayTest() override {
        pay->Close();
        for (auto& [action, row] : m_real | std::views::reverse) PaidActions::on(action, row);
    }

    // Replaces the action of a payment. The destructor restores the game's own.
    void paidFor(int action, PaidAction row) {
        m_real.emplace_back(action, PaidActions::action(action));
        PaidActions::on(action, std::move(row));
    }

    void ok() { tap(pay, "CanvasMain.SubMitCanvas"); }
    std::string text(const char* label) { return textOf(pay, label); }
    std::string price() { return text("CanvasMain.SubMitCanvas.NumLabel"); }

    PayAlertFrame* pay = PayAlertFrame::Instance();
    PlayerMoneyFrame& caller = *PlayerMoneyFrame::Instance();

private:
    std::vector<std::pair<int, PaidAction>> m_real;
};

}  // namespace

TEST_F(PayTest, only_successful_payments_are_reported_as_spent) {
    static std::vector<std::string> reported;  // static, as the listener stays after this test
    NC::AddListener(NC::SparksSpent, [] { reported.push_back(NC::GetCurrentArg<std::string>(2)); });
    bool succeeds = false;
    paidFor(PayHeroCamp, {.run = [&](const PaidArgs& a) { return succeeds && a.credits; }});
    for (bool runs : {false, true}) {
        SCOPED_TRACE(runs);
        succeeds = runs;
        caller.Show();
        pay->DoPay(PayCredits, 40, PayHeroCamp, {}, &caller);
        EXPECT_FALSE(caller.IsShow());
        ok();
        EXPECT_FALSE(pay->IsShow());
        EXPECT_TRUE(caller.IsShow());
        EXPECT_EQ(reported.size(), size_t(runs));
    }
    EXPECT_EQ(reported[0], "fb_content_type:82");  // 82 is `PayHeroCamp`
    caller.Close();
}

TEST_F(PayTest, the_second_of_two_quick_taps_does_not_reach_the_window_behind) {
    int paid = 0;
    paidFor(PayHeroCamp, {.run = [&](const PaidArgs&) { ++paid; }});
    AlertFrame* behind = AlertFrame::Instance();  // with its button in the same place
    behind->Show(AlertNoSparks);
    pay->DoPay(PayCredits, 40, PayHeroCamp, {}, behind);
    doubleTap(pay, "CanvasMain.SubMitCanvas");
    EXPECT_EQ(paid, 1);
    EXPECT_TRUE(behind->IsShow());
    frame(10);  // a pause, since quick taps are ignored
    pressOk();
    EXPECT_FALSE(behind->IsShow());
}

TEST_F(PayTest, a_double_tap_does_not_confirm_the_next_payment) {
    int paid = 0;
    paidFor(PaySoulArmSkill, {.run = [&](const PaidArgs&) { ++paid; }});
    paidFor(PayHeroCamp, {.run = [&](const PaidArgs&) { pay->DoPay(PayCredits, 1, PaySoulArmSkill, {7}); }});
    pay->DoPay(PayCredits, 40, PayHeroCamp, {});
    frame(30);
    doubleTap(pay, "CanvasMain.SubMitCanvas");
    EXPECT_TRUE(pay->IsShow());
    EXPECT_EQ(paid, 0);
    payNow();
    EXPECT_EQ(paid, 1);
}

TEST_F(PayTest, a_price_above_the_storage_limit_shows_a_note) {
    constexpr int limit = 5'000;
    player->SetMaxMoney(limit);
    player->SetMoney(0);
    for (int coins : {limit, limit + 1}) {
        pay->DoPay(PayMoney, coins, PayUpgrade, {1, 0}, &caller);
        EXPECT_EQ(text("CanvasMain.RoomLabel").empty(), coins <= limit);
        pay->Close();
    }
}

TEST_F(PayTest, an_accepted_offer_calls_its_own_action) {
    std::vector<std::string> done;
    player->SetCredit(50);
    caller.Show();
    const auto offer = [&](const char* what) {
        PaidActions::askSparks(
            20, [&, what] { done.push_back(what); }, &caller);
    };
    offer("declined");
    tap(pay, "CloseImg");
    offer("declined by the back key");
    Stage::Instance()->keyBackClicked();
    EXPECT_TRUE(caller.IsShow());
    offer("first");
    offer("while it is asked");
    EXPECT_EQ(price(), "20");
    ok();
    EXPECT_TRUE(caller.IsShow());
    player->SetCredit(19);
    offer("too dear");
    ok();
    EXPECT_THAT(done, testing::ElementsAre("first"));
    caller.Close();
}

TEST_F(PayTest, a_payment_without_an_action_or_its_values_is_not_offered) {
    paidFor(PayHeroCamp, PaidAction{});
    pay->DoPay(PayCredits, 10, PayHeroCamp, {});
    EXPECT_FALSE(pay->IsShow());
    EXPECT_TRUE(MsgInfoFrame::Instance()->IsShow());
    constexpr int unknown = 1'000;
    for (int action : {int(PayTrain), int(PayUpgrade), int(PayTalent), unknown})
        pay->DoPay(PayCredits, 10, action, {});
    EXPECT_FALSE(pay->IsShow());
}

TEST_F(PayTest, an_action_receives_whether_dont_ask_again_is_ticked) {
    std::vector<bool> answers;
    paidFor(PaySoulArmSkill, {.run = [&](const PaidArgs& a) { answers.push_back(a.ticked); },
                              .ticked = [](const PaidArgs&) { return true; }});
    for (bool untick : {false, true}) {
        pay->DoPay(PayCredits, 1, PaySoulArmSkill, {7});
        if (untick) tap(pay, "CanvasMain.CheckCanvs");
        ok();
    }
    EXPECT_THAT(answers, testing::ElementsAre(true, false));
}

TEST_F(PayTest, some_questions_enable_ok_only_after_a_countdown) {
    int given = 0;
    paidFor(PayDonateToTask, {.run = [&](const PaidArgs&) { ++given; }});
    constexpr int secondsToWait = 3;
    pay->DoPay(PayCredits, 12, PayDonateToTask, {5, 0, 0, secondsToWait});
    EXPECT_EQ(price(), "3s");
    ok();
    EXPECT_EQ(given, 0);
    seconds(secondsToWait + 1);
    EXPECT_EQ(price(), "12");
    ok();
    EXPECT_EQ(given, 1);
}

// Offsets in requests: after the sequence number, and after the player's id, which follows it.
constexpr size_t AfterSequence = 8, AfterUser = 16;

TEST_F(PayTest, payments_send_the_right_requests_and_values) {
    struct Row {
        int action;
        std::vector<int64_t> values;  // the fewest that the action needs
        uint16_t request;
        std::vector<int32_t> numbers = {};  // the numbers in the request, each in four bytes
        size_t at = AfterSequence;          // offset at which these numbers begin
    };
    constexpr int32_t tenTokens = 10 | 1 << 16;  // two numbers in four bytes: 10 and 1
    const Row rows[] = {{PayUpgradeSoldier, {2}, Requests::UpgradeSoldier, {2}},
                        {PayBuilder, {}, Requests::BuyBuilder},
                        {PayFinishSoldierUpgrade, {}, Requests::HurrySoldierUpgrade},
                        {PayFillStore, {FillDew, 500}, Requests::FillStore, {FillDew, 500}},
                        {PayProtection, {2}, Requests::BuyShield, {0, 2}},
                        {PayDungeon, {}, Requests::BuyDungeonTry},
                        {PayRevive, {5}, Requests::ReviveHero, {5}},
                        {PayGuildPresentWithChips, {3}, Requests::GiveToClub, {1, 3}, AfterUser},
                        {PayGuildPresentWithItem, {41, 3}, Requests::GiveToClub, {2, 3}, AfterUser},
                        {PayGuildPresent, {9}, Requests::GiveToClub, {0, 9}, AfterUser},
                        {PayRewardTasks, {}, Requests::PinUpNewTasks},
                        {PayDraw, {2}, Requests::DrawItems, {2}},
                        {PayBagCells, {}, Requests::BuyBagCells},
                        {PaySandTableSnatch, {}, Requests::SnatchGuards},
                        {PaySandTableStamina, {}, Requests::BuyStamina},
                        {PayHeroPromotion, {5}, Requests::PromoteHero, {5}},
                        {PayGiftBag, {4}, Requests::BuyGift, {4}},
                        {PayChampionshipAttempts, {}, Requests::BuyChampionshipTries},
                        {PayUnchartedForce, {}, Requests::ForceMonsters},
                        {PaySlotCoins, {10}, Requests::BuyReelTokens, {tenTokens}, AfterUser},
                        {PayTreasure, {51, 10}, Requests::OpenTreasure},
                        {PayNobilityGift, {2}, Requests::BuyNobilityBasket, {2}},
                        {PayLuckyMall, {99, 61, 1}, Requests::BuyAtStall},
                        {PayCampBossInfo, {6}, Requests::PayForCampBoss},
                        {PayCampBossAttempts, {}, Requests::PayForCampBoss}};
    for (const Row& row : rows) {
        SCOPED_TRACE(row.action);
        server.requests.clear();
        if (!row.values.empty()) {
            pay->DoPay(PayNothing, 0, row.action, {row.values.begin(), row.values.end() - 1});
            frame(3);
            EXPECT_EQ(server.count(row.request), 0);
        }
        pay->DoPay(PayNothing, 0, row.action, row.values);
        ASSERT_TRUE(until([&] { return server.count(row.request) == 1; }));
        for (const auto& request : server.requests) {
            if (request.id != row.request) continue;
            std::vector<int32_t> sent(row.numbers.size());
            ASSERT_GE(request.bytes.size(), row.at + 4 * sent.size());
            if (!sent.empty()) std::memcpy(sent.data(), request.bytes.data() + row.at, 4 * sent.size());
            EXPECT_EQ(sent, row.numbers);
        }
    }
}

TEST_F(PayTest, a_price_in_real_money_needs_no_sparks) {
    int bought = 0;
    paidFor(PayLimitedHero,
            {.run = [&](const PaidArgs&) { ++bought; }, .price = [](const PaidArgs&) { return "$ 2"; }});
    player->SetCredit(0);
    pay->DoPay(PayCredits, 0, PayLimitedHero, {});
    ASSERT_TRUE(pay->IsShow());
    EXPECT_EQ(price(), "$ 2");
    EXPECT_EQ(bought, 0);
    ok();
    EXPECT_EQ(bought, 1);
}

TEST_F(PayTest, payments_without_an_action_are_reported_as_missing) {
    std::set<std::string> rows;
    for (const MissingRow& row : PaidActions::missing()) rows.insert(row.row);
    EXPECT_FALSE(rows.contains("paid action 1"));
    for (int action = PayBuild; action < PayOffer; ++action) {
        const PaidKind* kind = PaidActions::kind(action);
        ASSERT_TRUE(kind);
        EXPECT_EQ(kind->action, action);
        // Only the text below the title may contain placeholders for numbers.
        EXPECT_EQ(GetTextInfo(kind->words.title).find('%'), std::string::npos) << action;
        EXPECT_EQ(rows.contains("paid action " + std::to_string(action)), !PaidActions::action(action).run);
    }
    for (const MissingRow& row : Shortcuts::missing()) EXPECT_NE(row.row, "ShopFrame");
}

TEST_F(PayTest, shortcuts_open_the_right_screen_or_return_false) {
    constexpr int unknownChoice = 9, paintPots = 40;  // `paintPots`: a kind of items
    EXPECT_FALSE(Shortcuts::go(From::Signpost, unknownChoice));
    EXPECT_TRUE(Shortcuts::go(From::HouseMain, int(HouseKind::DrillYard), {.building = 3}));
    EXPECT_TRUE(Screens::isShown("BarracksFrame"));
    Screens::close("BarracksFrame", false);
    caller.Show();
    EXPECT_TRUE(Shortcuts::go(From::Bag, paintPots, {}, &caller));
    EXPECT_FALSE(caller.IsShow());
    EXPECT_TRUE(Screens::isShown("ShopFrame"));
    Screens::close("ShopFrame", false);
}
