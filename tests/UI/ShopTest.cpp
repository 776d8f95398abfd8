// The shops: their cards, payments, and the requests that are sent.
#include "Classes/Data/Feeds.h"
#include "Classes/Data/ItemKinds.h"
#include "Classes/Data/ItemTables.h"
#include "Classes/Data/RewardKinds.h"
#include "Classes/Data/TextTables.h"
#include "Classes/Logic/Bag/CItemMgr.h"
#include "Classes/Logic/Bag/ItemShops.h"
#include "Classes/Logic/Player/Player.h"
#include "Classes/Logic/Player/SceneSkins.h"
#include "Classes/Logic/scene/SceneManager.h"
#include "Classes/Net/NetCenter/PlayerMessages.h"
#include "Classes/Net/NetMessage.h"
#include "Classes/Platform/base/Globals.h"
#include "Classes/Platform/base/Languages.h"
#include "Classes/Platform/base/Screens.h"
#include "Classes/UI/Bag/GetRewardFrame.h"
#include "Classes/UI/Bag/ItemBatchBuyPopFrame.h"
#include "Classes/UI/Bag/ItemInfoPopFrame.h"
#include "Classes/UI/Base/FrameManager.h"
#include "Classes/UI/Common/MsgInfoFrame.h"
#include "Classes/UI/Shop/BuySkinFrame.h"
#include "Classes/UI/Shop/ItemShopFrame.h"
#include "Classes/UI/Shop/PayAlertFrame.h"
#include "Classes/UI/Shop/PayItemAlertFrame.h"
#include "Classes/UI/Shop/SceneSkinAlertFrame.h"
#include "Classes/UI/Shop/ShopFrame.h"
#include "Classes/Widgets/D_ListBox.h"
#include "tests/support/GameTest.h"

namespace {

constexpr int FullOfCoins = 2, FirstOfDew = 3;  // cards of `ShopStores`

struct ShopTest : GameTest {
    ShopTest() {
        enterMainCity();
        language = g_Lang;
    }
    ~ShopTest() override {
        g_Lang = language;
        g_IsFontTTF = false;  // Arabic has changed it
        for (const char* screen : {"PayAlertFrame", "ShopFrame", "ItemShopFrame", "PayItemAlertFrame",
                                   "ItemInfoPopFrame", "ItemBatchBuyPopFrame", "GetRewardFrame"})
            Screens::close(screen, false);
    }

    // Returns a card of the current page. The cards are in two columns.
    D_Canvas* card(int index) {
        auto* list = control<D_ListBox>(shop, "SubCanvas.SubListBox");
        return list->Data(index / 2)->Find<D_Canvas>(index % 2 ? "Card_2.Front" : "Card_1.Front");
    }
    // Opens `PropsShop` or `Best3Shop`, and taps its first item.
    void tapFirstItemOf(int kind) {
        itemShop->Show(kind, nullptr);
        auto* items = control<D_ListBox>(itemShop, "SubCanvas.SubListBox_1");
        ASSERT_GT(items->Count(), 0);
        tap(items->Data(0)->Find("Card_1"));
    }
    // Returns the items that are sold for thanks.
    const std::vector<ShopItem>& forThanks() {
        const std::vector<ShopItem>& items = *playerItemShops->GetShopItems(PropsShop);
        EXPECT_TRUE(until([&] { return items.size() > 1; }));
        return items;
    }

    ShopFrame* shop = ShopFrame::Instance();
    ItemShopFrame* itemShop = ItemShopFrame::Instance();
    ItemInfoPopFrame* offer = ItemInfoPopFrame::Instance();  // shows an item that is sold for thanks
    uint8_t language = 0;                                    // restored at the end, as tests may change it
};

}  // namespace

TEST_F(ShopTest, the_shop_sells_all_missing_coins_at_once) {
    shop->Show(ShopStores);
    const int missing = player->GetMaxMoney() - player->GetMoney();
    ASSERT_GT(missing, 0);
    tap(card(FullOfCoins));
    ASSERT_TRUE(PayAlertFrame::Instance()->IsShow());
    EXPECT_EQ(textOf(PayAlertFrame::Instance(), "CanvasMain.SubMitCanvas.NumLabel"),
              std::to_string(Player::ProduceExchange(missing, PayMoney)));
    payNow();
    EXPECT_TRUE(shop->IsShow());
    ASSERT_TRUE(until([&] { return player->GetMoney() == player->GetMaxMoney(); }));
    EXPECT_EQ(server.count(Requests::FillStore), 1);
    tap(card(FullOfCoins));  // now the tap only shows a message
    EXPECT_FALSE(PayAlertFrame::Instance()->IsShow());
    EXPECT_TRUE(MsgInfoFrame::Instance()->IsShow());
}

