// The chest, the shop and the boss of the Sand Table, which appear after victories over guards. Some accounts
// begin with a boss.
#include <algorithm>

#include "Classes/Data/Goods.h"
#include "Classes/Data/ItemKinds.h"
#include "server/SandTable.h"

namespace sample {

namespace {

enum Surprise { AChest, AShop, ABoss, Surprises };  // they take turns

constexpr int Boxes = std::size(ChestInfo().boxes);

// Whether a chest is on the table that still has a closed box.
bool hasChest(const SandTable& table) { return table.chest.cell >= 0 && now() < table.chestEnds; }

// Returns the chest, with its remaining time updated.
const ChestInfo& chestNow(SandTable& table) {
    table.chest.seconds = uint32_t(secondsUntil(table.chestEnds));
    return table.chest;
}

void sendShop(Account& me) {
    const SandTable& table = me.get<SandTable>();
    MSG_RESP_UPDATERANDOMSHOPINFO m{.count = table.goodsCount,
                                    .seconds = uint32_t(secondsUntil(table.shopEnds))};
    std::copy(table.goods.begin(), table.goods.end(), m.goods);
    me.send(m);
}

void bringChest(Account& me, int cell) {
    SandTable& table = me.get<SandTable>();
    table.chest = {.cell = int16_t(cell), .status = ChestInfo::Offered, .prices = {20, 60, 150}};
    table.chestEnds = now() + SandTable::GuestStays;
    me.send(MSG_RESP_UPDATECHESTINFO{.chest = chestNow(table)});
}

void openShop(Account& me) {
    using G = SandTableGoods;
    SandTable& table = me.get<SandTable>();
    table.goods = {{{.id = 1, .item = CopperKey, .count = 1, .priceType = G::BlueInk, .unitPrice = 40},
                    {.id = 2, .item = GoldKey, .count = 1, .priceType = G::Sparks, .unitPrice = 60},
                    {.id = 3, .item = Hourglass5, .count = 3, .priceType = G::Coins, .unitPrice = 2'000},
                    {.id = 4, .item = OldRecipe, .count = 2, .priceType = G::Dew, .unitPrice = 1'500},
                    {.id = 5, .item = StaminaItem, .count = 1, .priceType = G::RedInk, .unitPrice = 120},
                    {.id = 6, .item = Hourglass15, .count = 1, .priceType = G::Sparks, .unitPrice = 25}}};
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

void begin(Account& me, Surprise surprise, int cell) {
    switch (surprise) {
        case AChest: return bringChest(me, cell);
        case AShop: return openShop(me);
        case ABoss: return bringBoss(me);
        case Surprises: return;
    }
}

// Tells the game what the hero has found. `hasOne`: an older event of this kind still runs, and the player has
// to choose between the two.
void answerTrigger(Account& me, Surprise surprise, bool hasOne) {
    using Found = MSG_RESP_SANDTABLEADVANCEDEVENT_TRIGGER;
    constexpr uint8_t kinds[] = {Found::Chest, Found::Shop, Found::Boss};  // by `Surprise`
    static_assert(std::size(kinds) == Surprises);
    me.send(Found{.kinds = kinds[surprise], .result = hasOne ? Found::HasOne : uint8_t(0)});
}

void trigger(Account& me, const MSG_REQUEST_ADVANCEDEVENTTRIGGER& m) {  // message 2136
    SandTable& table = me.get<SandTable>();
    const int cell = table.surprise;
    // An event begins only when the hero is on its field, and the player can't choose which one is next.
    if (cell < 0 || table.cell != cell) return;
    const auto surprise = Surprise(table.nextSurprise % Surprises);
    const bool hasShop = table.goodsCount && now() < table.shopEnds;
    const bool hasOne = (surprise == AChest && hasChest(table)) || (surprise == AShop && hasShop);
    const auto clearField = [&] {
        table.surprise = -1;
        ++table.nextSurprise;
        tellSurprise(me);
    };
    switch (SandTableTrigger(m.kind)) {
        case TriggerHere:
            if (m.cell != cell) return;
            if (hasOne) return answerTrigger(me, surprise, hasOne);
            clearField();
            answerTrigger(me, surprise, hasOne);
            return begin(me, surprise, cell);
        case TriggerNewChest:
            if (surprise != AChest) return;
            clearField();
            return bringChest(me, cell);
        case TriggerNewShop:
            if (surprise != AShop) return;
            clearField();
            return openShop(me);
        case TriggerKeepChest: break;
    }
    clearField();  // the event is removed without being started
}

void openChest(Account& me, const MSG_REQUEST_VALUE& m) {  // message 2141
    SandTable& table = me.get<SandTable>();
    ChestInfo& chest = table.chest;
    const auto box = uint8_t(m.value);
    MSG_RESP_CHESTOPEN answer{.result = MSG_RESP_CHESTOPEN::Refused, .box = box};
    const int opened = chest.opened();
    const bool canOpen = hasChest(table) && box < Boxes && !chest.boxes[box].opened;
    if (!canOpen || !pay(me, BlueInk, chest.prices[opened])) {
        me.send(answer);
        // After a refusal the game adds the price that it had subtracted. So the real amount has to follow.
        return tellAmount(me, BlueInk, me.get<Purse>()[BlueInk]);
    }

    constexpr ItemInfo prizes[] = {{CopperKey, 1}, {Hourglass5, 4},  {OldRecipe, 3},
                                   {GoldKey, 1},   {Hourglass15, 3}, {TalentTea, 2}};
    // The prize depends on the chest's cell, on the box, and on how many boxes are open.
    const ItemInfo prize = prizes[(chest.cell + box * 2 + opened) % std::size(prizes)];
    chest.boxes[box] = {.opened = 1, .item = int16_t(prize.id), .count = int16_t(prize.count)};
    if (chest.opened() == Boxes) chest.cell = -1;  // an empty chest disappears
    put(me, prize.id, prize.count);
    answer.result = answer.Opened;
    answer.item = int16_t(prize.id);
    answer.count = int16_t(prize.count);
    me.send(answer);
}

Money moneyOf(SandTableGoods::Currency currency) {
    switch (currency) {
        case SandTableGoods::RedInk: return RedInk;
        case SandTableGoods::BlueInk: return BlueInk;
        case SandTableGoods::Coins: return Coins;
        case SandTableGoods::Dew: return Dew;
        case SandTableGoods::Sparks: return Sparks;
    }
    return Coins;
}

void buyGoods(Account& me, const MSG_REQUEST_VALUE& m) {  // message 2143
    constexpr bool sparksHelp = true;
    SandTable& table = me.get<SandTable>();
    const auto goods = std::ranges::find(table.goods, m.value, &SandTableGoods::id);
    const bool isForSale = goods != table.goods.end() && !goods->sold && now() < table.shopEnds;
    if (isForSale && payWithSparks(me, moneyOf(goods->priceType), goods->price(), sparksHelp)) {
        goods->sold = 1;
        put(me, goods->item, goods->count);
    }
    sendShop(me);
}

}  // namespace

MSG_RESP_SANDTABLEADVANCEDEVENT::Boss tableBoss(const SandTable& table) {
    MSG_RESP_SANDTABLEADVANCEDEVENT::Boss boss{.attackSeconds = uint32_t(secondsUntil(table.nextAttack)),
                                               .attacks = table.attacks};
    const bool isHere = table.boss && now() < table.bossEnds && table.bossHP > 0;
    if (!isHere) return boss;
    boss.seconds = uint32_t(secondsUntil(table.bossEnds));
    boss.id = table.boss;
    boss.maxHP = SandTable::bossHealth(table.boss);
    boss.hp = table.bossHP;
    return boss;
}

void sendTableEvents(Account& me) {
    SandTable& table = me.get<SandTable>();
    MSG_RESP_SANDTABLEADVANCEDEVENT m{};
    m.cell = int16_t(table.surprise);
    m.done = table.surprise < 0;
    m.hasChest = hasChest(table);
    m.chests[0] = chestNow(table);
    m.boss = tableBoss(table);
    m.shopSeconds = uint32_t(secondsUntil(table.shopEnds));
    m.goodsCount = m.shopSeconds ? table.goodsCount : 0;
    std::copy(table.goods.begin(), table.goods.end(), m.goods);
    me.send(m);
}

void tellSurprise(Account& me) {
    const SandTable& table = me.get<SandTable>();
    me.send(MSG_RESP_UPDATEADVANCEDEVENT{.cell = int16_t(table.surprise), .done = table.surprise < 0});
}

void tellTableBoss(Account& me) {
    const auto boss = tableBoss(me.get<SandTable>());
    me.send(MSG_RESP_UPDATESANDTABLEBOSSINFO{
        .seconds = boss.seconds, .boss = boss.id, .maxHP = boss.maxHP, .hp = boss.hp});
}

void InstallSandTableEvents() {
    on(trigger);
    on(SandTableRequests::OpenChest, openChest);
    on(SandTableRequests::BuyGoods, buyGoods);
}

}  // namespace sample
