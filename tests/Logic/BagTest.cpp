// The player's bag: what fits into it, which items can be used, and what gifts contain.
#include "Classes/Data/HouseKinds.h"
#include "Classes/Data/ItemFiles.h"
#include "Classes/Data/ItemKinds.h"
#include "Classes/Data/ItemTables.h"
#include "Classes/Data/RewardKinds.h"
#include "Classes/Data/StaticDB.h"
#include "Classes/Data/UnitKinds.h"
#include "Classes/Logic/Bag/CItemMgr.h"
#include "Classes/Logic/Bag/FunctionHelp.h"
#include "Classes/Logic/Bag/GearUpgrade.h"
#include "Classes/Logic/Bag/ItemGifts.h"
#include "Classes/Logic/Bag/ItemSale.h"
#include "Classes/Logic/Bag/ItemShops.h"
#include "Classes/Logic/Bag/ItemUse.h"
#include "Classes/Logic/Object/HeroSpec.h"
#include "Classes/Logic/Pets/Player_Pet.h"
#include "Classes/Logic/Player/PlayerHub.h"
#include "Classes/Logic/Player/Player_Res.h"
#include "Classes/Logic/Recovery/Recovery.h"
#include "Classes/Net/NetCenter/BagMessages.h"
#include "Classes/Net/RecruitRecords.h"
#include "tests/support/EmptyTown.h"

namespace {

constexpr uint16_t Rune = 4011, Keepsake = 6211;
constexpr uint16_t UnknownItem = 9998;
constexpr int FreeCells = 100;   // how many cells each bag has at first
constexpr int Most = 9'999;      // pieces of an item
constexpr int32_t Coins = 1000;  // in a bag of coins

struct ItemsTest : EmptyTown {
    CItemMgr& items = *CItemMgr::Instance();

    // A player with a Luggage Room, an altar, and a store for coins and one for dew.
    ItemsTest() {
        TableRegistry& tables = *StaticDB::Instance();
        constexpr int itemTable = 30;
        tables.load(itemTable);  // the game reads it while it loads
        build(Houses::LuggageRoom, 1);
        build(Houses::CallingBell, 2);
        build(Houses::CoinCellar, 3);
        build(Houses::DewCistern, 4);
    }

