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
    ShopTest() { enterMainCity(); }
    ~ShopTest() override {
        for (const char* screen : {"PayAlertFrame", "ShopFrame", "ItemShopFrame", "PayItemAlertFrame",
                                   "ItemInfoPopFrame", "ItemBatchBuyPopFrame", "GetRewardFrame"})
            Screens::close(screen, false);
    }

    // Returns a card of the current page.
    D_Canvas* card(int index) {
        auto* list = control<D_ListBox>(shop, "SubCanvas.SubListBox");
        return list->Data(index / 2)->Find<D_Canvas>(index % 2 ? "Card_2.Front" : "Card_1.Front");
    }

    ShopFrame* shop = ShopFrame::Instance();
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
    tap(card(FullOfCoins));  // the card is disabled now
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
    const uint8_t language = g_Lang;
    const auto distance = [&](uint8_t in) {
        g_Lang = in;
        shop->Show(ShopStores);
        tap(card(FullOfCoins));
        const auto at = [&](const char* part) {
            return control<D_Control>(question, std::string("CanvasMain.SubMitCanvas.") + part)
                ->getPosition()
                .x;
        };
        const float way = at("NumLabel") - at("ProduceImage");
        question->Close();
        return way;
    };
    // The order also changes if the player switches the language during the game.
    const float way = distance(language);
    EXPECT_GT(way, 0);
    EXPECT_LT(distance(Language::Arabic), 0);
    EXPECT_EQ(distance(language), way);
    g_IsFontTTF = false;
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
    const uint8_t language = g_Lang;
    const auto written = [&](uint8_t in) {
        g_Lang = in;
        return storePrice(product);
    };
    EXPECT_EQ(written(Language::Chinese), "$ 12,000");
    EXPECT_EQ(written(Language::French), "$ 2.00");
    EXPECT_EQ(written(Language::Persian), "12,000 $");
    EXPECT_EQ(written(Language::Japanese), "USD: 2.50");  // the product has no price in yen
    g_Lang = language;
}

TEST_F(ShopTest, items_can_be_bought_for_merit_and_score) {
    ASSERT_TRUE(until([] { return playerItemShops->GetShopItems(PropsShop)->size() > 0; }));
    for (int shop : {PropsShop, Best3Shop})
        for (const ShopItem& good : *playerItemShops->GetShopItems(shop)) {
            const T_Goods_Info* sold = playerItemShops->GetGoodsDBInfo(shop, good.id);
            EXPECT_TRUE(sold && sold->price > 0) << "item " << good.id << " has no price";
        }
    ItemShopFrame* bazaar = ItemShopFrame::Instance();
    bazaar->Show();
    auto* goods = control<D_ListBox>(bazaar, "SubCanvas.SubListBox_1");
    ASSERT_GT(goods->Count(), 0);
    const ShopItem good = (*playerItemShops->GetShopItems(PropsShop))[0];
    const int before = player->GetMeritWealth(), held = CItemMgr::Instance()->GetItemNumByID(good.id);
    tap(goods->Data(0)->Find("Card_1"));
    ASSERT_TRUE(ItemInfoPopFrame::Instance()->IsShow());
    EXPECT_TRUE(isHidden(ItemInfoPopFrame::Instance(), "CanvasList"));
    tap(ItemInfoPopFrame::Instance(), "CanvasInfo.ComfirmBtn");
    EXPECT_LT(player->GetMeritWealth(), before);
    EXPECT_TRUE(until([&] { return CItemMgr::Instance()->GetItemNumByID(good.id) > held; }));
    bazaar->Show(Best3Shop, nullptr);
    tap(goods->Data(0)->Find("Card_1"));
    EXPECT_TRUE(ItemBatchBuyPopFrame::Instance()->IsShow());
}

TEST_F(ShopTest, the_offer_closes_if_the_shop_replaces_its_ware) {
    ASSERT_TRUE(until([] { return playerItemShops->GetShopItems(PropsShop)->size() > 1; }));
    ItemShopFrame* bazaar = ItemShopFrame::Instance();
    bazaar->Show();
    tap(control<D_ListBox>(bazaar, "SubCanvas.SubListBox_1")->Data(0)->Find("Card_1"));
    ASSERT_TRUE(ItemInfoPopFrame::Instance()->IsShow());
    MSG_RESP_SHOPITEMINFO others{};  // the answer to an earlier request
    others.count = 2;
    std::copy_n(playerItemShops->GetShopItems(PropsShop)->begin(), 2, others.goods);
    others.goods[1].bought = 1;
    receive(others);
    EXPECT_TRUE(ItemInfoPopFrame::Instance()->IsShow());
    others.count = 1;
    others.goods[0] = (*playerItemShops->GetShopItems(PropsShop))[1];
    others.goods[0].index = (*playerItemShops->GetShopItems(PropsShop))[0].index;
    receive(others);
    EXPECT_FALSE(ItemInfoPopFrame::Instance()->IsShow());
    EXPECT_TRUE(bazaar->IsShow());
}

TEST_F(ShopTest, an_unanswered_purchase_is_refunded) {
    ASSERT_TRUE(until([] { return playerItemShops->GetShopItems(PropsShop)->size() > 0; }));
    server.answer(Requests::BuyItem, [](const auto&) {});
    const int before = player->GetMeritWealth();
    playerItemShops->buy(PropsShop, 0, 1, 10);
    const ShopItem* good = playerItemShops->GetShopItemByIndex(PropsShop, 0);
    EXPECT_EQ(player->GetMeritWealth(), before - 10);
    EXPECT_TRUE(good->bought);
    playerItemShops->update(16);
    EXPECT_EQ(player->GetMeritWealth(), before);
    EXPECT_FALSE(good->bought);

    // If the server has sent a new balance meanwhile, the price was paid, and isn't returned.
    playerItemShops->buy(PropsShop, 1, 1, 10);
    receive(MSG_RESP_UPDATEMONEY{.kind = AmountOfThanks, .value = before - 10});
    playerItemShops->update(16);
    EXPECT_EQ(player->GetMeritWealth(), before - 10);
    EXPECT_FALSE(playerItemShops->GetShopItemByIndex(PropsShop, 1)->bought);
}

TEST_F(ShopTest, a_second_reward_is_shown_after_the_first) {
    GetRewardFrame* rewards = GetRewardFrame::Instance();
    int seen = 0;
    rewards->Show({.rewards = {{RewardItem, Hourglass15, 2}}, .after = [&] { seen += 1; }});
    rewards->Show({.rewards = {{RewardMoney, 0, 500}}, .after = [&] { seen += 10; }});
    auto landed = [&] { return isShown(rewards, "ExitBtn"); };
    ASSERT_TRUE(until(landed));
    EXPECT_EQ(textOf(rewards, "PrizeName"),
              GetTextInfo(uint32_t(itemTables().GetItemDBInfo(Hourglass15)->NameId)));
    tap(rewards, "ExitBtn");
    EXPECT_TRUE(rewards->IsShow());
    EXPECT_FALSE(landed());
    ASSERT_TRUE(until(landed));
    tap(rewards, "ExitBtn");
    EXPECT_FALSE(rewards->IsShow());
    EXPECT_EQ(seen, 10);
    EXPECT_FALSE(FrameManager::Instance()->IsShowPop());
}

TEST_F(ShopTest, paint_changes_the_town_for_a_limited_time) {
    constexpr int teal = 102, home = 7;  // skins
    const int pots = CItemMgr::Instance()->GetItemNumByID(TealPaintPot);
    ASSERT_GT(pots, 0);
    shop->Show(ShopSkins);
    tap(card(2));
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