TEST_F(ShopTest, buying_a_ware_does_not_scroll_the_list) {
    shop->Show(ShopStores);
    auto* shelf = control<D_ListBox>(shop, "SubCanvas.SubListBox");
    shelf->AdjustViewOffset({0, 0});
    const int dew = player->GetCrystal();
    tap(card(FirstOfDew));
    payNow();
    ASSERT_TRUE(until([&] { return player->GetCrystal() > dew; }));
    EXPECT_FLOAT_EQ(shelf->GetViewOffset().y, 0);
}

TEST_F(ShopTest, a_price_follows_its_picture_in_the_reading_direction) {
    PayAlertFrame* question = PayAlertFrame::Instance();
    const auto x = [=](const std::string& part) {
        return control<D_Control>(question, "CanvasMain.SubMitCanvas." + part)->getPosition().x;
    };
    const auto fromPictureToPrice = [&](uint8_t inLanguage) {
        g_Lang = inLanguage;
        shop->Show(ShopStores);
        tap(card(FullOfCoins));
        const float distance = x("NumLabel") - x("ProduceImage");
        question->Close();
        return distance;
    };
    // The order also changes if the player switches the language during the game.
    const float distance = fromPictureToPrice(language);
    EXPECT_GT(distance, 0);
    EXPECT_LT(fromPictureToPrice(Language::Arabic), 0);
    EXPECT_EQ(fromPictureToPrice(language), distance);
}

TEST_F(ShopTest, cards_show_nothing_of_the_previous_page) {
    shop->Show(ShopStores);
    EXPECT_TRUE(card(0)->Find("ItemImage")->IsVisibleEx());
    shop->Show(ShopHouses);
    EXPECT_FALSE(card(0)->Find("ItemImage")->isVisible());
    EXPECT_TRUE(card(0)->Find("CanvasImage")->IsVisibleEx());
}

TEST_F(ShopTest, the_currency_sign_is_placed_as_the_language_writes_it) {
    T_CashShopInfo product;
    product.Price = 2.5f;
    product.PriceByCurrency = {{"TWD", 12'000.f}, {"IRR", 120'000.f}, {"EUR", 2.f}};
    const auto written = [&](uint8_t inLanguage) {
        g_Lang = inLanguage;
        return storePrice(product);
    };
    EXPECT_EQ(written(Language::Chinese), "$ 12,000");
    EXPECT_EQ(written(Language::French), "$ 2.00");
    EXPECT_EQ(written(Language::Persian), "12,000 $");
    EXPECT_EQ(written(Language::Japanese), "USD: 2.50");  // the product has no price in yen
}

TEST_F(ShopTest, all_items_for_thanks_and_receipts_have_a_price) {
    forThanks();
    for (int kind : {PropsShop, Best3Shop})
        for (const ShopItem& item : *playerItemShops->GetShopItems(kind)) {
            const T_Goods_Info* sold = playerItemShops->GetGoodsDBInfo(kind, item.id);
            EXPECT_TRUE(sold && sold->price > 0) << "item " << item.id << " has no price";
        }
}

TEST_F(ShopTest, an_item_for_thanks_is_bought_in_its_pop_up) {
    const uint16_t item = forThanks()[0].id;
    const int before = player->GetMeritWealth(), held = CItemMgr::Instance()->GetItemNumByID(item);
    tapFirstItemOf(PropsShop);
    ASSERT_TRUE(offer->IsShow());
    EXPECT_TRUE(isHidden(offer, "CanvasList"));
    tap(offer, "CanvasInfo.ComfirmBtn");
    EXPECT_LT(player->GetMeritWealth(), before);
    EXPECT_TRUE(until([&] { return CItemMgr::Instance()->GetItemNumByID(item) > held; }));
}

TEST_F(ShopTest, the_player_chooses_how_many_items_he_buys_for_receipts) {
    forThanks();  // waits for the message that also has the items for receipts
    tapFirstItemOf(Best3Shop);
    EXPECT_TRUE(ItemBatchBuyPopFrame::Instance()->IsShow());
}

TEST_F(ShopTest, the_offer_closes_if_the_shop_replaces_its_ware) {
    const ShopItem first = forThanks()[0], second = forThanks()[1];
    tapFirstItemOf(PropsShop);
    ASSERT_TRUE(offer->IsShow());
    MSG_RESP_SHOPITEMINFO news{.count = 2, .goods = {first, second}};
    news.goods[1].bought = 1;
    receive(news);
    EXPECT_TRUE(offer->IsShow()) << "only another item has changed";
    receive(MSG_RESP_SHOPITEMINFO{.count = 1, .goods = {{.id = second.id, .index = first.index}}});
    EXPECT_FALSE(offer->IsShow());
    EXPECT_TRUE(itemShop->IsShow());
}

