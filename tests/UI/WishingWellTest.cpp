// The wishing well: the first wish is free, and rewards wait in a box.
#include "Classes/Data/WishingWellTable.h"
#include "Classes/Logic/Bag/CItemMgr.h"
#include "Classes/Logic/WishingWell/WishingWell.h"
#include "Classes/Platform/base/Screens.h"
#include "Classes/UI/WishingWell/WishingWellFrame.h"
#include "Classes/UI/WishingWell/WishingWellSelectFrame.h"
#include "Classes/Widgets/D_ListBox.h"
#include "server/Bag.h"
#include "server/Feature.h"
#include "tests/support/GameTest.h"

namespace {

using Theme = MSG_RESP_WISHING_WELL_THEME;
constexpr size_t BoxPlaces = 5;
constexpr uint8_t FirstTheme = 1;

struct WishingWellTest : GameTest {
    WishingWellTest() {
        sample::longestWait = 10 * sample::Minute;  // the box stays closed after a wish
        enterMainCity();
        EXPECT_TRUE(until([] { return wishingWell->isOpen(); }));
        screen->Show();
        frame(30);  // until the theme that the screen has requested arrives
    }
    ~WishingWellTest() override {
        for (const char* name : {"WishingWellSelectFrame", "WishingWellFrame"}) Screens::close(name, false);
    }
    // Checks how many free and paid wishes the player has left.
    void expectLeft(int free, int paid) {
        const int most = WishingWell::mostWishes() - 1;
        const std::string freeText = textOf(screen, "CanvasMain.FreeTimesLab");
        const std::string paidText = textOf(screen, "CanvasMain.CoinTimesLab");
        EXPECT_TRUE(freeText.ends_with(std::to_string(free) + "/1")) << freeText;
        EXPECT_TRUE(paidText.ends_with(std::to_string(paid) + "/" + std::to_string(most))) << paidText;
    }
    static int held(uint16_t item) { return CItemMgr::Instance()->GetItemNumByID(item); }
    // Makes the first wish on the board.
    void wish() {
        const int before = wishingWell->theme().wishes;
        ASSERT_TRUE(until([&] { return isShown(screen, "AllCanvas"); }));
        tap(screen, "AllCanvas.Item_1");
        ASSERT_TRUE(isShown(screen, "CanvasPopWishing"));
        tap(screen, "CanvasPopWishing.WishingBtn");
        ASSERT_EQ(wishingWell->theme().wishes, before + 1);
    }

    WishingWellFrame* screen = WishingWellFrame::Instance();
};

Theme openTheme(uint8_t theme) {
    Theme m{};
    m.themeSeconds = 1'000;
    m.theme = theme;
    return m;
}

}  // namespace

TEST_F(WishingWellTest, the_first_wish_is_free_and_the_others_cost_pennies) {
    const int paid = WishingWell::mostWishes() - 1;
    expectLeft(1, paid);
    wish();
    expectLeft(0, paid);
    // The wish is animated: cards fly out of the well, and into the box.
    ASSERT_TRUE(until([&] { return isShown(screen, "CanvasWishingAni.RewardItem1"); }));
    ASSERT_TRUE(until([&] { return isHidden(screen, "CanvasWishingAni"); }));
    EXPECT_EQ(wishingWell->rewards().size(), 1u);

    sample::put(server.account(), WishingWell::Prop, 5);
    frame(10);
    const int pennies = held(WishingWell::Prop), price = wishingWell->price();
    EXPECT_GT(price, 0);
    wish();
    expectLeft(0, paid - 1);
    EXPECT_TRUE(until([&] { return held(WishingWell::Prop) == pennies - price; }));
    ASSERT_TRUE(until([&] { return isHidden(screen, "CanvasWishingAni"); }));
    EXPECT_EQ(wishingWell->rewards().size(), 1u) << "an equal reward is added to the first";

    tap(screen, "CanvasMain.BoxCanvas");
    EXPECT_TRUE(isShown(screen, "CanvasRewardTip"));
}

