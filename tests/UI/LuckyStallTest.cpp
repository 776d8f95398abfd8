// The fair's lucky stall: its wares, their discount, and the offer that opens before the player buys one.
#include "tests/UI/ActivityTest.h"

#include "Classes/UI/Activity/LuckMallFrame.h"
#include "Classes/UI/Shop/PayAlertFrame.h"
#include "engine/base/FormatText.h"

namespace {

using engine::formatText;
using Ware = AC_LuckMallGoods;

struct LuckyStallTest : ActivityTest {
    LuckyStallTest() { openGame(StallMark); }

    MSG_RESP_AC_TAG_LUCKMALL_INFO wares() {
        return *activities->get<MSG_RESP_AC_TAG_LUCKMALL_INFO>(StallMark);
    }
    // Returns the path of the first ware that is sold for this currency.
    std::string wareFor(Ware::Currency currency) {
        const auto all = wares();
        const auto found = std::ranges::find(all.goods, uint8_t(currency), &Ware::currency);
        return formatText("LeftCanvas.Item_%d", found - all.goods + 1);
    }

    // Changes to the stall's wares, which are then sent again.
    struct Change {
        int discount = 0;  // added to the discount, in per cent
        int amount = 0;    // added to the amount of each ware
    };
    void sendWares(Change change) {
        const auto before = wares();
        MSG_RESP_AC_LUCKMALLL_REFRESH m{};
        m.mark = StallMark;
        m.newGoods = 1;
        m.discount = uint8_t(before.discount + change.discount);
        m.count = before.count;
        std::ranges::copy(before.goods, m.goods);
        for (Ware& ware : m.goods) ware.good.amount = uint16_t(ware.good.amount + change.amount);
        receive(m);
    }

    LuckMallFrame* stall = LuckMallFrame::Instance();
    const std::string offer = "OfferCanvas";  // shows a ware, its price, and a button that buys it
};

}  // namespace

TEST(LuckyStall, a_discount_is_rounded_and_never_above_the_price) {
    const struct {
        uint32_t price;
        int discount, reduced;
    } cases[] = {{99, 15, 84}, {10, 25, 8}, {10, 0, 10}, {10, 100, 0}, {10, 255, 0}};
    for (auto [price, discount, reduced] : cases)
        EXPECT_EQ(LuckMallFrame::priceOf({.price = price, .currency = Ware::Credits}, discount), reduced);
}

TEST_F(LuckyStallTest, the_lucky_stall_sells_each_ware_once) {
    ASSERT_TRUE(stall->IsShow());
    const std::string ware = wareFor(Ware::Coins);
    tap(stall, ware);
    ASSERT_TRUE(isShown(stall, offer));
    tap(stall, offer + ".Btn");
    ASSERT_TRUE(until([&] { return !control<D_Control>(stall, ware)->IsTouchEnable(); }));
    EXPECT_TRUE(isHidden(stall, offer));
}

TEST_F(LuckyStallTest, after_a_refusal_another_discount_can_be_drawn) {
    const std::string draw = "RightCanvas.BtnFree";
    tap(stall, draw);
    MSG_RESP_AC_LUCKMALLL_REFRESH refusal{};
    refusal.mark = StallMark;
    refusal.result = OtherRefusal;
    receive(refusal);
    EXPECT_TRUE(control<D_Control>(stall, draw)->IsTouchEnable());
}

TEST_F(LuckyStallTest, an_offer_closes_if_its_price_or_goods_change) {
    const struct {
        Change change;
        bool staysOpen;
    } answers[] = {{{}, true}, {{.amount = 1}, false}, {{.discount = 20}, false}};
    for (Ware::Currency currency : {Ware::Credits, Ware::Coins})
        for (const auto& [change, staysOpen] : answers) {
            SCOPED_TRACE(formatText("currency %d: discount +%d, amount +%d", int(currency), change.discount,
                                    change.amount));
            tap(stall, wareFor(currency));
            ASSERT_TRUE(isShown(stall, offer));
            sendWares(change);
            EXPECT_EQ(isShown(stall, offer), staysOpen);
            if (staysOpen) tap(stall, offer + ".CloseImg");
        }
}

// A price in sparks needs a confirmation.
TEST_F(LuckyStallTest, the_question_about_a_price_closes_if_other_goods_arrive) {
    auto* question = PayAlertFrame::Instance();
    for (const Change& change : {Change{.amount = 1}, Change{}}) {
        SCOPED_TRACE(change.amount);
        frame(20);  // a pause, so that the next tap isn't a double tap
        tap(stall, wareFor(Ware::Credits));
        tap(stall, offer + ".Btn");
        ASSERT_TRUE(question->IsShow());
        sendWares(change);
        const bool hasChanged = change.amount;
        EXPECT_EQ(question->IsShow(), !hasChanged);
        EXPECT_EQ(stall->IsShow(), hasChanged);
    }
}

// A tap beside an open offer closes it. Further quick taps on the ware that has opened the offer must not do
// so.
TEST_F(LuckyStallTest, quick_taps_that_open_an_offer_do_not_close_it) {
    const auto* ware = control<D_Control>(stall, "LeftCanvas.Item_1");
    constexpr int pause = 60;  // frames
    for (int taps : {1, 2, 3, 4}) {
        frame(pause);
        tapQuickly(ware, taps);
        EXPECT_TRUE(isShown(stall, offer)) << taps;
        frame(pause);
        tapQuickly(ware, 1);
        EXPECT_TRUE(isHidden(stall, offer)) << taps;
    }
}
