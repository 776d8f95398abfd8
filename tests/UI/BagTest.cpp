// The bag and the screens around it, with the sample world's items.
#include "Classes/Data/HomeTables.h"
#include "Classes/Data/ItemTables.h"
#include "Classes/Data/TextTables.h"
#include "Classes/Logic/Bag/CItemMgr.h"
#include "Classes/Logic/Bag/ItemGifts.h"
#include "Classes/Logic/Bag/ItemUse.h"
#include "Classes/Net/NetCenter/BagMessages.h"
#include "Classes/Platform/base/Shortcuts.h"
#include "Classes/Platform/device/Stage.h"
#include "Classes/UI/Bag/BagScreens.h"
#include "Classes/UI/Bag/GetRewardFrame.h"
#include "Classes/UI/Base/Places.h"
#include "Classes/UI/Common/AlertFrame.h"
#include "Classes/UI/Common/ItemCanvas.h"
#include "Classes/UI/Common/MsgInfoFrame.h"
#include "Classes/UI/Heroes/HeroTalentRefreshFrame.h"
#include "Classes/Widgets/D_ListBox.h"
#include "server/Bag.h"
#include "tests/support/GameTest.h"

namespace {

constexpr int InRow = 4;     // how many cells a row of the bag has
constexpr int ToClose = 10;  // frames that a window takes to close

struct BagTest : GameTest {
    BagFrame* bag = BagFrame::Instance();
    CItemMgr* items = CItemMgr::Instance();

