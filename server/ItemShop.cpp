// The shops in which players pay with thanks and receipts, and the sale of megaphones.
#include <algorithm>
#include <vector>

#include "Classes/Data/ItemFiles.h"
#include "Classes/Data/ItemKinds.h"
#include "Classes/Data/StaticDB.h"
#include "Classes/Net/NetCenter/BagMessages.h"
#include "server/Feature.h"

namespace sample {

namespace {

// What the shops sell: all items with a price in thanks or in receipts in assets/tables/items.xml.
std::vector<uint16_t> forThanks() {
    std::vector<uint16_t> goods;
    for (const auto& [id, item] : tables().items())
        if (item->ShopValue > 0) goods.push_back(id);
    return goods;
}
std::vector<uint16_t> forReceipts() {
    std::vector<uint16_t> goods;
    for (const auto& [id, price] : itemShopFile().scoreShop) goods.push_back(id);
    return goods;
}
// The slots of the shop for thanks show a part of `forThanks`. Each day, and when the player pays for other
// goods, this part begins `Step` items further. After the end of the list, it goes on at the start.
constexpr uint8_t Step = 3;
size_t slots() { return std::min<size_t>(forThanks().size(), 6); }

struct ItemShop {
    int64_t day = -1;
    int16_t refreshes = 0;   // how often other goods were shown on `day`
    uint8_t megaphones = 0;  // how many were bought on `day`
    // By slot; 1: its item is sold. The last entries aren't used, but saved accounts have an array of this
    // size.
    uint8_t bought[8] = {};
    uint8_t first = 0;  // index in `forThanks` of the item in slot 0

    uint16_t itemIn(size_t slot) const {
        const std::vector<uint16_t> goods = forThanks();
        return goods[(first + slot) % goods.size()];
    }
};

// Returns the player's shops, with new goods if a day has begun.
ItemShop& today(Account& me) {
    ItemShop& shop = me.get<ItemShop>();
    if (isNewDay(shop.day)) {
        const size_t goods = std::max<size_t>(forThanks().size(), 1);
        shop = {.day = shop.day, .first = uint8_t(size_t(shop.day) * Step % goods)};
    }
    return shop;
}

void sendGoods(Account& me) {
    MSG_RESP_SHOPITEMINFO m{};
    const ItemShop& shop = today(me);
    m.refreshes = shop.refreshes;
    for (uint8_t slot = 0; slot < slots(); ++slot)
        m.goods[m.count++] = {.id = shop.itemIn(slot), .index = slot, .bought = shop.bought[slot]};
    for (const uint16_t item : forReceipts()) {
        m.best3Goods[m.best3Count] = {.id = item, .index = m.best3Count};
        ++m.best3Count;
    }
    me.send(m, m.best3Goods, m.best3Count);
}

void fetchNewGoods(Account& me) {  // message 2512
    ItemShop& shop = today(me);
    if (shop.refreshes >= tables().rewardTaskUsesMax(RewardTaskTables::RefreshShop) ||
        !pay(me, Sparks, tables().GetRItemShopCost(shop.refreshes + 1)))
        return;
    shop = {.day = shop.day,
            .refreshes = int16_t(shop.refreshes + 1),
            .megaphones = shop.megaphones,
            .first = uint8_t(shop.first + Step)};
    sendGoods(me);
}

void buyForThanks(Account& me, const MSG_REQUEST_VALUE& m) {  // message 2514
    ItemShop& shop = today(me);
    const auto slot = uint16_t(m.value);
    if (slot >= slots() || shop.bought[slot]) return;
    const uint16_t item = shop.itemIn(slot);
    if (!pay(me, Thanks, tables().GetItemDBInfo(item)->ShopValue)) return;
    shop.bought[slot] = 1;
    put(me, item);
    sendGoods(me);
}

void buyForReceipts(Account& me, const MSG_REQUEST_BUYBEST3SHOPITEM& m) {
    const std::vector<uint16_t> goods = forReceipts();
    if (m.slot >= goods.size() || !m.count) return;
    const uint16_t item = goods[m.slot];
    const int64_t price = itemShopFile().scoreShop.at(item).price;
    if (pay(me, Receipts, price * m.count)) put(me, item, m.count);
}

void buyMegaphones(Account& me, const MSG_REQUEST_BUYSHOPITEMEX& m) {
    uint8_t& bought = today(me).megaphones;
    const T_Cash_Good_Info& good = *GetCashGoodInfo(Megaphone);
    const bool sold = m.good == Megaphone && bought + m.count <= good.DayMax &&
                      pay(me, Sparks, int64_t(good.price) * m.count);
    if (sold) {
        bought = uint8_t(bought + m.count);
        put(me, m.good, m.count);
    }
    me.send(MSG_RESP_BUYSHOPITEMEX{.good = m.good, .bought = bought, .result = !sold});
}

}  // namespace

void InstallItemShop() {
    atLogin(sendGoods);
    eachStep([](Account& me) {  // sends new goods at midnight
        const int64_t before = me.get<ItemShop>().day;
        if (before >= 0 && today(me).day != before) sendGoods(me);
    });
    inRoleInfo([](Account& me, MSG_RESP_ROLEINFO& m) {
        m.shopRefreshes = today(me).refreshes;
        m.cashGood34 = today(me).megaphones;
    });
    on(2512, fetchNewGoods);
    on(2514, buyForThanks);
    on(buyForReceipts);
    on(buyMegaphones);
}

}  // namespace sample