    void own(std::vector<ItemInfo> list) {
        MSG_RESP_INITALLITEM m{.count = int16_t(list.size())};
        std::copy(list.begin(), list.end(), m.items);
        receive(m);
    }
    void update(uint16_t id, uint16_t count) { receive(MSG_RESP_UPDATEONEITEM{.item = {id, count}}); }
    // Fills `cells` cells with different items, but neither baskets nor tea. Returns one of the items.
    uint16_t fillCells(size_t cells) {
        std::vector<ItemInfo> list;
        for (const auto& [id, row] : itemTables().items())
            if (row->GroupType != RuneGroup && id != MarketBasket && id != TalentTea && list.size() < cells)
                list.push_back({id, 1});
        EXPECT_EQ(list.size(), cells);
        own(list);
        return list[0].id;
    }
};

TEST_F(ItemsTest, the_bag_has_the_items_that_the_server_sends) {
    own({{Hourglass5, 10}, {BagOfCoins, 2}, {TalentTea, 5}});
    EXPECT_EQ(items.GetEmptyItemGridNum(), FreeCells - 3);
    update(BagOfCoins, 0);
    EXPECT_EQ(items.GetItems().size(), 2u);
    EXPECT_EQ(items.GetEmptyItemGridNum(), FreeCells - 2);
    EXPECT_FALSE(items.IsNewItem(BagOfCoins));
    update(BagOfCoins, 50'000);
    EXPECT_EQ(items.GetItemNumByID(BagOfCoins), Most);
    EXPECT_TRUE(items.IsNewItem(BagOfCoins));
    EXPECT_FALSE(items.IsNewItem(Hourglass5));

    update(Rune, 3);  // runes take no cell in the bag
    EXPECT_EQ(items.GetItemNumByID(Rune), 3);
    EXPECT_FALSE(items.GetItemByID(Rune));
    EXPECT_EQ(items.GetEmptyItemGridNum(), FreeCells - 3);
    // The message claims to have more items than it has.
    receive(MSG_RESP_INITALLITEM{.count = INT16_MAX, .items = {{BagOfDew, 1}}});
    EXPECT_EQ(items.GetItems().size(), 4u);
}

TEST_F(ItemsTest, a_new_item_needs_a_free_cell) {
    fillCells(FreeCells - 1);
    EXPECT_EQ(items.CheckAddItemToBagValid(MarketBasket, 1), AddFits);
    EXPECT_EQ(items.CheckAddBunchItemToBagValid({{MarketBasket, 1}, {TalentTea, 1}}), AddNoCell);
    EXPECT_EQ(items.CheckAddBunchItemToBagValid({{MarketBasket, 1}, {Rune, 1}}), AddFits);
    EXPECT_FALSE(items.CheckBunchItemsIsFull({}, nullptr));
    EXPECT_FALSE(items.CheckItemIsFull(MarketBasket, 1, nullptr));
    update(MarketBasket, 1);
    EXPECT_EQ(items.CheckAddItemToBagValid(TalentTea, 1), AddNoCell);
    EXPECT_TRUE(items.CheckItemIsFull(TalentTea, 1, nullptr));
    EXPECT_EQ(items.CheckAddItemToBagValid(UnknownItem, 1), AddUnknownItem);
}

TEST_F(ItemsTest, an_owned_item_only_needs_room_on_its_stack) {
    const uint16_t owned = fillCells(FreeCells);
    EXPECT_EQ(items.CheckAddItemToBagValid(owned, Most - 1), AddFits);
    EXPECT_EQ(items.CheckAddItemToBagValid(owned, Most), AddStackFull);
}

TEST_F(ItemsTest, missed_rewards_need_room_in_the_bag) {
    const uint16_t owned = fillCells(FreeCells);
    receive(MSG_RESP_RESOURCEBACK_INFO{
        .count = 2,
        .offers = {{.activity = 1, .item = {owned, 1}}, {.activity = 2, .item = {TalentTea, 1}}}});
    EXPECT_EQ(recovery->CheckResFullState(1, AllForSparks), Recovery::Fits);
    EXPECT_EQ(recovery->CheckResFullState(2, AllForSparks), Recovery::NoCell);
}

TEST_F(ItemsTest, a_bag_with_more_items_than_cells_takes_only_runes) {
    const uint16_t owned = fillCells(FreeCells);
    update(TalentTea, 1);
    EXPECT_TRUE(items.IsBagItemOverFlow());
    EXPECT_EQ(items.CheckAddItemToBagValid(owned, 1), AddTooFull);
    EXPECT_EQ(items.CheckAddRuneToRuneBagValid(Rune, 1), AddFits);
}

TEST_F(ItemsTest, bought_cells_enlarge_the_bag_up_to_a_limit) {
    fillCells(FreeCells);
    EXPECT_EQ(items.GetUnlockedItemGridCost(), 20);
    receive(MSG_RESP_ADDITEMGRID{.cells = 180});
    EXPECT_EQ(items.GetUnlockedItemGridCost(), 100);
    EXPECT_EQ(items.GetEmptyItemGridNum(), 180);
    receive(MSG_RESP_ADDITEMGRID{.cells = INT16_MAX});
    EXPECT_EQ(items.GetItemGridNum(), CItemMgr::maxCells());
}

TEST_F(ItemsTest, items_are_used_only_while_there_is_room_for_what_they_give) {
    own({{BagOfCoins, 20}, {BagOfDew, 2}, {Hourglass5, 4}});
    player->SetMoney(player->GetMaxMoney() - 5 * Coins / 2);  // room for the coins of two and a half bags
    EXPECT_EQ(playerItemUse->CheckBatchUseItem(BagOfCoins), 3);
    EXPECT_EQ(playerItemUse->CheckBatchUseItem(BagOfDew), 2);
    EXPECT_EQ(playerItemUse->CheckBatchUseItem(Hourglass5), -1);
    EXPECT_EQ(mostToSell(Hourglass5), 4);
    player->SetMoney(player->GetMaxMoney());
    EXPECT_EQ(playerItemUse->CheckBatchUseItem(BagOfCoins), -1);
    EXPECT_EQ(mostToSell(Hourglass5), -1);
    EXPECT_EQ(playerItemUse->CheckUseItemValid(BagOfCoins), UseMoneyFull);
    EXPECT_TRUE(ItemUse::IsItemResourceFull(BagOfCoins));
    EXPECT_FALSE(ItemUse::IsItemResourceFull(BagOfDew));
    EXPECT_EQ(playerItemUse->CheckUseItemValid(BagOfDew), 0);
    update(Keepsake, 1);
    for (int hero = 1; player->GetEmptyHeroGridNum(); ++hero)
        player->AddHero(HeroSpec{.kind = MartaRye, .id = hero, .level = 1}.make());
    EXPECT_EQ(playerItemUse->CheckUseItemValid(Keepsake), UseNoHeroPlace);
}

TEST_F(ItemsTest, used_and_sold_items_are_sent_to_the_server) {
    constexpr int hero = 7;
    enterMainCity();
    own({{MarketBasket, 5}, {BagOfCoins, 5}});
    playerItemUse->UseOneItem(hero, BagOfCoins);
    playerItemUse->BatchUseItem(BagOfCoins, 3);
    playerItemUse->UseOneItem(hero, MarketBasket);
    RequestSellItem(BagOfCoins, 2);
    ASSERT_TRUE(until([this] { return server.count(Requests::SellItem) > 0; }));
    using Use = MSG_REQUEST_USEITEM;
    std::vector<Use> uses;
    for (const auto& [id, bytes] : server.requests)
        if (id == Requests::UseItem)
            uses.push_back(Message({reinterpret_cast<const uint8_t*>(bytes.data()), bytes.size()}).as<Use>());
    ASSERT_EQ(uses.size(), 3u);
    const auto asks = [](const Use& use, int target, int way, ItemInfo item) {
        return use.target == target && use.way == way && use.count == 1 && use.items[0] == item;
    };
    EXPECT_TRUE(asks(uses[0], hero, UseOne, {BagOfCoins, 1}));
    EXPECT_TRUE(asks(uses[1], 3, UseSeveral, {BagOfCoins, 3}));
    EXPECT_TRUE(asks(uses[2], 1, UseGifts, {MarketBasket, 1}));
}

TEST_F(ItemsTest, some_items_can_be_used_only_a_few_times_a_day) {
    own({{NewTaskSlip, 9}});
    for (int use = 0; use < 3; ++use) {
        EXPECT_EQ(playerItemUse->CanUseItem(NewTaskSlip), 9);
        playerItemUse->ConfirmUseFromAlert({OnNothing, NewTaskSlip});
    }
    EXPECT_EQ(playerItemUse->CanUseItem(NewTaskSlip), 0);
    EXPECT_EQ(playerItemUse->CheckUseItemValid(NewTaskSlip), UseNotToday);
    PlayerHub::daily();
    EXPECT_EQ(playerItemUse->CheckUseItemValid(NewTaskSlip), 0);
}

TEST_F(ItemsTest, a_used_item_is_subtracted_at_once) {
    own({{TalentTea, 1}});
    for (int use = 0; use < 2; ++use) {
        EXPECT_TRUE(playerItemUse->ConfirmUseFromAlert({OnNothing, TalentTea}));
        EXPECT_EQ(items.GetItemNumByID(TalentTea), 0);
    }
}

TEST_F(ItemsTest, a_screen_decides_what_follows_the_use_of_an_item) {
    own({{DefenceTicket, 2}});
    constexpr int ticketForBattle = 10'000 + DefenceTicket;  // see `ItemUse::itemOf`
    static int started = 0;  // static, since the function stays installed after the test
    ItemUse::onUsed(ticketForBattle, [] { ++started; });
    EXPECT_FALSE(playerItemUse->ConfirmUseFromAlert({OnNothing, ticketForBattle}));
    EXPECT_EQ(started, 1);
    EXPECT_EQ(playerItemUse->CheckUseItemValid(ticketForBattle), 0);
    EXPECT_EQ(items.GetItemNumByID(DefenceTicket), 2);
}

TEST_F(ItemsTest, the_question_about_an_item_closes_only_for_that_item) {
    own({{DefenceTicket, 2}});
    playerItemUse->AlertUseItem({OnNothing, DefenceTicket}, nullptr);
    EXPECT_EQ(alert(), AlertItemUse);
    EXPECT_FALSE(playerItemUse->CloseUseItemAlertFrame(HeroBattleTicket));
    EXPECT_TRUE(playerItemUse->CloseUseItemAlertFrame(DefenceTicket));
    EXPECT_EQ(alert(), 0);
}

TEST_F(ItemsTest, at_most_ten_gifts_are_opened_at_once) {
    own({{MarketBasket, 25}});
    EXPECT_EQ(playerItemGifts->CheckBatchOpenGift(MarketBasket), 10);
    update(MarketBasket, 1);
    EXPECT_EQ(playerItemGifts->CheckBatchOpenGift(MarketBasket), -1);
    EXPECT_EQ(playerItemGifts->BatchOpenGift(MarketBasket, 0), GiftNone);
    EXPECT_EQ(playerItemGifts->BatchOpenGift(Hourglass5, 1), GiftNotSeveral);
    EXPECT_EQ(playerItemGifts->BatchOpenGift(MarketBasket, 1), GiftOpens);
    // A gift can't be opened if one of its items wouldn't fit onto its stack.
    update(BagOfCoins, Most - 1);
    EXPECT_EQ(playerItemGifts->BatchOpenGift(MarketBasket, 1), GiftStackFull);
    EXPECT_EQ(playerItemUse->CheckUseItemValid(MarketBasket), int(UseGift) + GiftStackFull);
}

TEST_F(ItemsTest, gifts_with_heroes_open_only_if_the_player_has_space_for_them) {
    own({{HerosTrunk, 99}});
    const auto places = uint16_t(player->GetEmptyHeroGridNum());
    ASSERT_GT(places, 0);
    EXPECT_EQ(playerItemGifts->BatchOpenGift(HerosTrunk, places), GiftOpens);
    EXPECT_EQ(playerItemGifts->BatchOpenGift(HerosTrunk, places + 1), GiftNoHeroPlace);
    EXPECT_FALSE(items.judgeHeroIsFull(places, nullptr));
    EXPECT_TRUE(items.judgeHeroIsFull(places + 1, nullptr));
    player->Init();
    own({{HerosTrunk, 99}});
    EXPECT_EQ(playerItemGifts->BatchOpenGift(HerosTrunk, 1), GiftNoAltar);
}

// An upgrade takes three runes and a recipe.
TEST_F(ItemsTest, a_rune_can_be_upgraded_only_with_all_its_materials) {
    constexpr uint16_t better = Rune + 1, best = Rune + 7;
    own({{OldRecipe, 1}});
    update(Rune, 3);
    EXPECT_TRUE(canUpgradeGear(Rune));
    update(Rune, 2);
    EXPECT_FALSE(canUpgradeGear(Rune));
    update(Rune, 3);
    update(OldRecipe, 0);
    EXPECT_FALSE(canUpgradeGear(Rune));
    update(OldRecipe, 99);
    update(better, Most);  // there is no room for another one
    EXPECT_FALSE(canUpgradeGear(Rune));
    update(best, 3);
    EXPECT_FALSE(canUpgradeGear(best));
}

TEST_F(ItemsTest, a_gift_can_contain_items_heroes_eggs_and_pets) {
    constexpr uint16_t snail = 40001, unknownHero = 9999, egg = 1;
    constexpr int16_t tooMany = 32'000;  // more entries than the record can have
    MSG_RESP_GETITEMGIFT gift{
        .head = {2522}, .gift = MarketBasket, .itemCount = tooMany, .heroCount = tooMany};
    gift.items[0] = {UnknownItem, 4};
    gift.items[1] = {Hourglass5, 3};
    gift.heroes[0] = {.exp = 0, .kind = MartaRye, .id = 7};
    gift.heroes[1] = {.exp = 0, .kind = unknownHero, .id = 8};
    gift.eggCount = gift.chipCount = gift.petCount = 1;
    gift.eggs[0] = {egg, 2};
    gift.chips[0] = {MartaRye, 4};
    gift.pets[0] = {snail, 3};

    MSG_RESP_PET_GASHAPON_AND_EGG_INFO eggs{};
    eggs.userId = player->GetUserId();
    receive(eggs);
    own({{Hourglass5, 10}});
    for (int i = 0; i < 2; ++i) receive(gift);
    EXPECT_EQ(items.GetItemNumByID(Hourglass5), 10 + 2 * 3);
    EXPECT_FALSE(items.GetItemByID(UnknownItem));
    EXPECT_EQ(player->GetHeroById(7)->GetBaseID(), MartaRye);
    EXPECT_EQ(player->GetHeroById(8)->GetBaseID(), SomebodyElse);
    EXPECT_EQ(Player_Pet::Instance()->GetPetEggNum(egg), 2 * 2);
    EXPECT_EQ(player->GetHeroManualChip(MartaRye), 2 * 4);
    ASSERT_TRUE(player->GetPetInfoById(snail));
    EXPECT_EQ(player->GetPetInfoById(snail)->cards, 2 * 3 - 1);  // each further snail is a card
    EXPECT_EQ(player->GetPetNumber(snail), 2 * 3);
    EXPECT_EQ(player->GetPetDateById(snail)->GetLvl(), 1u);
}

TEST_F(ItemsTest, an_offered_hero_needs_room_in_the_bag_for_his_item) {
    MSG_RESP_HEROAC_INFO offer{};
    offer.rewardCount = 1;
    offer.rewards[0] = {.amount = 1, .id = MartaRye, .kind = RewardHero};
    receive(offer);
    const uint16_t keepsake = GetHeroPropMatchItemID(MartaRye);
    own({{keepsake, 1}});
    EXPECT_FALSE(items.CheckLimitHeroPropsIsFull(1, nullptr));
    update(keepsake, Most);
    EXPECT_TRUE(items.CheckLimitHeroPropsIsFull(1, nullptr));
}

TEST_F(ItemsTest, the_number_of_bought_megaphones_is_reset_each_day) {
    playerItemShops->SetCashGoodInfo(Megaphone, 7);
    ASSERT_EQ(playerItemShops->GetCashGoodBought(Megaphone), 7);
    PlayerHub::daily();
    EXPECT_EQ(playerItemShops->GetCashGoodBought(Megaphone), 0);
}

TEST_F(ItemsTest, the_shop_offers_the_goods_that_the_server_sends) {
    receive(MSG_RESP_SHOPITEMINFO{.count = 99,  // more than the record can have
                                  .refreshes = 3,
                                  .goods = {{.id = Hourglass5, .index = 4}, {.id = Hourglass5, .index = 5}},
                                  .best3Count = 1,
                                  .best3Goods = {{.id = TalentTea, .index = 2, .bought = 1}}});
    EXPECT_EQ(playerItemShops->GetShopItems(PropsShop)->size(), 15u);
    EXPECT_EQ(playerItemShops->GetShopItemIndexByID(PropsShop, Hourglass5), 4);
    EXPECT_EQ(playerItemShops->GetShopItemIndexByID(PropsShop, Megaphone), -1);
    EXPECT_EQ(playerItemShops->GetShopItemByIndex(Best3Shop, 2)->id, TalentTea);
    constexpr int unknownShop = 10;
    EXPECT_FALSE(playerItemShops->GetShopItems(unknownShop));
    EXPECT_EQ(playerItemShops->GetRefreshCreditNum(PropsShop), 3);
}

TEST_F(ItemsTest, each_shop_has_its_own_prices) {
    EXPECT_EQ(playerItemShops->GetGoodsDBInfo(PropsShop, Hourglass5)->price, 20);
    EXPECT_EQ(playerItemShops->GetGoodsDBInfo(Best3Shop, ThumbedBook)->price, 120);
    constexpr int32_t hourglass = 12;  // number of an article in the guild's shop
    EXPECT_EQ(GetConsortiaGoodInfo(hourglass)->item, (ItemInfo{Hourglass60, 1}));
    EXPECT_EQ(GetCashGoodInfo(Megaphone)->price, 20);
}

TEST_F(ItemsTest, the_time_until_the_rare_items_change_stops_at_0) {
    constexpr float unknown = -1;
    receive(MSG_RESP_SPECIALITEMINFO{.count = -1, .seconds = 3});
    EXPECT_EQ(playerItemShops->GetSpecialItemTime(), 3);
    EXPECT_EQ(playerItemShops->GetItemLotteryTime(), unknown);
    playerItemShops->update(5);
    EXPECT_EQ(playerItemShops->GetSpecialItemTime(), 0);
    EXPECT_EQ(playerItemShops->GetItemLotteryTime(), unknown);
}

TEST_F(ItemsTest, each_kind_of_resource_is_checked_for_its_amount_and_room) {
    constexpr int unknown = 99;
    player->SetMoney(0);
    player->SetMaxCrystal(1000);
    player->SetCrystal(900);
    EXPECT_FALSE(IsPlayerResEnough(Resource::Coins, 0));
    EXPECT_TRUE(IsPlayerResEnough(unknown, 5));
    EXPECT_FALSE(IsPlayerResFull(Resource::Dew, 100));
    EXPECT_TRUE(IsPlayerResFull(Resource::Dew, 101));
    EXPECT_FALSE(IsPlayerResFull(Resource::Sparks, INT32_MAX));
    EXPECT_TRUE(IsPlayerResFull(unknown, 5));
    EXPECT_EQ(GetPlayerResFullNum(Resource::Dew), 100);
    EXPECT_EQ(GetPlayerResFullNum(Resource::Sparks), -1);
}

TEST_F(ItemsTest, a_cost_can_be_a_resource_or_an_item) {
    player->SetRedEssence(50);
    const TypeResInfo red{RewardRedEssence, 0, 50}, blue{RewardBlueEssence, 0, 50},
        soul{RewardHeroSoul, 0, 0}, glass{RewardItem, Hourglass5, 2};
    EXPECT_TRUE(IsPlayerTypeResEnough(&red));
    EXPECT_FALSE(IsPlayerTypeResEnough(&blue));
    EXPECT_FALSE(IsPlayerTypeResEnough(&soul));
    EXPECT_FALSE(IsPlayerTypeResEnough(nullptr));
    EXPECT_FALSE(IsPlayerTypeResEnough(&glass));
    own({{Hourglass5, 2}});
    EXPECT_TRUE(IsPlayerTypeResEnough(&glass));
}

}  // namespace
