// The shops in which players pay with thanks and receipts, and the sale of megaphones.
#include "Classes/Data/ItemFiles.h"
#include "Classes/Data/ItemKinds.h"
#include "Classes/Data/StaticDB.h"
#include "Classes/Net/NetCenter/BagMessages.h"
#include "server/Feature.h"

namespace sample {

namespace {

// What the shops sell. The prices are those of assets/tables/items.xml, which the game shows.
constexpr uint16_t forThanks[] = {Hourglass5, Hourglass15, TrailSnack, SweepTicket, Hourglass60,
                                  TalentTea,  NewTaskSlip, DoneStamp,  LeagueEraser};
constexpr uint16_t forReceipts[] = {TalentTea, RibbonRoll,         OldRecipe,     ThumbedBook, MorningBell,
                                    OldPolish, ChampionshipTicket, ContestTicket, Best3Ticket};
constexpr uint8_t Shown = 6;  // slots with goods for thanks
constexpr uint8_t Next = 3;   // `first` changes in steps of this size

struct ItemShop {
    int64_t day = -1;
    int16_t refreshes = 0;                   // how often other goods were shown on `day`
    uint8_t megaphones = 0, bought[8] = {};  // megaphones bought on `day`, and 1 for each slot that is sold
    uint8_t first = 0;  // index in `forThanks` of the first item shown; the list's start follows its end
};

ItemShop& today(Account& me) {
    ItemShop& shop = me.get<ItemShop>();
    if (isNewDay(shop.day)) shop = {.day = shop.day, .first = uint8_t(shop.day % 3 * Next)};
    return shop;
}

void sendGoods(Account& me) {
    MSG_RESP_SHOPITEMINFO m{};
    const ItemShop& shop = today(me);
    m.refreshes = shop.refreshes;
    for (uint8_t slot = 0; slot < Shown; ++slot)
        m.goods[m.count++] = {forThanks[(shop.first + slot) % std::size(forThanks)], slot, shop.bought[slot]};
    for (const uint16_t item : forReceipts) {
        m.best3Goods[m.best3Count] = {item, m.best3Count, 0};
        ++m.best3Count;
    }
    me.send(m, m.best3Goods, m.best3Count);
}

void fetchNewGoods(Account& me) {
    ItemShop& shop = today(me);
    if (shop.refreshes >= tables().rewardTaskUsesMax(RewardTaskTables::RefreshShop) ||
        !pay(me, Sparks, tables().GetRItemShopCost(shop.refreshes + 1)))
        return;
    shop = {.day = shop.day,
            .refreshes = int16_t(shop.refreshes + 1),
            .megaphones = shop.megaphones,
            .first = uint8_t(shop.first + Next)};
    sendGoods(me);
}

void buyForThanks(Account& me, const MSG_REQUEST_VALUE& m) {  // `m.value`: the slot
    ItemShop& shop = today(me);
    const auto slot = uint16_t(m.value);
    if (slot >= Shown || shop.bought[slot]) return;
    const uint16_t item = forThanks[(shop.first + slot) % std::size(forThanks)];
    if (!pay(me, Thanks, tables().GetItemDBInfo(item)->ShopValue)) return;
    shop.bought[slot] = 1;
    put(me, item);
    sendGoods(me);
}

void buyForReceipts(Account& me, const MSG_REQUEST_BUYBEST3SHOPITEM& m) {
    if (m.slot >= std::size(forReceipts) || !m.count) return;
    const uint16_t item = forReceipts[m.slot];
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
    MSG_RESP_BUYSHOPITEMEX answer{};
    answer.good = m.good;
    answer.bought = bought;
    answer.result = !sold;
    me.send(answer);
}

}  // namespace

void InstallItemShop() {
    atLogin(sendGoods);
    eachStep([](Account& me) {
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
