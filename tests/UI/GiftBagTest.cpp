// Gift bags: each purchase counts once, and isn't offered again.
#include "Classes/Logic/Gifts/GiftTasks.h"
#include "Classes/Logic/Notice/Notices.h"
#include "Classes/Platform/base/JavaEvents.h"
#include "Classes/Platform/base/Screens.h"
#include "Classes/UI/Gifts/GiftBagFrame.h"
#include "Classes/UI/Gifts/PlayerBackAlertFrame.h"
#include "Classes/UI/Shop/PayAlertFrame.h"
#include "Classes/Widgets/D_ListBox.h"
#include "tests/support/GameTest.h"

namespace {

constexpr int Bundle = 101, WeeklyPack = 102, LightSack = 103;             // products of the sample store
constexpr uint16_t LightSackTask = 3, RainyDayBox = 6, HundredSparks = 9;  // gifts of the sample server

struct GiftBagTest : GameTest {
    GiftBagTest() {
        enterMainCity();
        screen->Show();
        EXPECT_TRUE(until([] { return giftTasks->isComplete(); }));
    }
    ~GiftBagTest() override {
        for (const char* name : {"PayAlertFrame", "GiftBagFrame"}) Screens::close(name, false);
    }
    void choose(uint8_t mark) {
        for (D_Canvas* row : control<D_ListBox>(screen, "CanvasMain.CanvasLeft.GiftListBox")->GetItems())
            if (row->Find("ItemCanvas")->getTag() == mark) return tap(row->Find("ItemCanvas"));
        FAIL() << "no page " << int(mark);
    }
    D_Canvas* offer(int index) {
        auto* list = control<D_ListBox>(screen, "CanvasMain.CanvasContent.OtherCanvas.TaskListBox");
        return list->Data(index)->Find<D_Canvas>("ItemCanvas");
    }

    GiftBagFrame* screen = GiftBagFrame::Instance();
};

}  // namespace

TEST_F(GiftBagTest, two_purchases_that_are_verified_in_one_frame_both_count) {
    ASSERT_TRUE(giftTasks->GetGiftTaskComment(GiftPack));
    javaEvents().purchaseVerified(Bundle);
    javaEvents().purchaseVerified(LightSack);
    javaEvents().purchaseVerified(LightSack);
    constexpr int otherProduct = 4711;  // this product isn't a gift
    javaEvents().purchaseVerified(otherProduct);
    EXPECT_FALSE(giftTasks->GetGiftTaskComment(GiftPack));
    EXPECT_TRUE(giftTasks->GetGiftTask(LightSackTask)->taken);
    choose(GiftLocked);
    EXPECT_FALSE(offer(0)->Find("Btn")->IsTouchEnable());
}

TEST_F(GiftBagTest, the_gift_screen_closes_when_its_last_page_is_removed) {
    MSG_RESP_GIFTTASKSTATUS gone{.code = MSG_RESP_GIFTTASKSTATUS::Gone};
    for (const auto& page : giftTasks->pages())
        if (page.mark != GiftPack) gone.marks[gone.count++] = page.mark;
    receive(gone);
    ASSERT_TRUE(screen->IsShow());
    EXPECT_TRUE(giftTasks->isOn());
    javaEvents().purchaseVerified(Bundle);
    EXPECT_FALSE(giftTasks->isOn());
    EXPECT_FALSE(screen->IsShow());
}

TEST_F(GiftBagTest, a_pack_for_sparks_needs_a_confirmation_and_is_paid_once) {
    constexpr int price = 150;
    choose(GiftForCredits);
    const int sparks = player->GetCredit();
    tap(offer(1)->Find("Btn_1"));
    ASSERT_TRUE(PayAlertFrame::Instance()->IsShow());
    EXPECT_EQ(server.count(Requests::BuyGift), 0);
    payNow();
    ASSERT_TRUE(until([] { return giftTasks->GetGiftTask(RainyDayBox)->taken; }));
    EXPECT_EQ(player->GetCredit(), sparks - price);
    RequestBuyGift(RainyDayBox);  // the server refuses to sell it again
    frame(30);
    EXPECT_EQ(player->GetCredit(), sparks - price);
}

TEST_F(GiftBagTest, the_buy_button_buys_only_the_pack_on_the_open_page) {
    struct Store : Device {
        std::vector<std::string> sold;
        std::optional<engine::JavaValue> call(const char* type, const char* method, const char* signature,
                                              const std::vector<engine::JavaValue>& values) override {
            if (method == std::string("buyItem")) sold.push_back(std::get<std::string>(values.at(0)));
            return Device::call(type, method, signature, values);
        }
    } store;
    engine::setJavaHost(&store);
    for (uint8_t page : {GiftPack, GiftWeekly, GiftPack, GiftWeekly}) choose(page);
    auto* buy = control<D_Control>(screen, "CanvasMain.CanvasContent.WeekCanvas.Btn");
    // A thumb that slides over the price buys nothing.
    const engine::Point at = buy->toWorld({60, 30});
    down(at);
    frame(3);
    move(at + engine::Point{50, 0});
    frame(3);
    up(at + engine::Point{100, 0});
    frame(30);
    EXPECT_TRUE(store.sold.empty());
    tap(buy);
    engine::setJavaHost(&device);
    EXPECT_EQ(store.sold, std::vector{std::to_string(WeeklyPack)});
}

TEST_F(GiftBagTest, rewards_for_purchases_are_collected_in_order) {
    const auto button = [this](int stage) { return offer(stage)->Find("Btn"); };
    choose(GiftTopUp);
    EXPECT_TRUE(button(0)->IsVisibleEx() && button(0)->IsTouchEnable());
    EXPECT_FALSE(button(1)->isVisible());
    MSG_RESP_UPDATEGIFTTASKINFO taken{
        .count = 1, .tasks = {{.progress = 100, .id = HundredSparks, .reached = 1, .taken = 1}}};
    receive(taken);
    EXPECT_FALSE(button(0)->IsTouchEnable());
    EXPECT_TRUE(button(1)->IsVisibleEx() && button(1)->IsTouchEnable());
}

TEST_F(GiftBagTest, prices_are_written_as_usual_for_their_currency) {
    const std::pair<int, const char*> prices[] = {{CurrencyUSD, "1234.50"},
                                                  {CurrencyTWD, "1,234"},
                                                  {CurrencyRUB, "1234.5"},
                                                  {CurrencyIRR, "123"},
                                                  {CurrencyCNY, "1234"}};
    for (auto [currency, text] : prices) EXPECT_EQ(GiftBagFrame::MakePriceText(currency, 1234.5f), text);
}

TEST_F(GiftBagTest, a_returning_player_is_welcomed_once) {
    screen->Close();
    auto* welcome = PlayerBackAlertFrame::Instance();
    javaEvents().pushUser(player->GetUserId());
    EXPECT_TRUE(until([&] {
        playerNotices->CheckNotify();
        return welcome->IsShow();
    }));
    welcome->Close(false);
    playerNotices->CheckNotify();
    EXPECT_FALSE(welcome->IsShow());
}

TEST_F(GiftBagTest, removing_an_unloaded_page_keeps_the_others) {
    MSG_RESP_GIFTTASKSTATUS status{.code = MSG_RESP_GIFTTASKSTATUS::On};
    receive(status);
    ASSERT_TRUE(giftTasks->isOn());
    status = {.code = MSG_RESP_GIFTTASKSTATUS::Gone, .count = 1, .marks = {GiftPack}};
    receive(status);
    EXPECT_TRUE(giftTasks->isOn());
    screen->Show();
    EXPECT_TRUE(until([] { return giftTasks->isComplete(); }));
}
