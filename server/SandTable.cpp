// The sand table as the server keeps it: the hero's way, what stands on the fields, who guards them, and the
// guests who come when guards have been beaten.
#include <algorithm>

#include "Classes/Data/SandTableTables.h"
#include "Classes/Data/StaticDB.h"
#include "Classes/Data/StaticDB_ST.h"
#include "Classes/Net/NetCenter/BossRecords.h"
#include "Classes/Net/NetCenter/SandTableMessages.h"
#include "engine/base/Time.h"
#include "server/Feature.h"
#include "server/Friends.h"
#include "server/HeroTeams.h"
#include "server/Heroes.h"
#include "server/Pets.h"
#include "server/Raid.h"
#include "server/Tasks.h"

namespace sample {

namespace {

enum Kind { Resource = 1, Shared = 2, Find = 3, Guards = 4 };
constexpr int AnHour = 3600, Refill = 300, GuestStays = 2 * AnHour, Cells = 81, OwnBuilding = 1,
              SharedBuilding = 2;
constexpr int32_t MostInk = 50'000'000;
constexpr uint8_t Surprises = 3;  // chest, pedlar, boss: in turn
constexpr int MostAttacks = 5, Recharge = 1200;

struct Patch {
    uint8_t level = 1;
    double stored = 0, counted = 0;  // up to when
};
struct Meeting {  // a find, or guards
    uint16_t id = 0;
    uint8_t over = 0;
    double returns = 0;
};
struct Rival {
    int64_t owner = 0;
    int32_t exp = 0;
    double since = 0, counted = 0, stored = 0;
};

struct TableBattle {
    enum : uint8_t { None, WithGuards, WithOwner, WithBoss } kind = None;
    int cell = 0;
    std::map<int32_t, bool> foes;  // who has fallen
    auto fields() { return std::tie(kind, cell, foes); }
};

int32_t bossHealth(int32_t boss) { return 60'000 * boss; }

struct SandTable {
    // Somebody has already come to see who has lived on the hill for long.
    explicit SandTable(Account& owner) : boss(owner.begins.level >= 10), bossHP(bossHealth(boss)) {}
    int32_t exp = 0;
    uint16_t stamina = 65;
    double nextStamina = 0;
    int purchases = 0;
    int64_t day = 0;
    int cell = 0;
    std::map<int, Patch> patches;
    std::map<int, Meeting> meetings;
    std::map<int, Rival> rivals;
    int surprise = -1;  // the field where something waits
    uint8_t nextSurprise = 0;
    ChestInfo chest{-1};
    double chestEnds = 0, shopEnds = 0, bossEnds = now() + GuestStays * 1000.0, nextAttack = 0;
    std::array<SandTableGoods, 6> goods{};
    uint32_t goodsCount = 0;
    int32_t boss, bossHP;
    uint8_t attacks = MostAttacks;
    std::map<int64_t, double> rests;  // helpers, and until when
    auto fields() {
        return std::tie(exp, stamina, nextStamina, purchases, day, cell, patches, meetings, rivals, surprise,
                        nextSurprise, chest, chestEnds, shopEnds, bossEnds, nextAttack, goods, goodsCount,
                        boss, bossHP, attacks, rests);
    }
};

// --- What the tables say

StaticDB_ST& sandTables() {
    static StaticDB_ST* all = [] {
        StaticDB_ST* tables = StaticDB_ST::Instance();
        for (int32_t step = 0; !tables->InitData(step);) {
        }
        return tables;
    }();
    return *all;
}
uint8_t tableLevel(const SandTable& table) { return uint8_t(sandTables().GetSandTableLvl(table.exp)); }
int kindOf(int cell) {
    const T_STL_PLOT* plot = sandTables().GetSTLPlotInfo(cell);
    return plot ? plot->Type : 0;
}
double produced(double stored, double& counted, const T_STL_BuildLvlInfo* level) {
    const double hours = (now() - counted) / 3'600'000;
    counted = now();
    return level ? std::min(stored + hours * level->Resource_Productivity, double(level->Resources_Stored))
                 : 0;
}

// Everything that the player's level has uncovered has something on it.
void furnish(Account& me) {
    SandTable& table = me.get<SandTable>();
    // A chest that nobody has emptied in time makes room again.
    if (now() >= table.chestEnds) table.chest.cell = -1;
    const uint8_t level = tableLevel(table);
    for (int cell = 0; cell < Cells; ++cell) {
        const T_STL_PLOT* plot = sandTables().GetSTLPlotInfo(cell);
        if (!plot || !plot->ImgId || plot->NeedLv > level) continue;
        if (plot->Type == Resource && !table.patches.contains(cell)) table.patches[cell] = {1, 12, now()};
        if (plot->Type == Shared && !table.rivals.contains(cell))
            table.rivals[cell] = {World::neighbours()[size_t(cell) % World::neighbours().size()].userId, 100,
                                  now() - (cell % 3 ? 5 : 1) * AnHour * 1000.0, now(), 0};
        Meeting& meeting = table.meetings[cell];
        const bool returns = meeting.over && now() >= meeting.returns && cell != table.surprise &&
                             cell != table.chest.cell && cell != table.cell;
        if ((plot->Type == Find || plot->Type == Guards) && (!meeting.id || returns)) {
            const int strength = std::clamp(int(plot->NeedLv) * 2 + cell % 3 - 1, 1, 60);
            meeting = {uint16_t(plot->Type == Find ? 1 + cell % 9 : strength), 0, 0};
        }
    }
}

int& purchasesToday(SandTable& table) {
    const int64_t today = engine::Time::calendar() / 86'400;
    if (std::exchange(table.day, today) != today) table.purchases = 0;
    return table.purchases;
}

// --- What the game hears

void sendInfo(Account& me) {
    SandTable& table = me.get<SandTable>();
    MSG_RESP_SP_INFO m{};
    m.recovery = uint32_t(secondsUntil(table.nextStamina));
    m.purchases = purchasesToday(table);
    m.stamina = table.stamina;
    m.exp = table.exp;
    m.cell = uint16_t(table.cell);
    m.blueEssence = uint32_t(me.get<Purse>()[BlueInk]);
    m.redEssence = uint32_t(me.get<Purse>()[RedInk]);
    me.send(m);
}

void sendPatches(Account& me) {
    MSG_RESP_SANDTABLEBUILDINFO m{};
    for (auto& [cell, patch] : me.get<SandTable>().patches) {
        if (size_t(m.count) == std::size(m.fields)) break;
        patch.stored =
            produced(patch.stored, patch.counted, tables().GetBuildSTLLvlInfo(OwnBuilding, patch.level));
        m.fields[m.count++] = {int16_t(cell), patch.level, 0, 0, uint32_t(patch.stored)};
    }
    me.send(m);
}

template <class List>
void sendMeetings(Account& me, int kind, int16_t List::*count,
                  MSG_RESP_SANDTABLEVENT_TEMP (List::*entries)[16]) {
    List m{};
    for (const auto& [cell, meeting] : me.get<SandTable>().meetings)
        if (kindOf(cell) == kind && m.*count < 16)
            (m.*entries)[(m.*count)++] = {int16_t(cell), meeting.id, meeting.over, 0};
    me.send(m);
}
void sendFinds(Account& me) {
    sendMeetings(me, Find, &MSG_RESP_SANDTABLEVENT::count, &MSG_RESP_SANDTABLEVENT::events);
}
void sendGuards(Account& me) {
    sendMeetings(me, Guards, &MSG_RESP_SANDTABLEECTYPE::count, &MSG_RESP_SANDTABLEECTYPE::teams);
}

MSG_RESP_SANDTABLEPVPFIELD_TEMP recordOf(Account& me, int cell) {
    Rival& rival = me.get<SandTable>().rivals[cell];
    rival.stored =
        produced(rival.stored, rival.counted, tables().GetBuildSTLLvlInfoByExp(SharedBuilding, rival.exp));
    const double since = (now() - rival.since) / 1000;
    return {cell + 1,      rival.owner, int32_t(since), uint32_t(rival.stored), rival.exp, 0, {},
            uint8_t(cell), {}};
}
// Its number in the messages is the cell's, and one more.
Rival* find(Account& me, int64_t field) {
    auto& rivals = me.get<SandTable>().rivals;
    const auto rival = rivals.find(int(field - 1));
    return rival == rivals.end() ? nullptr : &rival->second;
}

void sendShared(Account& me) {
    MSG_RESP_SANDTABLEPVPFIELD m{};
    for (const auto& [cell, rival] : me.get<SandTable>().rivals)
        if (m.count < std::size(m.fields)) m.fields[m.count++] = recordOf(me, cell);
    me.send(m, m.fields, m.count);
}

void sendAll(Account& me) {
    furnish(me);
    sendInfo(me);
    sendPatches(me);
    sendFinds(me);
    sendGuards(me);
}

void gainExperience(Account& me, int amount) {
    SandTable& table = me.get<SandTable>();
    const uint8_t before = tableLevel(table);
    table.exp += amount;
    if (tableLevel(table) != before)
        sendAll(me);
    else
        sendInfo(me);
}

// --- Guests

MSG_RESP_SANDTABLEADVANCEDEVENT::Boss bossInfo(const SandTable& table) {
    const bool isHere = table.boss && now() < table.bossEnds && table.bossHP > 0;
    return {uint32_t(isHere ? secondsUntil(table.bossEnds) : 0),
            isHere ? table.boss : 0,
            isHere ? bossHealth(table.boss) : 0,
            isHere ? table.bossHP : 0,
            uint32_t(secondsUntil(table.nextAttack)),
            table.attacks};
}

void sendGuests(Account& me) {  // at the first look
    SandTable& table = me.get<SandTable>();
    MSG_RESP_SANDTABLEADVANCEDEVENT m{};
    m.cell = int16_t(table.surprise);
    m.done = table.surprise < 0;
    m.hasChest = table.chest.cell >= 0 && now() < table.chestEnds;
    table.chest.seconds = uint32_t(secondsUntil(table.chestEnds));
    m.chests[0] = table.chest;
    m.boss = bossInfo(table);
    m.shopSeconds = uint32_t(secondsUntil(table.shopEnds));
    m.goodsCount = m.shopSeconds ? table.goodsCount : 0;
    std::copy(table.goods.begin(), table.goods.end(), m.goods);
    me.send(m);
}

void sendSurprise(Account& me) {
    const SandTable& table = me.get<SandTable>();
    me.send(MSG_RESP_UPDATEADVANCEDEVENT{{}, int16_t(table.surprise), table.surprise < 0, 0});
}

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

void sendBoss(Account& me) {
    const auto boss = bossInfo(me.get<SandTable>());
    me.send(MSG_RESP_UPDATESANDTABLEBOSSINFO{{}, boss.seconds, boss.id, boss.maxHP, boss.hp});
}

void sendAttacks(Account& me) {
    const SandTable& table = me.get<SandTable>();
    me.send(MSG_RESP_ADDATTACKBOSSNUM{{}, table.attacks, {}, uint32_t(secondsUntil(table.nextAttack))});
}

void bringChest(Account& me, int cell) {
    SandTable& table = me.get<SandTable>();
    table.chest = {int16_t(cell), ChestInfo::Offered, 0, {20, 60, 150}, 0, 0, {}};
    table.chestEnds = now() + GuestStays * 1000.0;
    sendChest(me);
}

void bringPedlar(Account& me) {
    using G = SandTableGoods;
    SandTable& table = me.get<SandTable>();
    table.goods = {{{1, 71, 1, G::BlueInk, 40, 0, {}},
                    {2, 73, 1, G::Sparks, 60, 0, {}},
                    {3, 16, 3, G::Coins, 2'000, 0, {}},
                    {4, 201, 2, G::Dew, 1'500, 0, {}},
                    {5, 86, 1, G::RedInk, 120, 0, {}},
                    {6, 17, 1, G::Sparks, 25, 0, {}}}};
    table.goodsCount = uint32_t(table.goods.size());
    table.shopEnds = now() + GuestStays * 1000.0;
    sendShop(me);
}

void bringBoss(Account& me) {
    SandTable& table = me.get<SandTable>();
    table.boss = 1 + std::min(tableLevel(table) / 5, 2);
    table.bossHP = bossHealth(table.boss);
    table.bossEnds = now() + GuestStays * 1000.0;
    sendBoss(me);
}

void answerTrigger(Account& me, uint8_t kinds, bool hasOne) {
    me.send(MSG_RESP_SANDTABLEADVANCEDEVENT_TRIGGER{{}, kinds, hasOne});
}

void trigger(Account& me, const MSG_REQUEST_ADVANCEDEVENTTRIGGER& m) {  // 2136
    using Found = MSG_RESP_SANDTABLEADVANCEDEVENT_TRIGGER;
    SandTable& table = me.get<SandTable>();
    const int cell = table.surprise;
    const bool hasChest = table.chest.cell >= 0 && table.chest.opened() < 3 && now() < table.chestEnds;
    const bool hasShop = table.goodsCount && now() < table.shopEnds;
    const auto next = [&] {
        table.surprise = -1;
        ++table.nextSurprise;
        sendSurprise(me);
    };
    if (cell < 0) return;
    switch (m.kind) {
        case TriggerHere: {
            if (m.cell != cell || table.cell != cell) return;
            const int guest = table.nextSurprise % Surprises;
            if ((guest == 0 && hasChest) || (guest == 1 && hasShop))
                return answerTrigger(me, guest ? Found::Shop : Found::Chest, true);
            next();
            answerTrigger(me, uint8_t(1 << guest), false);
            return guest == 0 ? bringChest(me, cell) : guest == 1 ? bringPedlar(me) : bringBoss(me);
        }
        case TriggerNewChest: next(); return bringChest(me, cell);
        case TriggerNewShop: next(); return bringPedlar(me);
        default: return next();
    }
}

void openChest(Account& me, const MSG_REQUEST_VALUE& m) {  // 2141
    SandTable& table = me.get<SandTable>();
    MSG_RESP_CHESTOPEN answer{{}, 1, uint8_t(m.value), 0, 0, 0, 0};
    const bool closed = answer.box < 3 && table.chest.cell >= 0 && !table.chest.boxes[answer.box].opened;
    const int opened = table.chest.opened();
    if (!closed || now() >= table.chestEnds || !pay(me, BlueInk, table.chest.prices[opened]))
        return me.send(answer);
    constexpr ItemInfo prizes[] = {{71, 1}, {16, 4}, {201, 3}, {73, 1}, {17, 3}, {51, 2}};
    const ItemInfo prize = prizes[(table.chest.cell + answer.box * 2 + opened) % std::size(prizes)];
    table.chest.boxes[answer.box] = {0, 1, int16_t(prize.id), int16_t(prize.count)};
    answer.result = 0;
    answer.item = int16_t(prize.id);
    answer.count = int16_t(prize.count);
    if (table.chest.opened() == 3) table.chest.cell = -1;
    put(me, prize.id, prize.count);
    me.send(answer);
}

void buyGoods(Account& me, const MSG_REQUEST_VALUE& m) {  // 2143
    SandTable& table = me.get<SandTable>();
    constexpr Money purses[] = {Coins, RedInk, BlueInk, Coins, Coins, Dew, Sparks};
    for (SandTableGoods& goods : table.goods)
        if (goods.id == m.value && !goods.sold && now() < table.shopEnds &&
            payWithHelp(me, purses[goods.priceType], goods.price(), true)) {
            goods.sold = 1;
            put(me, goods.item, goods.count);
        }
    sendShop(me);
}

// --- The hero's way

void tire(SandTable& table, int steps) {
    table.stamina = uint16_t(table.stamina - steps);
    if (table.nextStamina < now()) table.nextStamina = now() + seconds(Refill);
}

void moveHero(Account& me, const MSG_REQUEST_MOVEPLOTPOINT& m) {  // 2127
    SandTable& table = me.get<SandTable>();
    const T_STL_PLOT* plot = sandTables().GetSTLPlotInfo(m.cell);
    if (!plot || plot->NeedLv > tableLevel(table) || m.steps > table.stamina) return sendInfo(me);
    table.cell = m.cell;
    const bool wasRested = table.nextStamina < now();
    tire(table, int(m.steps));
    if (wasRested) sendInfo(me);  // he sees from now on when there will be more
}

void goBack(Account& me, const MsgHead&) {  // 2115
    me.get<SandTable>().cell = 0;
    sendInfo(me);
}

void buyStamina(Account& me, const MsgHead&) {  // 2114
    SandTable& table = me.get<SandTable>();
    const T_STL_LevelExp* level = sandTables().GetSTLvlInfo(tableLevel(table));
    int& purchases = purchasesToday(table);
    if (!level || purchases >= level->BuySP || !pay(me, Sparks, sandTables().GetBuySPNeedCredit(purchases)))
        return sendInfo(me);
    ++purchases;
    table.stamina = uint16_t(table.stamina + sandTables().GetRestoreSP());
    sendInfo(me);
}

void openFind(Account& me, const MsgHead&) {  // 2125
    SandTable& table = me.get<SandTable>();
    Meeting& find = table.meetings[table.cell];
    const T_STL_Event* event =
        kindOf(table.cell) == Find && !find.over ? tables().GetSTLEvent(find.id) : nullptr;
    if (!event || !take(me, uint16_t(event->Condition_Item))) return;
    MSG_RESP_GETCURRENTEVENT m{};
    for (size_t i = 0; i < event->items.size() && m.count < std::size(m.items); ++i) {
        m.items[m.count++] = {uint16_t(event->items[i]), 2};
        put(me, uint16_t(event->items[i]), 2);
    }
    find.over = 1;
    find.returns = now() + seconds(AnHour);
    me.send(m);
    sendFinds(me);
    gainExperience(me, 40);  // with the first guards' share that is the second level
}

// --- Fields that give ink

void gather(Account& me, const MSG_REQUEST_VALUE& m) {  // 2119
    const auto patch = me.get<SandTable>().patches.find(m.value);
    if (patch == me.get<SandTable>().patches.end()) return;
    Patch& field = patch->second;
    const T_STL_BuildLvlInfo* level = tables().GetBuildSTLLvlInfo(OwnBuilding, field.level);
    field.stored = produced(field.stored, field.counted, level);
    const int32_t amount = std::min(int32_t(field.stored), MostInk - me.get<Purse>()[BlueInk]);
    field.stored -= amount;
    earn(me, BlueInk, amount);
    me.send(MSG_RESP_GAINSANDTABLEBUILDRES{{}, m.value, uint32_t(field.stored)});
}

void upgrade(Account& me, const MSG_REQUEST_VALUE& m) {  // 2129
    SandTable& table = me.get<SandTable>();
    const auto patch = table.patches.find(m.value);
    if (patch == table.patches.end()) return;
    Patch& field = patch->second;
    const auto* next = tables().GetBuildSTLLvlInfo(OwnBuilding, uint8_t(field.level + 1));
    if (!next || next->level > tableLevel(table) || !pay(me, RedInk, next->cost)) return;
    ++field.level;
    me.send(
        MSG_RESP_UPGRADESANDTABLERESBUILD{{}, int16_t(m.value), 0, uint32_t(field.stored), field.level, {}});
}

void collectShared(Account& me, const MSG_REQUEST_SHAREDFIELD& m) {  // 2103
    Rival* rival = find(me, m.field);
    if (!rival) return;
    MSG_RESP_COLLECTPVPFIELD answer{};
    answer.field = recordOf(me, int(m.field - 1));
    answer.result = rival->owner != me.userId;
    if (!answer.result) earn(me, BlueInk, int32_t(std::exchange(rival->stored, 0.0)));
    answer.field.stored = 0;
    me.send(answer);
}

void upgradeShared(Account& me, const MSG_REQUEST_SHAREDFIELD& m) {  // 2154
    using Answer = MSG_RESP_UPDATE_PVPFIELD;
    Rival* rival = find(me, m.field);
    if (!rival) return;
    Answer answer{};
    const auto* now = tables().GetBuildSTLLvlInfoByExp(SharedBuilding, rival->exp);
    const auto* next = tables().GetBuildSTLLvlInfo(SharedBuilding, uint8_t(now->level + 1));
    if (rival->owner != me.userId)
        answer.result = Answer::NotYours;
    else if (!next || !pay(me, RedInk, next->cost))
        answer.result = Answer::TooPoor;
    else
        rival->exp = next->UpExp;
    answer.field = recordOf(me, int(m.field - 1));
    me.send(answer);
}

void tellOwner(Account& me, const MSG_REQUEST_SANDTABLEOWNERINFO& m) {  // 2134
    const auto rival = me.get<SandTable>().rivals.find(m.cell);
    Account* owner = rival == me.get<SandTable>().rivals.end() ? nullptr : me.world.find(rival->second.owner);
    if (!owner) return;
    MSG_RESP_SANDTABLEOWNERINFO answer{};
    answer.user = owner->userId;
    setText(answer.name, owner->get<Profile>().name);
    me.send(answer);
}

// --- Battles. The player's side stands at the right, three lines deep. What is left in a line-up is above here.

struct Place {
    uint16_t x, y;
};
Place placeOf(int slot, bool own) {
    constexpr int middleX = 1536, middleY = 960, ahead = 192, deep = 288, beside = 240;
    const int far = ahead + slot / 3 * deep;
    return {uint16_t(middleX + (own ? far : -far)), uint16_t(middleY + (1 - slot % 3) * beside)};
}

FighterEntry fighter(const Hero& hero, int slot) {
    const Place at = placeOf(slot, true);
    FighterEntry entry{};
    entry.x = at.x, entry.y = at.y;
    entry.kind = hero.kind;
    entry.talent = hero.talent;
    entry.id = hero.id;
    entry.level = uint8_t(levelOf(hero));
    entry.skillLevel = 1;
    return entry;
}

template <size_t N>
uint8_t sendLineup(Account& owner, FighterEntry (&entries)[N]) {
    uint8_t count = 0;
    const std::array<uint8_t, 9>& lineup = homeLineup(owner);
    for (size_t slot = 0; slot < lineup.size() && count < N; ++slot)
        if (const Hero* hero = lineup[slot] ? owner.get<Heroes>().find(lineup[slot]) : nullptr)
            entries[count++] = fighter(*hero, int(slot));
    return count;
}

TableBattle& begin(Account& me, decltype(TableBattle::None) kind, int cell) {
    setOutTo(me);
    TableBattle& battle = me.get<TableBattle>();
    battle = {};
    battle.kind = kind;
    battle.cell = cell;
    return battle;
}

void fightGuards(Account& me, const MsgHead&) {  // 2120
    SandTable& table = me.get<SandTable>();
    const Meeting& guards = table.meetings[table.cell];
    MSG_RESP_SAND_TABLE_BATTLE m{};
    const int price = sandTables().GetKillSTMosterSPCost(guards.id);
    m.result = kindOf(table.cell) != Guards || guards.over || table.stamina < price;
    if (m.result) return me.send(m);
    tire(table, price);
    sendInfo(me);
    TableBattle& battle = begin(me, TableBattle::WithGuards, table.cell);
    StaticDB_ST::Team team;
    sandTables().GetSTMonsterTeam(guards.id, team);
    for (size_t slot = 0; slot < team.size() && m.foeCount < std::size(m.foes); ++slot) {
        if (!team[slot].hero) continue;
        const Place at = placeOf(int(slot), false);
        const auto id = uint8_t(slot + 1);
        m.foes[m.foeCount++] = {at.x, at.y, 0, uint16_t(team[slot].hero), id, uint8_t(team[slot].level),
                                0,    0};
        battle.foes[id] = false;
    }
    m.ownCount = sendLineup(me, m.own);
    me.send(m);
}

void fightOwner(Account& me, const MSG_REQUEST_SHAREDFIELD& m) {  // 2107
    enum : int32_t { may, gone, isProtected };
    Rival* rival = find(me, m.field);
    Account* owner = rival ? me.world.find(rival->owner) : nullptr;
    const double since = rival ? (now() - rival->since) / 1000 : 0;
    const int32_t result = !owner || owner == &me ? gone : since < 4 * AnHour ? isProtected : may;
    me.send(MSG_RESP_SANDTABLEPLAYER{{}, result, owner ? owner->userId : 0});
    if (result) return;
    TableBattle& battle = begin(me, TableBattle::WithOwner, int(m.field - 1));
    MSG_RESP_SAND_TABLE_PVP fight{};
    fight.ownCount = sendLineup(me, fight.own);
    fight.otherCount = sendLineup(*owner, fight.others);
    for (size_t i = 0; i < fight.otherCount; ++i) {
        fight.others[i].x = uint16_t(2 * 1536 - fight.others[i].x);
        battle.foes[fight.others[i].id] = false;
    }
    me.send(fight);
    MSG_RESP_SAND_TABLE_PVP_EX arms{};
    me.send(arms);
}

void fightBoss(Account& me, const MSG_REQUEST_STBOSSATTACK& request) {  // 2150
    constexpr int price = 5;
    SandTable& table = me.get<SandTable>();
    const auto info = bossInfo(table);
    const T_ST_Boss* boss = sandTables().GetSTBossInfo(info.id);
    MSG_RESP_SAND_TABLE_BOSS m{};
    if (!boss || (!request.paid && !table.attacks) || (request.paid && !pay(me, Sparks, price))) {
        me.send(m);  // nobody in it: there is no fight, and the player may do something else
        sendAttacks(me);
        return sendBoss(me);
    }
    if (!request.paid) {
        --table.attacks;
        if (table.nextAttack < now()) table.nextAttack = now() + seconds(Recharge);
    }
    TableBattle& battle = begin(me, TableBattle::WithBoss, 0);
    m.maxHP = info.maxHP;
    m.hp = info.hp;
    const Place at = placeOf(4, false);  // in the middle, where nothing covers him
    m.boss = {at.x, at.y, 0, uint16_t(boss->monster), 1, uint8_t(10 + 10 * info.id), 0, 0};
    battle.foes[1] = false;
    m.ownCount = sendLineup(me, m.own);
    Account* helper = request.helper > 0 ? me.world.find(request.helper) : nullptr;
    if (helper && table.rests[helper->userId] < now()) {
        m.friendCount = sendLineup(*helper, m.friends);
        for (size_t i = 0; i < m.friendCount; ++i) m.friends[i].y = uint16_t(m.friends[i].y + 110);
        table.rests[helper->userId] = now() + seconds(1800);
    }
    me.send(m);
    MSG_RESP_SAND_TABLE_BOSS_EX arms{};
    me.send(arms);
    sendAttacks(me);
}

void bossLeft(Account& me, const MSG_REQUEST_VALUE& m) {  // 2145
    SandTable& table = me.get<SandTable>();
    if (me.get<TableBattle>().kind != TableBattle::WithBoss) return;
    table.bossHP = std::clamp(m.value, 0, table.bossHP);
}

void sendHelpers(Account& me, const MsgHead&) {  // 2148
    MSG_RESP_SANDTABLEBOSSATTACKFRIENDINFO m{};
    // Friends first.
    std::vector<int64_t> helpers = me.get<Friends>().friends;
    for (const Written& neighbour : World::neighbours())
        if (!isIn(helpers, neighbour.userId)) helpers.push_back(neighbour.userId);
    for (int64_t userId : helpers) {
        constexpr uint32_t most = 6;
        if (m.count == most) break;
        Account* helper = me.world.find(userId);
        SandTableFriend& entry = m.friends[m.count++];
        setText(entry.name, helper->get<Profile>().name);
        entry.user = helper->userId;
        entry.power = int32_t(helper->get<Profile>().battlePower());
        entry.wait = uint32_t(secondsUntil(me.get<SandTable>().rests[helper->userId]));
    }
    me.send(m);
}

void sendHelper(Account& me, const MSG_REQUEST_STBOSSATTACK& request) {  // 2151
    Account* helper = me.world.find(request.helper);
    if (!helper) return;
    MSG_RESP_SANDTABLEINVITEFRIENDLINEUPINFO_EX extras{};
    extras.user = helper->userId;
    me.send(extras);
    MSG_RESP_SANDTABLEINVITEFRIENDLINEUPINFO m{};
    m.user = helper->userId;
    const std::array<uint8_t, 9>& lineup = homeLineup(*helper);
    for (size_t slot = 0; slot < lineup.size(); ++slot)
        if (const Hero* hero = lineup[slot] ? helper->get<Heroes>().find(lineup[slot]) : nullptr)
            m.heroes[m.heroCount++] = {hero->kind,   hero->id,          hero->exp, hero->skillExp,
                                       hero->talent, uint8_t(slot + 1), {}};
    me.send(m);
}

// --- How battles end

using Result = MSG_RESP_SAND_TABLE_BATTLE_RESULT;

// One that fits something on the table which the player can't open yet.
uint16_t keyOfGuards(Account& me) {
    uint16_t key = 71;
    for (const auto& [cell, find] : me.get<SandTable>().meetings) {
        const T_STL_Event* event =
            kindOf(cell) == Find && !find.over ? tables().GetSTLEvent(find.id) : nullptr;
        if (!event) continue;
        key = uint16_t(event->Condition_Item);
        if (!countOf(me, key)) break;
    }
    return key;
}

void winGuards(Account& me, int cell, Result& m) {
    using R = SandTableRewardResource;
    SandTable& table = me.get<SandTable>();
    Meeting& guards = table.meetings[cell];
    const auto strength = uint16_t(guards.id);
    guards.over = 1;
    guards.returns = now() + seconds(AnHour);
    m.won = 1;
    m.item = keyOfGuards(me);
    m.count = 1;
    m.resourceCount = 4;
    const auto amount = uint16_t(40 + 10 * strength);
    m.resources[0] = {R::RedInk, 0, amount};
    m.resources[1] = {R::Coins, 0, uint16_t(20 * amount)};
    m.resources[2] = {R::Dew, 0, uint16_t(10 * amount)};
    m.resources[3] = {R::Experience, 0, uint16_t(111 + 3 * strength)};
    put(me, m.item);
    earn(me, RedInk, m.resources[0].amount + habitOf(me, InkNoses));
    earn(me, Coins, m.resources[1].amount);
    earn(me, Dew, m.resources[2].amount);
    if (table.surprise < 0 && table.chest.cell != cell) table.surprise = cell;
}

void winBoss(Account& me, Result& m) {
    using R = SandTableRewardResource;
    SandTable& table = me.get<SandTable>();
    m.won = 1;
    m.item = 201;
    m.count = uint16_t(3 * table.boss);
    m.resourceCount = 2;
    m.resources[0] = {R::RedInk, 0, uint16_t(400 * table.boss)};
    m.resources[1] = {R::Coins, 0, uint16_t(9'000 * table.boss)};
    put(me, m.item, m.count);
    earn(me, RedInk, m.resources[0].amount + habitOf(me, InkNoses));
    earn(me, Coins, m.resources[1].amount);
    table.boss = 0;
}

void snatch(Account& me, const MsgHead&) {  // 2123: lightning helps
    TableBattle& battle = me.get<TableBattle>();
    SandTable& table = me.get<SandTable>();
    MSG_RESP_SAND_TABLE_BATTLE_SNATCH m{};
    const Meeting& guards = table.meetings[battle.cell];
    m.result = guards.over || kindOf(battle.cell) != Guards ||
               !pay(me, Sparks, sandTables().GetGodKillSTMosterCost(guards.id));
    if (m.result) return me.send(m);
    Result won{};
    winGuards(me, battle.cell, won);
    m.item = won.item;
    m.count = won.count;
    m.resourceCount = won.resourceCount;
    std::copy(std::begin(won.resources), std::end(won.resources), m.resources);
    me.send(m);
    sendGuards(me);
    sendSurprise(me);
    gainExperience(me, won.resources[3].amount);
}

void work(Account& me) {
    SandTable& table = me.get<SandTable>();
    const T_STL_LevelExp* level = table.nextStamina ? sandTables().GetSTLvlInfo(tableLevel(table)) : nullptr;
    if (const int more = level ? regained(table.nextStamina, Refill, level->MaxSP - table.stamina) : 0) {
        table.stamina = uint16_t(table.stamina + more);
        sendInfo(me);
    }
    if (const int more =
            table.nextAttack ? regained(table.nextAttack, Recharge, MostAttacks - table.attacks) : 0) {
        table.attacks = uint8_t(table.attacks + more);
        sendAttacks(me);
    }
}

}  // namespace

void loseAtTable(Account& me, int32_t foe) {
    TableBattle& battle = me.get<TableBattle>();
    if (const auto fallen = battle.foes.find(foe); fallen != battle.foes.end()) fallen->second = true;
}

void restAtTable(Account& me, int stamina) {
    me.get<SandTable>().stamina = uint16_t(me.get<SandTable>().stamina + stamina);
    sendInfo(me);
}

bool finishTableBattle(Account& me) {
    TableBattle& battle = me.get<TableBattle>();
    const auto kind = std::exchange(battle.kind, TableBattle::None);
    if (kind == TableBattle::None) return false;
    SandTable& table = me.get<SandTable>();
    const bool allFell =
        std::all_of(battle.foes.begin(), battle.foes.end(), [](const auto& foe) { return foe.second; });
    const bool won = kind == TableBattle::WithBoss ? table.bossHP == 0 : allFell;
    Result m{};
    m.won = won;
    m.monster = table.meetings[battle.cell].id;
    if (kind == TableBattle::WithBoss) m.kind = Result::Boss;
    if (won && kind == TableBattle::WithGuards) winGuards(me, battle.cell, m);
    if (won && kind == TableBattle::WithBoss) winBoss(me, m);
    me.send(m);
    if (kind == TableBattle::WithBoss) sendBoss(me);
    if (won && kind == TableBattle::WithGuards) {
        sendGuards(me);
        sendSurprise(me);
        gainExperience(me, m.resources[3].amount);
    }
    if (won && kind == TableBattle::WithOwner) {
        Rival& rival = table.rivals[battle.cell];
        rival.owner = me.userId;
        rival.since = rival.counted = now();
        rival.stored = 0;
        MSG_RESP_FINISHPVPFIELD taken{};
        taken.field = recordOf(me, battle.cell);
        me.send(taken);
    }
    return true;
}

void InstallSandTable() {
    inTriesLeft([](Account& me, TriesLeft& m) { m.sandTable = me.get<SandTable>().stamina > 0; });
    whenSettingOut([](Account& me) { me.get<TableBattle>().kind = TableBattle::None; });
    on(+[](Account& me, const MSG_REQUEST_SANDTABLEINFO&) {
        sendAll(me);
        sendGuests(me);
    });
    on(+[](Account& me, const MSG_REQUEST_SANDTABLEPVPFIELD&) {
        furnish(me);
        sendShared(me);
    });
    on(2103, collectShared);
    on(2107, fightOwner);
    on(2114, buyStamina);
    on(2115, goBack);
    on(2119, gather);
    on(2120, fightGuards);
    on(2123, snatch);
    on(2125, openFind);
    on(moveHero);
    on(2129, upgrade);
    on(tellOwner);
    on(trigger);
    on(2141, openChest);
    on(2143, buyGoods);
    on(2145, bossLeft);
    on(2148, sendHelpers);
    on(2150, fightBoss);
    on(2151, sendHelper);
    on(2154, upgradeShared);
    eachStep(work);
}

}  // namespace sample
