// The bag and the screens around it, with the sample world's items.
#include "Classes/Data/HomeTables.h"
#include "Classes/Data/ItemTables.h"
#include "Classes/Data/TextTables.h"
#include "Classes/Logic/Bag/CItemMgr.h"
#include "Classes/Logic/Bag/ItemGifts.h"
#include "Classes/Logic/Bag/ItemUse.h"
#include "Classes/Net/NetCenter/BagMessages.h"
#include "Classes/Platform/base/Shortcuts.h"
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

struct BagTest : GameTest {
    BagFrame* bag = BagFrame::Instance();
    CItemMgr* items = CItemMgr::Instance();

    BagTest() {
        enterMainCity();
        items->Clear();
        for (ItemInfo item : {ItemInfo{Hourglass5, 3}, {BagOfCoins, 5}, {MarketBasket, 4}})
            items->UpdateOneItem(item, false);
        bag->goShow();
        frame();
    }
    ~BagTest() override {
        bag->Close();
        GetRewardFrame::Instance()->Close();
    }
    D_ItemCanvas* cell(int index) {
        auto* row = control<D_ListBox>(bag, "ItemListBox")->Data(index / 4);
        return row->Find<D_ItemCanvas>("ListRow.CanvasItem_" + std::to_string(index % 4 + 1));
    }
    std::string label(BaseFrame* screen, const char* path) { return textOf(screen, path); }
};

TEST_F(BagTest, opening_the_bag_clears_the_mark_for_new_parcels) {
    bag->Close();
    EXPECT_FALSE(playerItemUse->waitToBeOpened());
    items->UpdateOneItem({BagOfCoins, 6}, true);
    EXPECT_TRUE(playerItemUse->waitToBeOpened());
    bag->goShow();
    EXPECT_FALSE(playerItemUse->waitToBeOpened());
    items->UpdateOneItem({Hourglass5, 9}, true);  // hourglasses aren't used in the bag
    EXPECT_FALSE(playerItemUse->waitToBeOpened());
}

TEST_F(BagTest, the_bag_lists_all_items_or_only_one_kind) {
    EXPECT_EQ(control<D_ListBox>(bag, "ItemListBox")->Count(), (items->GetItemGridNum() + 1 + 3) / 4);
    EXPECT_NE(cell(0)->getTag(), 0);
    EXPECT_EQ(cell(3)->getTag(), 0);
    tap(bag, "CanvasTab_3");  // parcels
    EXPECT_EQ(control<D_ListBox>(bag, "ItemListBox")->Count(), 1);
    EXPECT_EQ(cell(0)->getTag(), MarketBasket);
    EXPECT_FALSE(cell(1)->isVisible());
    tap(bag, "CanvasTab_4");  // the player has no items of this kind, so that the list stays
    EXPECT_EQ(cell(0)->getTag(), MarketBasket);

    // An item that was used up disappears from the bag.
    items->UpdateOneItem({MarketBasket, 0}, true);
    tap(bag, "CanvasTab_1");
    EXPECT_FALSE(items->GetItemByID(MarketBasket));
}

TEST_F(BagTest, new_slots_in_the_bag_do_not_scroll_its_list) {
    auto* table = control<D_ListBox>(bag, "ItemListBox")->table();
    const auto fromTop = [=] { return table->getContentOffset().y - table->minOffset().y; };
    const int rows = control<D_ListBox>(bag, "ItemListBox")->Count();
    ASSERT_EQ(fromTop(), 0);
    receive(MSG_RESP_ADDITEMGRID{.cells = 20});
    EXPECT_EQ(control<D_ListBox>(bag, "ItemListBox")->Count(), rows + 5);
    EXPECT_EQ(fromTop(), 0);
}

TEST_F(BagTest, a_player_chooses_how_many_items_to_sell) {
    for (int i = 0; i < 3; ++i)
        if (cell(i)->getTag() == Hourglass5) tap(middleOf(cell(i)));
    EXPECT_EQ(label(bag, "CanvasInfo.NameLabel"),
              GetTextInfo(uint32_t(itemTables().GetItemDBInfo(Hourglass5)->NameId)));
    tap(bag, "CanvasInfo.SellBtn");
    ASSERT_TRUE(isShown(bag, "CanvasPop"));
    tap(bag, "CanvasPop.CanvasCount.plusBtn");
    tap(bag, "CanvasPop.CanvasCount.plusBtn");
    tap(bag, "CanvasPop.CanvasCount.minusBtn");
    EXPECT_EQ(label(bag, "CanvasPop.CanvasCount.CountLabel"), "2");
    tap(bag, "CanvasPop.CanvasCount.ComfirmBtn");
    EXPECT_TRUE(isHidden(bag, "CanvasPop"));
    EXPECT_TRUE(until([this] { return server.count(Requests::SellItem) == 1; }));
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
    receive(gift);
    gift.left = 0;
    receive(gift);  // is shown after the first one
    ASSERT_TRUE(won->IsShow());
    EXPECT_TRUE(isHidden(won, "AgainBtn"));
    seconds(2);
    EXPECT_TRUE(isShown(won, "AllItem.CanvasItem_2"));
    EXPECT_TRUE(isHidden(won, "AllItem.CanvasItem_3"));
    EXPECT_EQ(label(won, "AllItem.CanvasItem_2.Num"), "500");
    EXPECT_TRUE(isHidden(won, "AgainBtn"));  // the next gift has to be shown first
    tap(won, "ExitBtn");
    seconds(2);
    EXPECT_TRUE(isHidden(won, "AgainBtn"));
    EXPECT_EQ(items->GetItemNumByID(MarketBasket), 0);
    tap(won, "ExitBtn");
    frame(10);
    EXPECT_FALSE(won->IsShow());
    EXPECT_TRUE(bag->IsShow());
}