    BagTest() {
        enterMainCity();
        items->Clear();
        for (ItemInfo item : {ItemInfo{Hourglass5, 3}, {BagOfCoins, 5}, {MarketBasket, 4}})
            items->setCount(item);
        bag->goShow();
        frame();
    }
    ~BagTest() override {
        bag->Close();
        GetRewardFrame::Instance()->Close();
    }
    D_ListBox* list() { return control<D_ListBox>(bag, "ItemListBox"); }
    D_ItemCanvas* cell(int index) {
        const std::string name = "ListRow.CanvasItem_" + std::to_string(index % InRow + 1);
        return list()->Data(index / InRow)->Find<D_ItemCanvas>(name);
    }
    void select(uint16_t item) {
        for (int i = 0; i < InRow; ++i)
            if (cell(i)->getTag() == item) return tap(middleOf(cell(i)));
        FAIL() << "no item " << item << " in the first row";
    }
    // Returns how many gifts a request has opened. `batch` is its place among all requests that use items.
    int opened(size_t batch) const {
        ItemInfo gift{};
        size_t seen = 0;
        for (const auto& request : server.requests)
            if (request.id == Requests::UseItem && seen++ == batch)
                std::memcpy(&gift, request.bytes.data() + offsetof(MSG_REQUEST_USEITEM, items), sizeof gift);
        return gift.count;
    }
};

TEST_F(BagTest, opening_the_bag_clears_the_mark_for_new_parcels) {
    bag->Close();
    EXPECT_FALSE(playerItemUse->hasNewToOpen());
    items->UpdateOneItem({BagOfCoins, 6});
    EXPECT_TRUE(playerItemUse->hasNewToOpen());
    bag->goShow();
    EXPECT_FALSE(playerItemUse->hasNewToOpen());
    items->UpdateOneItem({Hourglass5, 9});  // hourglasses aren't used in the bag
    EXPECT_FALSE(playerItemUse->hasNewToOpen());
}

TEST_F(BagTest, the_bag_lists_all_items_or_only_one_kind) {
    const int cells = items->GetItemGridNum() + 1;  // the last cell sells more cells
    EXPECT_EQ(list()->Count(), (cells + InRow - 1) / InRow);
    EXPECT_NE(cell(0)->getTag(), 0);
    EXPECT_EQ(cell(3)->getTag(), 0);
    tap(bag, "CanvasTab_3");  // parcels
    EXPECT_EQ(list()->Count(), 1);
    EXPECT_EQ(cell(0)->getTag(), MarketBasket);
    EXPECT_FALSE(cell(1)->isVisible());
    tap(bag, "CanvasTab_4");  // the player has no items of this kind, so that the list stays
    EXPECT_EQ(cell(0)->getTag(), MarketBasket);

    tap(bag, "CanvasTab_3");  // a second tap lists the shelves of this kind, which the back key closes
    EXPECT_TRUE(isShown(bag, "CanvasType"));
    Stage::Instance()->keyBackClicked();
    EXPECT_TRUE(isHidden(bag, "CanvasType"));

    // An item that was used up disappears from the bag.
    items->UpdateOneItem({MarketBasket, 0});
    tap(bag, "CanvasTab_1");
    EXPECT_FALSE(items->GetItemByID(MarketBasket));
}

TEST_F(BagTest, new_slots_in_the_bag_do_not_scroll_its_list) {
    constexpr int more = 20;
    auto* table = list()->table();
    const auto fromTop = [=] { return table->getContentOffset().y - table->minOffset().y; };
    const int rows = list()->Count();
    ASSERT_EQ(fromTop(), 0);
    receive(MSG_RESP_ADDITEMGRID{.cells = more});
    EXPECT_EQ(list()->Count(), rows + more / InRow);
    EXPECT_EQ(fromTop(), 0);
}

TEST_F(BagTest, a_player_chooses_how_many_items_to_sell) {
    select(Hourglass5);
    EXPECT_EQ(textOf(bag, "CanvasInfo.NameLabel"),
              GetTextInfo(uint32_t(itemTables().GetItemDBInfo(Hourglass5)->NameId)));
    tap(bag, "CanvasInfo.SellBtn");
    ASSERT_TRUE(isShown(bag, "CanvasPop"));
    Stage::Instance()->keyBackClicked();
    EXPECT_TRUE(isHidden(bag, "CanvasPop"));
    ASSERT_TRUE(bag->IsShow());
    seconds(1);
    tap(bag, "CanvasInfo.SellBtn");
    tap(bag, "CanvasPop.CanvasCount.plusBtn");
    tap(bag, "CanvasPop.CanvasCount.plusBtn");
    tap(bag, "CanvasPop.CanvasCount.minusBtn");
    EXPECT_EQ(textOf(bag, "CanvasPop.CanvasCount.CountLabel"), "2");
    server.links[player->GetUserId()].delay = 2'000;  // milliseconds
    tap(bag, "CanvasPop.CanvasCount.ComfirmBtn");
    EXPECT_TRUE(isHidden(bag, "CanvasPop"));
    EXPECT_TRUE(until([this] { return server.count(Requests::SellItem) == 1; }));
    frame(30);
    EXPECT_TRUE(
        isPale(control<D_Control>(bag, "CanvasInfo.SellBtn")));  // the player sees that it is being sold
}

TEST_F(BagTest, opened_gifts_are_shown_one_after_the_other) {
    GetRewardFrame* won = GetRewardFrame::Instance();
    MSG_RESP_GETITEMGIFT gift{};
    gift.head = {2506};
    gift.gift = MarketBasket;
    gift.left = 2;
    gift.itemCount = gift.resourceCount = 1;
    gift.items[0] = {Hourglass5, 3};
    gift.resources[0] = {.type = RewardMoney, .amount = 500};
    bag->Close();  // as the question does whether to open it
    receive(gift);
    gift.left = 0;
    receive(gift);  // is shown after the first one
    ASSERT_TRUE(won->IsShow());
    EXPECT_TRUE(isHidden(won, "AgainBtn"));
    seconds(2);
    EXPECT_TRUE(isShown(won, "AllItem.CanvasItem_2"));
    EXPECT_TRUE(isHidden(won, "AllItem.CanvasItem_3"));
    EXPECT_EQ(textOf(won, "AllItem.CanvasItem_2.Num"), "500");
    EXPECT_TRUE(isHidden(won, "AgainBtn"));  // the next gift has to be shown first
    tap(won, "ExitBtn");
    seconds(2);
    EXPECT_TRUE(isHidden(won, "AgainBtn"));
    EXPECT_EQ(items->GetItemNumByID(MarketBasket), 0);
    tap(won, "ExitBtn");
    frame(ToClose);
    EXPECT_FALSE(won->IsShow());
    EXPECT_TRUE(bag->IsShow());
}

TEST_F(BagTest, a_player_stays_in_the_window_that_he_has_opened_before_a_late_gift) {
    Screens::show("EmailFrame");
    ASSERT_FALSE(bag->IsShow());
    MSG_RESP_GETITEMGIFT gift{};
    gift.head = {2506};
    gift.gift = MarketBasket;
    gift.itemCount = 1;
    gift.items[0] = {Hourglass5, 3};
    for (int opened = 0; opened < 2; ++opened) {  // after the first one, the player taps "Open one"
        receive(gift);
        seconds(2);
    }
    tap(GetRewardFrame::Instance(), "ExitBtn");
    seconds(2);
    tap(GetRewardFrame::Instance(), "ExitBtn");
    frame(ToClose);
    EXPECT_FALSE(bag->IsShow());
    EXPECT_TRUE(Screens::isShown("EmailFrame"));
    Screens::close("EmailFrame");
}

TEST_F(BagTest, after_using_an_item_the_player_can_use_another_of_its_kind) {
    MSG_RESP_USEITEMINFO used{.item = {BagOfCoins, 1}, .result = MSG_RESP_USEITEMINFO::OneUsed};
    player->PlayerBase::SetMoney(0);
    receive(used);
    ItemInfoAlertFrame* result = ItemInfoAlertFrame::Instance();
    ASSERT_TRUE(result->IsShow());
    EXPECT_EQ(textOf(result, "TitleLabel"), "Bag of Coins");
    tap(result, "CanvasInfo.ContinueBtn");
    EXPECT_TRUE(until([this] { return server.count(Requests::UseItem) == 1; }));
    used.result = used.Sold;
    receive(used);
    EXPECT_TRUE(isHidden(result, "CanvasInfo.ContinueBtn"));
    frame(20);  // the OK button has replaced the other one, and quick taps there are ignored
    tap(result, "CanvasInfo.ComfirmBtn");
    frame(ToClose);
    EXPECT_FALSE(result->IsShow());
}

TEST_F(BagTest, many_gifts_are_opened_ten_at_a_time) {
    items->UpdateOneItem({MarketBasket, 25});
    playerItemGifts->AutoOpenGift(MarketBasket, 10);
    AutoOpenGiftPopFrame* contents = AutoOpenGiftPopFrame::Instance();
    ASSERT_TRUE(until([&] { return contents->IsShow() && !playerItemGifts->autoOpening; }));
    EXPECT_THAT((std::vector{opened(0), opened(1), opened(2), opened(3)}),
                testing::ElementsAre(10, 10, 5, 0));
    EXPECT_EQ(control<D_ListBox>(contents, "PopFrame.ListBoxItem")->Count(), 3);
    EXPECT_EQ(items->GetItemNumByID(MarketBasket), 0);
    tap(contents, "PopFrame.StopBtn");
    EXPECT_FALSE(contents->IsShow());
    EXPECT_TRUE(bag->IsShow());
}

// The game mustn't drop the second of two equal requests.
TEST_F(BagTest, gifts_of_the_guild_are_also_opened_in_tens) {
    constexpr int gifts = 20;
    const int before = sample::countOf(server.account(), MarketBasket);
    sample::put(server.account(), MarketBasket, gifts);
    ASSERT_TRUE(until([&] { return items->GetItemNumByID(MarketBasket) == before + gifts; }));
    GetRewardFrame::Instance()->ShowParcels({{MarketBasket, gifts}});
    EXPECT_TRUE(until([&] { return items->GetItemNumByID(MarketBasket) == before; }));
    EXPECT_THAT((std::vector{opened(0), opened(1), opened(2)}), testing::ElementsAre(10, 10, 0));
}

// The contents are shown over the screen where the gifts were used, and the bag stays closed.
TEST_F(BagTest, contents_of_gifts_are_shown_even_if_the_bag_was_closed) {
    items->UpdateOneItem({MarketBasket, 25});
    playerItemGifts->AutoOpenGift(MarketBasket, 10);
    bag->Close();
    EXPECT_TRUE(until([] { return GetRewardFrame::Instance()->IsShow(); }));
    EXPECT_FALSE(playerItemGifts->autoOpening);
}

TEST_F(BagTest, a_disabled_button_tells_where_an_item_is_used) {
    select(Hourglass5);
    tap(middleOf(control<D_Control>(bag, "CanvasInfo.GoBtn")));
    constexpr uint32_t tapAHouse = 990893;
    EXPECT_EQ(textOf(MsgInfoFrame::Instance(), "MsgInfoCanvas2.Label"), GetTextInfo(tapAHouse));
    EXPECT_TRUE(bag->IsShow());
    EXPECT_EQ(items->GetItemNumByID(Hourglass5), 3);
}

TEST_F(BagTest, after_using_an_item_the_previous_screen_returns) {
    Screens::show("ItemShopFrame");
    receive(MSG_RESP_USEITEMINFO{.item = {BagOfCoins, 1}, .result = MSG_RESP_USEITEMINFO::Sold});
    EXPECT_FALSE(Screens::isShown("ItemShopFrame"));
    tap(ItemInfoAlertFrame::Instance(), "CanvasInfo.ComfirmBtn");
    frame(ToClose);
    EXPECT_TRUE(Screens::isShown("ItemShopFrame"));
    EXPECT_FALSE(bag->IsShow());
    Screens::close("ItemShopFrame", false);
}

// A new talent replaces the one that was drawn last and not kept. If the old one has at least level 4, the
// game asks for a confirmation first.
TEST_F(BagTest, replacing_a_good_talent_needs_a_confirmation) {
    constexpr uint16_t tea = 9'071, talentOfLevel3 = 13, talentOfLevel4 = 14;
    itemTables().AddItemInfo(
        {.Id = tea, .ItemType = TalentKind, .shop_unsing_limit = UsedInBag, .StackNum = 1});
    items->Clear();
    items->UpdateOneItem({tea, 1});
    for (uint16_t drawn : {talentOfLevel4, talentOfLevel3}) {
        HeroTalentRefreshFrame::Instance()->Remember(drawn);
        bag->goShow();
        frame();
        tap(middleOf(cell(0)));
        tap(bag, "CanvasInfo.GoBtn");
        EXPECT_EQ(alert() == AlertTeaForGoodTalent, drawn == talentOfLevel4) << alert();
        AlertFrame::Instance()->Close();
    }
    HeroTalentRefreshFrame::Instance()->Remember(0);
}

TEST_F(BagTest, the_skin_of_a_building_opens_the_page_of_that_building) {
    const auto [skin, house] = *homeTables().buildSkins().begin();
    EXPECT_TRUE(Shortcuts::go(From::Bag, LastSkinKind, {.id = skin}, bag));
    EXPECT_TRUE(Screens::isShown("BuildUpgradeFrame"));
    EXPECT_FALSE(Shortcuts::go(From::Bag, LastSkinKind, {.id = -1}));
    Screens::close("BuildUpgradeFrame", false);
}

}  // namespace
