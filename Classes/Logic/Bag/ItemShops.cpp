#include "Classes/Logic/Bag/ItemShops.h"

#include <algorithm>

#include "Classes/Data/ItemKinds.h"
#include "Classes/Data/ItemTables.h"
#include "Classes/Logic/Bag/ItemNews.h"
#include "Classes/Logic/Bag/ItemsHeld.h"
#include "Classes/Logic/Player/Player.h"
#include "Classes/Net/Message.h"
#include "Classes/Net/NetCenter/BagMessages.h"
#include "Classes/Net/RoleInfo.h"
#include "Classes/Platform/base/Countdown.h"

PerAccount<ItemShops> playerItemShops;

void ItemShops::clear(bool newUser) {
    if (newUser) *this = ItemShops();
    m_offer.clear();
    m_orders.clear();
    m_refreshes = 0;
    m_lotteryTime = m_specialTime = -1;
}

void ItemShops::fill(const MSG_RESP_ROLEINFO& role) {
    m_refreshes = role.shopRefreshes;
    SetCashGoodInfo(Megaphone, role.cashGood34);
}

void ItemShops::newDay() {
    m_refreshes = 0;
    m_cashGoodsBought.clear();
    ItemNews::boughtTodayChanged();
}

// --- Offers

void ItemShops::RespShopItemInfo(const MSG_RESP_SHOPITEMINFO& m) {
    const auto goods = Message::entries(m.goods, m.count),
               best3 = Message::entries(m.best3Goods, m.best3Count);
    m_offer.assign(goods.begin(), goods.end());
    m_best3Offer.assign(best3.begin(), best3.end());
    m_refreshes = m.refreshes;
    // Settled orders aren't needed any more, since the new offer shows what is sold out.
    std::erase_if(m_orders, [](const Order& order) { return !order.total; });
    ItemNews::offersChanged();
}

const std::vector<ShopItem>* ItemShops::GetShopItems(int shop) const {
    if (shop == PropsShop) return &m_offer;
    return shop == Best3Shop ? &m_best3Offer : nullptr;
}

const ShopItem* ItemShops::GetShopItemByIndex(int shop, int index) const {
    if (const std::vector<ShopItem>* offer = GetShopItems(shop))
        for (const ShopItem& good : *offer)
            if (good.index == index) return &good;
    return nullptr;
}

int ItemShops::GetShopItemIndexByID(int shop, uint16_t id) const {
    if (const std::vector<ShopItem>* offer = GetShopItems(shop))
        for (const ShopItem& good : *offer)
            if (good.id == id) return good.index;
    return -1;
}

int ItemShops::GetRefreshCreditNum(int shop) const { return shop == PropsShop ? m_refreshes : 0; }

void ItemShops::buy(int shop, int index, int count, int total) {
    const ShopItem* good = GetShopItemByIndex(shop, index);
    if (!good) return;
    const Order order{.shop = shop,
                      .index = index,
                      .item = good->id,
                      .held = itemsHeld(good->id),
                      .total = total,
                      .patience = 15};
    if (!ReqBuyShopItem(shop, index, count)) return;
    markSold(order, true);  // first, since paying refreshes screens that show what is sold
    m_orders.push_back(order);
    addToBalance(shop, -total);
}

// After a new balance from the server, the prices of earlier orders aren't paid back any more.
void ItemShops::settled(int shop) {
    for (Order& order : m_orders)
        if (order.shop == shop) order.total = 0;
}

void ItemShops::addToBalance(int shop, int amount) {
    Player* player = GetMainPlayer();
    if (shop == PropsShop)
        player->SetMeritWealth(std::max(player->GetMeritWealth() + amount, 0));
    else
        player->SetConsumptiveScore(
            uint32_t(std::max<int64_t>(int64_t(player->GetConsumptiveScore()) + amount, 0)));
}

void ItemShops::markSold(const Order& order, bool sold) {
    for (ShopItem& good : order.shop == PropsShop ? m_offer : m_best3Offer)
        if (good.index == order.index) good.bought = sold && IsShopPropsNumLimit(order.shop);
}

// Returns true if the order is over: the item has arrived, or the order has failed and was undone.
bool ItemShops::advance(Order& order, float seconds) {
    if (itemsHeld(order.item) > order.held) return true;
    order.patience -= seconds;
    if (order.patience > 0) return false;
    addToBalance(order.shop, order.total);
    markSold(order, false);
    ItemNews::offersChanged();
    return true;
}

// The player can't renew the offers of the other shops.
void ItemShops::ReqRefreshShopItem(int shop) const {
    if (shop == PropsShop) RequestRefreshShopItem();
}

bool ItemShops::ReqBuyShopItem(int shop, int index, int count) const {
    if (shop == PropsShop) return RequestBuyShopItem(uint16_t(index));
    return shop == Best3Shop && RequestBuyBest3ShopItem(uint8_t(index), uint16_t(count));
}

// --- Goods

const T_Goods_Info* ItemShops::GetGoodsDBInfo(int shop, uint16_t id) {
    if (shop == Best3Shop) {
        auto good = itemShopFile().scoreShop.find(id);
        return good == itemShopFile().scoreShop.end() ? nullptr : &good->second;
    }
    const T_ItemInfo* item = shop == PropsShop ? itemTables().GetItemDBInfo(id) : nullptr;
    if (!item) return nullptr;
    m_goods[id] = {.count = uint8_t(item->ShopNum), .price = item->ShopValue};
    return &m_goods[id];
}

bool ItemShops::IsShopPropsNumLimit(int shop) const {
    return shop != Best3Shop || itemShopFile().scoreShopLimited;
}

int ItemShops::GetCashGoodBought(uint16_t id) const {
    auto bought = m_cashGoodsBought.find(id);
    return bought == m_cashGoodsBought.end() ? 0 : bought->second;
}

void ItemShops::SetCashGoodInfo(uint16_t id, int bought) {
    if (GetCashGoodInfo(id)) m_cashGoodsBought[id] = bought;
}

void ItemShops::RespBuyShopItemEx(const MSG_RESP_BUYSHOPITEMEX& m) {
    if (m.result || !GetCashGoodInfo(m.good)) return;
    SetCashGoodInfo(m.good, m.bought);
    if (m.good == Megaphone) ItemNews::boughtTodayChanged();
}

// --- Draws

void ItemShops::RespItemLotteryTime(const MSG_RESP_ITEMLOTTERYTIME& message) {
    m_lotteryTime = float(message.seconds);
}

void ItemShops::RespItemLottery(const MSG_RESP_ITEMLOTTERY& message) { ItemNews::drawn(message); }

void ItemShops::RespSpecialItemInfo(const MSG_RESP_SPECIALITEMINFO& m) {
    const auto items = Message::entries(m.items, m.count);
    m_specialItems.assign(items.begin(), items.end());
    m_specialTime = float(m.seconds);
}

void ItemShops::RespSpecialItemLottery(const MSG_RESP_SPECIALITEMLOTTERY& message) {
    const bool isListed = std::ranges::count(m_specialItems, message.item.id) > 0;
    if (!isListed) ReqSepcialLotteryItem();  // the list on this device is out of date
    ItemNews::specialDrawn(message);
}

void ItemShops::ReqSepcialLotteryItem() const { RequestSpecialItemInfo(); }

void ItemShops::update(float seconds) {
    countDown(m_lotteryTime, seconds);
    if (countDown(m_specialTime, seconds)) ReqSepcialLotteryItem();
    std::erase_if(m_orders, [=, this](Order& order) { return advance(order, seconds); });
}
