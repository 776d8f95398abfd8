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

struct WishingWellTest : GameTest {
    WishingWellTest() {
        sample::longestWait = 600;  // seconds for which the box stays closed after a wish
        enterMainCity();
        EXPECT_TRUE(until([] { return wishingWell->isOpen(); }));
        screen->Show();
        frame(30);  // until the theme that the screen has requested arrives
    }
    ~WishingWellTest() override {
        sample::longestWait = wait;
        for (const char* name : {"WishingWellSelectFrame", "WishingWellFrame"}) Screens::close(name, false);
    }
    bool counts(const std::string& label, const std::string& left) {
        return textOf(screen, "CanvasMain." + label).ends_with(left);
    }
    void wish() {
        const int before = wishingWell->theme().wishes;
        ASSERT_TRUE(until([&] { return isShown(screen, "AllCanvas"); }));
        tap(screen, "AllCanvas.Item_1");
        ASSERT_TRUE(isShown(screen, "CanvasPopWishing"));
        tap(screen, "CanvasPopWishing.WishingBtn");
        ASSERT_EQ(wishingWell->theme().wishes, before + 1);
    }

    WishingWellFrame* screen = WishingWellFrame::Instance();
    const double wait = sample::longestWait;
};

Theme themeOf(uint8_t type) {
    Theme m{};
    m.themeSeconds = 1'000;
    m.theme = type;
    return m;
}

}  // namespace

TEST_F(WishingWellTest, the_first_wish_is_free_and_the_others_cost_pennies) {
    sample::longestWait = 60;  // the box stays closed until the end of the test
    const int paid = WishingWell::mostWishes() - 1;
    const std::string all = "/" + std::to_string(paid);
    EXPECT_TRUE(counts("FreeTimesLab", "1/1"));
    EXPECT_TRUE(counts("CoinTimesLab", std::to_string(paid) + all));
    wish();
    EXPECT_TRUE(counts("FreeTimesLab", "0/1"));
    EXPECT_TRUE(counts("CoinTimesLab", std::to_string(paid) + all));
    // The wish is animated: cards fly out of the well, and into the box.
    ASSERT_TRUE(until([&] { return isShown(screen, "CanvasWishingAni.RewardItem1"); }));
    ASSERT_TRUE(until([&] { return isHidden(screen, "CanvasWishingAni"); }));
    EXPECT_EQ(wishingWell->rewards().size(), 1u);

    sample::put(server.account(), WishingWell::Prop, 5);
    frame(10);
    const int pennies = CItemMgr::Instance()->GetItemNumByID(WishingWell::Prop);
    wish();
    EXPECT_TRUE(counts("CoinTimesLab", std::to_string(paid - 1) + all));
    EXPECT_TRUE(until([&] {
        return CItemMgr::Instance()->GetItemNumByID(WishingWell::Prop) ==
               pennies - wishingWellTable().GetWishingPropNum(1);
    }));
    ASSERT_TRUE(until([&] { return isHidden(screen, "CanvasWishingAni"); }));
    EXPECT_EQ(wishingWell->rewards().size(), 1u);  // an equal reward is added to the first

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
    Theme m = themeOf(1);
    m.rewardCount = 200;  // more than the message has entries
    for (auto& reward : m.rewards) reward = {Hourglass5, reward.Item, 1};
    receive(m);
    EXPECT_EQ(wishingWell->rewards().size(), 5u);
    ASSERT_TRUE(isShown(screen, "CanvasPopGetReward"));
    tap(screen, "CanvasPopGetReward.GetBtn");
    EXPECT_TRUE(isHidden(screen, "CanvasPopGetReward"));
    EXPECT_TRUE(wishingWell->rewards().empty());
    EXPECT_TRUE(until([&] { return server.count(Requests::OpenWellBox) == 1; }));
}

TEST_F(WishingWellTest, rewards_beyond_the_boxs_five_kinds_go_to_the_bag) {
    constexpr uint8_t last = 6;
    sample::put(server.account(), WishingWell::Prop, 20);
    screen->Close();
    const int before =
        CItemMgr::Instance()->GetItemNumByID(wishingWellTable().GetWishingWellItem(1, last)->PropId);
    for (uint8_t mark = 1; mark <= last; ++mark) {
        if (mark == last) sample::longestWait = 2;
        ASSERT_TRUE(wishingWell->MyRequestWishing(mark));
        frame(5);
    }
    EXPECT_EQ(wishingWell->rewards().size(), 5u);  // more don't fit
    EXPECT_GT(CItemMgr::Instance()->GetItemNumByID(wishingWellTable().GetWishingWellItem(1, last)->PropId),
              before);
    EXPECT_FALSE(wishingWell->IsWishingRewardsCanGet());
    // The box opens even while the screen is closed.
    EXPECT_TRUE(until([] { return wishingWell->IsWishingRewardsCanGet(); }));
    EXPECT_TRUE(wishingWell->hasNews());
}

TEST_F(WishingWellTest, on_some_days_wishes_are_chosen_from_a_list) {
    server.answer(Requests::AskForWell,
                  [](const SampleServer::Request&) {});  // the sample servers have another theme today
    receive(themeOf(WishingWell::ChosenTheme));
    tap(screen, "AllCanvas.AddItemCanvas");
    auto* catalogue = WishingWellSelectFrame::Instance();
    ASSERT_TRUE(catalogue->IsShow());
    EXPECT_TRUE(isHidden(catalogue, "InfoCanvas.PosyCanvas"));
    auto* list = control<D_ListBox>(catalogue, "ListBoxItem");
    EXPECT_GT(list->Data(0)->toWorld({}).y,
              list->toWorld({}).y + float(list->Height()) / 2);  // the list starts at the top
    tap(list->Data(0)->Find("CanvasItem_2"));
    EXPECT_TRUE(isShown(catalogue, "InfoCanvas.PosyCanvas"));  // the description of gear
    tap(catalogue, "InfoCanvas.SelectButton");
    ASSERT_TRUE(screen->IsShow());
    ASSERT_TRUE(isShown(screen, "CanvasPopWishing"));
    receive(themeOf(WishingWell::ChosenTheme));  // the answer that opening the screen has requested
    ASSERT_TRUE(isShown(screen, "CanvasPopWishing"));
    tap(screen, "CanvasPopWishing.CloseImg");
    EXPECT_TRUE(catalogue->IsShow());
}
