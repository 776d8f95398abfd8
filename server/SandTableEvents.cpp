// What appears on the Sand Table after victories over guards: a chest, a shop and a boss.
#include <algorithm>

#include "Classes/Data/Goods.h"
#include "Classes/Data/ItemKinds.h"
#include "server/SandTable.h"

namespace sample {

namespace {

constexpr uint8_t Surprises = 3;  // chest, shop and boss, in turn

void sendChest(Account& me) {
    ChestInfo& chest = me.get<SandTable>().chest;
    chest.seconds = uint32_t(secondsUntil(me.get<SandTable>().chestEnds));
    me.send(MSG_RESP_UPDATECHESTINFO{{}, chest});
}

void sendShop(Account& me) {
    const SandTable& table = me.get<SandTable>();
    MSG_RESP_UPDATERANDOMSHOPINFO m{{}, table.goodsCount, {}, uint32_t(secondsUntil(table.shopEnds))};
    std::copy(table.goods.begin(), table.goods.end(), m.goods);
    me.send(m);
}

void bringChest(Account& me, int cell) {
    SandTable& table = me.get<SandTable>();
    table.chest = {int16_t(cell), ChestInfo::Offered, 0, {20, 60, 150}, 0, 0, {}};
    table.chestEnds = now() + SandTable::GuestStays;
    sendChest(me);
}

void openShop(Account& me) {
    using G = SandTableGoods;
    SandTable& table = me.get<SandTable>();
    table.goods = {{{1, CopperKey, 1, G::BlueInk, 40, 0, {}},
                    {2, GoldKey, 1, G::Sparks, 60, 0, {}},
                    {3, Hourglass5, 3, G::Coins, 2'000, 0, {}},
                    {4, OldRecipe, 2, G::Dew, 1'500, 0, {}},
                    {5, StaminaItem, 1, G::RedInk, 120, 0, {}},
                    {6, Hourglass15, 1, G::Sparks, 25, 0, {}}}};
    table.goodsCount = uint32_t(table.goods.size());
    table.shopEnds = now() + SandTable::GuestStays;
    sendShop(me);
}

void bringBoss(Account& me) {
    SandTable& table = me.get<SandTable>();
    table.boss = 1 + std::min(table.level() / 5, 2);
    table.bossHP = SandTable::bossHealth(table.boss);
    table.bossEnds = now() + SandTable::GuestStays;
    tellTableBoss(me);
}

void answerTrigger(Account& me, uint8_t kinds, bool hasOne) {
    me.send(MSG_RESP_SANDTABLEADVANCEDEVENT_TRIGGER{{}, kinds, hasOne});
}

void trigger(Account& me, const MSG_REQUEST_ADVANCEDEVENTTRIGGER& m) {  // message 2136
    using Found = MSG_RESP_SANDTABLEADVANCEDEVENT_TRIGGER;
    SandTable& table = me.get<SandTable>();
    const int cell = table.surprise;
    const bool hasChest = table.chest.cell >= 0 && table.chest.opened() < 3 && now() < table.chestEnds;
    const bool hasShop = table.goodsCount && now() < table.shopEnds;
    const auto next = [&] {
        table.surprise = -1;
        ++table.nextSurprise;
        tellSurprise(me);
    };
    // An event begins only when the hero is on its field, and the player can't choose which one is next.
    const int guest = table.nextSurprise % Surprises;
    if (cell < 0 || table.cell != cell) return;
    switch (m.kind) {
        case TriggerHere:
            if (m.cell != cell) return;
            if ((guest == 0 && hasChest) || (guest == 1 && hasShop))
                return answerTrigger(me, guest ? Found::Shop : Found::Chest, true);
            next();
            answerTrigger(me, uint8_t(1 << guest), false);
            return guest == 0 ? bringChest(me, cell) : guest == 1 ? openShop(me) : bringBoss(me);
        case TriggerNewChest:
            if (guest == 0) next(), bringChest(me, cell);
            return;
        case TriggerNewShop:
            if (guest == 1) next(), openShop(me);
            return;
        default: return next();
    }
}

void openChest(Account& me, const MSG_REQUEST_VALUE& m) {  // message 2141
    SandTable& table = me.get<SandTable>();
    MSG_RESP_CHESTOPEN answer{{}, 1, uint8_t(m.value), 0, 0, 0, 0};
    const bool closed = answer.box < 3 && table.chest.cell >= 0 && !table.chest.boxes[answer.box].opened;
    const int opened = table.chest.opened();
    if (!closed || now() >= table.chestEnds || !pay(me, BlueInk, table.chest.prices[opened]))
        return me.send(answer);
    constexpr ItemInfo prizes[] = {{CopperKey, 1}, {Hourglass5, 4},  {OldRecipe, 3},
                                   {GoldKey, 1},   {Hourglass15, 3}, {TalentTea, 2}};
    const ItemInfo prize = prizes[(table.chest.cell + answer.box * 2 + opened) % std::size(prizes)];
    table.chest.boxes[answer.box] = {0, 1, int16_t(prize.id), int16_t(prize.count)};
    answer.result = 0;
    answer.item = int16_t(prize.id);
    answer.count = int16_t(prize.count);
    if (table.chest.opened() == 3) table.chest.cell = -1;
    put(me, prize.id, prize.count);
    me.send(answer);
}

void buyGoods(Account& me, const MSG_REQUEST_VALUE& m) {  // message 2143
    SandTable& table = me.get<SandTable>();
    constexpr Money purses[] = {Coins, RedInk, BlueInk, Coins, Coins, Dew, Sparks};
    for (SandTableGoods& goods : table.goods)
        if (goods.id == m.value && !goods.sold && now() < table.shopEnds &&
            payWithSparks(me, purses[goods.priceType], goods.price(), true)) {
            goods.sold = 1;
            put(me, goods.item, goods.count);
        }
    sendShop(me);
}

}  // namespace

MSG_RESP_SANDTABLEADVANCEDEVENT::Boss tableBoss(const SandTable& table) {
    const bool isHere = table.boss && now() < table.bossEnds && table.bossHP > 0;
    return {uint32_t(isHere ? secondsUntil(table.bossEnds) : 0),
            isHere ? table.boss : 0,
            isHere ? SandTable::bossHealth(table.boss) : 0,
            isHere ? table.bossHP : 0,
            uint32_t(secondsUntil(table.nextAttack)),
            table.attacks};
}

void sendTableEvents(Account& me) {
    SandTable& table = me.get<SandTable>();
    MSG_RESP_SANDTABLEADVANCEDEVENT m{};
    m.cell = int16_t(table.surprise);
    m.done = table.surprise < 0;
    m.hasChest = table.chest.cell >= 0 && now() < table.chestEnds;
    table.chest.seconds = uint32_t(secondsUntil(table.chestEnds));
    m.chests[0] = table.chest;
    m.boss = tableBoss(table);
    m.shopSeconds = uint32_t(secondsUntil(table.shopEnds));
    m.goodsCount = m.shopSeconds ? table.goodsCount : 0;
    std::copy(table.goods.begin(), table.goods.end(), m.goods);
    me.send(m);
}

void tellSurprise(Account& me) {
    const SandTable& table = me.get<SandTable>();
    me.send(MSG_RESP_UPDATEADVANCEDEVENT{{}, int16_t(table.surprise), table.surprise < 0, 0});
}

void tellTableBoss(Account& me) {
    const auto boss = tableBoss(me.get<SandTable>());
    me.send(MSG_RESP_UPDATESANDTABLEBOSSINFO{{}, boss.seconds, boss.id, boss.maxHP, boss.hp});
}

void InstallSandTableEvents() {
    on(trigger);
    on(2141, openChest);
    on(2143, buyGoods);
}

}  // namespace sample