TEST_F(WishingWellTest, the_back_button_returns_to_the_fair) {
    tap(screen, "BackBtn");
    EXPECT_FALSE(screen->IsShow());
    EXPECT_TRUE(Screens::isShown("ActivityExFrame"));
    Screens::close("ActivityExFrame", false);
}

TEST_F(WishingWellTest, a_full_box_is_emptied_before_the_next_wish) {
    Theme m = openTheme(FirstTheme);
    m.rewardCount = 200;  // more than the message has entries
    for (auto& reward : m.rewards) reward = {.id = Hourglass5, .kind = reward.Item, .amount = 1};
    receive(m);
    EXPECT_EQ(wishingWell->rewards().size(), BoxPlaces);
    ASSERT_TRUE(isShown(screen, "CanvasPopGetReward"));
    tap(screen, "CanvasPopGetReward.GetBtn");
    EXPECT_TRUE(isHidden(screen, "CanvasPopGetReward"));
    EXPECT_TRUE(wishingWell->rewards().empty());
    EXPECT_TRUE(until([&] { return server.count(Requests::OpenWellBox) == 1; }));
}

TEST_F(WishingWellTest, rewards_beyond_the_boxs_five_kinds_go_to_the_bag) {
    constexpr uint8_t last = BoxPlaces + 1;  // marks count from 1
    const uint16_t lastItem = wishingWellTable().GetWishingWellItem(FirstTheme, last)->PropId;
    sample::put(server.account(), WishingWell::Prop, 20);
    screen->Close();
    const int before = held(lastItem);
    for (uint8_t mark = 1; mark <= last; ++mark) {
        if (mark == last) sample::longestWait = 2;  // the box can be opened after two seconds
        ASSERT_TRUE(wishingWell->MyRequestWishing(mark));
        frame(5);
    }
    EXPECT_EQ(wishingWell->rewards().size(), BoxPlaces);
    EXPECT_GT(held(lastItem), before);
    EXPECT_FALSE(wishingWell->IsWishingRewardsCanGet());
    // The box opens even while the screen is closed.
    EXPECT_TRUE(until([] { return wishingWell->IsWishingRewardsCanGet(); }));
    EXPECT_TRUE(wishingWell->hasNews());
}

TEST_F(WishingWellTest, on_some_days_wishes_are_chosen_from_a_list) {
    // The sample servers have another theme today. So they don't answer here.
    server.answer(Requests::AskForWell, [](const SampleServer::Request&) {});
    receive(openTheme(WishingWell::ChosenTheme));
    tap(screen, "AllCanvas.AddItemCanvas");
    auto* catalogue = WishingWellSelectFrame::Instance();
    ASSERT_TRUE(catalogue->IsShow());
    EXPECT_TRUE(isHidden(catalogue, "InfoCanvas.PosyCanvas"));
    auto* list = control<D_ListBox>(catalogue, "ListBoxItem");
    const float middle = list->toWorld({}).y + float(list->Height()) / 2;
    EXPECT_GT(list->Data(0)->toWorld({}).y, middle) << "the list starts at the top";
    tap(list->Data(0)->Find("CanvasItem_2"));
    EXPECT_TRUE(isShown(catalogue, "InfoCanvas.PosyCanvas")) << "gear has values";
    tap(catalogue, "InfoCanvas.SelectButton");
    ASSERT_TRUE(screen->IsShow());
    ASSERT_TRUE(isShown(screen, "CanvasPopWishing"));
    receive(openTheme(WishingWell::ChosenTheme));  // the answer that opening the screen has requested
    ASSERT_TRUE(isShown(screen, "CanvasPopWishing"));
    tap(screen, "CanvasPopWishing.CloseImg");
    EXPECT_TRUE(catalogue->IsShow());
}