TEST_F(ShopTest, a_price_that_rises_is_shown_before_it_is_paid) {
    forThanks();
    PayAlertFrame* question = PayAlertFrame::Instance();
    const auto refresh = [&] { tap(itemShop, "SubCanvas.BottomCanvas.refreshCanvas"); };
    const auto price = [&] { return textOf(question, "CanvasMain.SubMitCanvas.NumLabel"); };
    itemShop->Show(PropsShop, nullptr);
    refresh();
    const std::string first = price();
    payNow();
    refresh();
    EXPECT_FALSE(question->IsShow()) << "the answer, which brings the next price, hasn't arrived";
    frame(30);
    refresh();
    EXPECT_TRUE(question->IsShow());
    EXPECT_NE(price(), first);
}

TEST_F(ShopTest, an_unanswered_purchase_is_refunded) {
    constexpr int firstSlot = 0, secondSlot = 1, count = 1, price = 10;
    constexpr float tooLong = 16;  // seconds: the game waits 15 for the item
    forThanks();
    server.answer(Requests::BuyItem, [](const auto&) {});
    const int before = player->GetMeritWealth();
    playerItemShops->buy(PropsShop, firstSlot, count, price);
    const ShopItem* item = playerItemShops->GetShopItemByIndex(PropsShop, firstSlot);
    EXPECT_EQ(player->GetMeritWealth(), before - price);
    EXPECT_TRUE(item->bought);
    playerItemShops->update(tooLong);
    EXPECT_EQ(player->GetMeritWealth(), before);
    EXPECT_FALSE(item->bought);

    // If the server has sent a new balance meanwhile, the price was paid, and isn't returned.
    playerItemShops->buy(PropsShop, secondSlot, count, price);
    receive(MSG_RESP_UPDATEMONEY{.kind = AmountOfThanks, .value = before - price});
    playerItemShops->update(tooLong);
    EXPECT_EQ(player->GetMeritWealth(), before - price);
    EXPECT_FALSE(playerItemShops->GetShopItemByIndex(PropsShop, secondSlot)->bought);
}

TEST_F(ShopTest, nothing_is_paid_for_a_purchase_while_the_connection_is_lost) {
    constexpr int slot = 0, count = 1, price = 10;
    forThanks();
    const int before = player->GetMeritWealth();
    server.hangUp();
    ASSERT_TRUE(until([] { return g_GameSrvConnetState == LinkLost; }));
    playerItemShops->buy(PropsShop, slot, count, price);
    EXPECT_EQ(player->GetMeritWealth(), before);
}

TEST_F(ShopTest, a_second_reward_is_shown_after_the_first) {
    GetRewardFrame* rewards = GetRewardFrame::Instance();
    std::string left;  // names of the rewards whose `after` was called
    rewards->Show({.rewards = {{RewardItem, Hourglass15, 2}}, .after = [&] { left += "first"; }});
    rewards->Show({.rewards = {{RewardMoney, 0, 500}}, .after = [&] { left += "second"; }});
    const auto landed = [&] { return isShown(rewards, "ExitBtn"); };
    ASSERT_TRUE(until(landed));
    EXPECT_EQ(textOf(rewards, "PrizeName"),
              GetTextInfo(uint32_t(itemTables().GetItemDBInfo(Hourglass15)->NameId)));
    tap(rewards, "ExitBtn");
    EXPECT_TRUE(rewards->IsShow());
    EXPECT_FALSE(landed());
    ASSERT_TRUE(until(landed));
    tap(rewards, "ExitBtn");
    EXPECT_FALSE(rewards->IsShow());
    EXPECT_EQ(left, "second");
    EXPECT_FALSE(FrameManager::Instance()->IsShowPop());
}

TEST_F(ShopTest, paint_changes_the_town_for_a_limited_time) {
    constexpr int teal = 102, home = 7;  // skins
    constexpr int tealCard = 2;          // this card follows those of the skin in use and of the pink skin
    const int pots = CItemMgr::Instance()->GetItemNumByID(TealPaintPot);
    ASSERT_GT(pots, 0);
    shop->Show(ShopSkins);
    tap(card(tealCard));
    tap(SceneSkinAlertFrame::Instance(), "CanvasMain.OneCanvas");
    tap(BuySkinFrame::Instance(), "OKCanvs");
    SelfScene* hill = SceneManager::GetInstance()->GetSelfScene();
    ASSERT_TRUE(until([=] { return hill->GetMapId() == teal; }));
    EXPECT_EQ(CItemMgr::Instance()->GetItemNumByID(TealPaintPot), pots - 1);
    EXPECT_FALSE(sceneSkins->GetSceneSkinInfo(teal)->permanent);
    EXPECT_GT(sceneSkins->GetSceneSkinInfo(teal)->secondsLeft, 0);

    RequestSwitchSceneSkin(home);
    EXPECT_TRUE(until([=] { return hill->GetMapId() == home; }));
}