TEST_F(BagTest, after_using_an_item_the_player_can_use_another_of_its_kind) {
    MSG_RESP_USEITEMINFO used{{}, {BagOfCoins, 1}, MSG_RESP_USEITEMINFO::OneUsed};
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
    frame(10);
    EXPECT_FALSE(result->IsShow());
}

TEST_F(BagTest, many_gifts_are_opened_ten_at_a_time) {
    const auto opened = [this](size_t batch) {
        ItemInfo gift{};
        size_t seen = 0;
        for (const auto& request : server.requests)
            if (request.id == Requests::UseItem && seen++ == batch)
                std::memcpy(&gift, request.bytes.data() + offsetof(MSG_REQUEST_USEITEM, items), sizeof gift);
        return int(gift.count);
    };
    constexpr int all = 25;
    items->UpdateOneItem({MarketBasket, all}, true);
    playerItemGifts->AutoOpenGift(MarketBasket, 10);
    AutoOpenGiftPopFrame* list = AutoOpenGiftPopFrame::Instance();
    ASSERT_TRUE(until([&] { return list->IsShow() && !playerItemGifts->autoOpening; }));
    EXPECT_THAT((std::vector{opened(0), opened(1), opened(2), opened(3)}),
                testing::ElementsAre(10, 10, 5, 0));
    EXPECT_EQ(control<D_ListBox>(list, "PopFrame.ListBoxItem")->Count(), 3);
    EXPECT_EQ(items->GetItemNumByID(MarketBasket), 0);
    tap(list, "PopFrame.StopBtn");
    EXPECT_FALSE(list->IsShow());
    EXPECT_TRUE(bag->IsShow());

    // Gifts of the guild are also opened in tens. The second of two equal requests must not be dropped.
    sample::put(server.account(), MarketBasket, 20);
    ASSERT_TRUE(until([&] { return items->GetItemNumByID(MarketBasket) == 20; }));
    GetRewardFrame::Instance()->ShowParcels({{MarketBasket, 20}});
    EXPECT_TRUE(until([&] { return items->GetItemNumByID(MarketBasket) == 0; }));
    EXPECT_THAT((std::vector{opened(3), opened(4), opened(5)}), testing::ElementsAre(10, 10, 0));
}

// The contents are shown over the screen where the gifts were used, and the bag stays closed.
TEST_F(BagTest, contents_of_gifts_are_shown_even_if_the_bag_was_closed) {
    items->UpdateOneItem({MarketBasket, 25}, true);
    playerItemGifts->AutoOpenGift(MarketBasket, 10);
    bag->Close();
    EXPECT_TRUE(until([] { return GetRewardFrame::Instance()->IsShow(); }));
    EXPECT_FALSE(playerItemGifts->autoOpening);
}

TEST_F(BagTest, a_disabled_button_tells_where_an_item_is_used) {
    for (int i = 0; i < 3; ++i)
        if (cell(i)->getTag() == Hourglass5) tap(middleOf(cell(i)));
    tap(middleOf(control<D_Control>(bag, "CanvasInfo.GoBtn")));
    constexpr uint32_t tapAHouse = 990893;
    EXPECT_EQ(textOf(MsgInfoFrame::Instance(), "MsgInfoCanvas2.Label"), GetTextInfo(tapAHouse));
    EXPECT_TRUE(bag->IsShow());
    EXPECT_EQ(items->GetItemNumByID(Hourglass5), 3);
}

TEST_F(BagTest, after_using_an_item_the_previous_screen_returns) {
    Screens::show("ItemShopFrame");
    receive(MSG_RESP_USEITEMINFO{{}, {BagOfCoins, 1}, MSG_RESP_USEITEMINFO::Sold});
    EXPECT_FALSE(Screens::isShown("ItemShopFrame"));
    tap(ItemInfoAlertFrame::Instance(), "CanvasInfo.ComfirmBtn");
    frame(10);
    EXPECT_TRUE(Screens::isShown("ItemShopFrame"));
    EXPECT_FALSE(bag->IsShow());
    Screens::close("ItemShopFrame", false);
}

// A new talent replaces the one that was drawn last and not kept. If the old one has at least level 4, the
// game asks for a confirmation first.
TEST_F(BagTest, replacing_a_good_talent_needs_a_confirmation) {
    constexpr uint16_t Draw = 9'071, Third = 13, Fourth = 14;
    itemTables().AddItemInfo(
        {.Id = Draw, .ItemType = TalentKind, .shop_unsing_limit = UsedInBag, .StackNum = 1});
    items->Clear();
    items->UpdateOneItem({Draw, 1}, true);
    for (uint16_t waiting : {Fourth, Third}) {
        HeroTalentRefreshFrame::Instance()->Remember(waiting);
        bag->goShow();
        frame();
        tap(middleOf(cell(0)));
        tap(bag, "CanvasInfo.GoBtn");
        EXPECT_EQ(alert() == AlertTeaForGoodTalent, waiting == Fourth) << alert();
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
