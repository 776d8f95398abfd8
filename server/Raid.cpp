// Raids as the game server follows them: it names a town, hears what is lost and robbed there, and says how
// it has ended.
#include <algorithm>

#include "Classes/Net/NetCenter/BattleMessages.h"
#include "server/Feature.h"
#include "server/Heroes.h"
#include "server/Raid.h"
#include "server/Records.h"
#include "server/Town.h"

namespace sample {

namespace {

struct MSG_RESP_BATTLEPLAYER {  // 1018
    MsgHead head;
    uint8_t result, spare[23];
    uint32_t reportId;
    char name[32];
};
struct MSG_RESP_SCENESKIN {  // 3701
    MsgHead head;
    int32_t map;
    int64_t userId;
};

constexpr int32_t StoreRoom = 270'000, MostRibbons = 50, HomeHill = 7;
constexpr uint8_t Lamp = 1;  // the main building
constexpr size_t Neighbours = 4;

std::string listOf(const std::map<int32_t, int>& units) {
    std::string text;
    for (auto [id, count] : units)
        text += (text.empty() ? "" : "#") + std::to_string(id) + "," + std::to_string(count);
    return text;
}

// The player who was asked for, or whoever is next.
Account* choose(Account& me, int64_t userId) {
    if (userId > 0) return userId == me.userId ? nullptr : me.world.find(userId);
    return me.world.find(FirstNeighbour + int64_t(me.get<Raid>().next++ % Neighbours));
}

void visit(Account& me, Account& owner) {
    me.send(MSG_RESP_SCENESKIN{{sizeof(MSG_RESP_SCENESKIN), 3701}, HomeHill, owner.userId});
    sendTown(owner, me);
}

void look(Account& me, const Message& m) {  // 1015
    if (Account* owner = choose(me, number<int64_t>(m, 8))) visit(me, *owner);
}

void setOut(Account& me, const Message& m) {  // 1017
    Account* enemy = choose(me, number<int64_t>(m, 16));
    MSG_RESP_BATTLEPLAYER found{{sizeof found, 1018}, uint8_t(enemy ? 0 : 1), {}, 0, {}};
    if (!enemy) return me.send(found);
    std::map<uint32_t, uint16_t> fighters;
    for (const Hero& hero : enemy->get<Heroes>().crew) fighters[hero.id] = hero.kind;
    setOutTo(me, enemy->get<Town>().buildings, std::move(fighters));
    me.send(MSG_RESP_BATTLEBASEHERO{{10, 1044}, 5, {1, 2, 3, 4, 5}});
    setText(found.name, enemy->get<Profile>().name);
    me.send(found);
    visit(me, *enemy);
}

const Building* find(const Raid& raid, int32_t id) {
    const auto house =
        std::find_if(raid.houses.begin(), raid.houses.end(), [=](const Building& b) { return b.id == id; });
    return house == raid.houses.end() ? nullptr : &*house;
}

void lose(Account& me, const Message& m) {  // 2000: ours, 2001: theirs
    enum : uint32_t { Soldier = 0, HeroFell = 1, BuildingOrSpell = 2 };
    const auto where = number<int32_t>(m, 8);
    const auto kind = number<uint32_t>(m, 12);
    const auto id = number<int32_t>(m, 16);
    const bool mine = m.id() == 2000;
    Raid& raid = me.get<Raid>();
    auto& lost = mine ? raid.ours : raid.theirs;
    if (kind == Soldier) ++lost[id];
    if (kind == HeroFell && !mine && raid.fighters.contains(uint32_t(id)))
        lost[raid.fighters[uint32_t(id)]] = 20;
    if (const Hero* hero = kind == HeroFell && mine ? me.get<Heroes>().find(uint32_t(id)) : nullptr)
        lost[hero->kind] = 20;
    if (kind != BuildingOrSpell) return;
    if (mine) {
        raid.spells[id] = 1;
        return;
    }
    const Building* building = find(raid, where);
    if (building && building->baseId == Lamp) raid.lampFell = true;
    if (const int percent = number<int8_t>(m, 20); percent >= 0)
        raid.percent = std::max(raid.percent, percent);
}

void begin(Account& me, const MsgHead&) {  // 2009
    Raid& raid = me.get<Raid>();
    raid.begun = true;
}

void rob(Account& me, const Message& m) {  // 2008
    Raid& raid = me.get<Raid>();
    const auto count = std::min(number<uint32_t>(m, 8), 32u);
    for (uint32_t i = 0; i < count; ++i) {
        const Building* from = find(raid, number<int32_t>(m, 12 + 8 * i));
        const auto amount = number<int32_t>(m, 16 + 8 * i);
        if (!from || amount < 0) continue;
        const bool coins = from->baseId % 2 == 0;  // mills and their stores
        (coins ? raid.money : raid.crystal) += amount;
        int32_t& purse = me.get<Purse>()[coins ? Coins : Dew];
        purse = std::max(purse, std::min(purse + amount, StoreRoom));
    }
}

void finish(Account& me, const MsgHead&) {  // 1019
    Raid& raid = me.get<Raid>();
    MSG_RESP_FINISHBATTLE m{};
    m.head = {sizeof m, 1020};
    if (!raid.begun) return me.send(m);
    m.result = uint8_t(raid.percent | (raid.lampFell ? 0x80 : 0));
    m.experience = raid.percent * 20;
    m.money = raid.money;
    m.crystal = raid.crystal;
    m.honor = raid.percent >= 50 ? MostRibbons * raid.percent / 100 : 0;
    if (raid.dungeon >= 0) finishDungeon(me, raid, m);
    setText(m.units, listOf(raid.theirs) + ";" + listOf(raid.ours) + ";" + listOf(raid.spells) + ";");
    for (uint8_t id : raid.sent) {
        Hero* fighter = me.get<Heroes>().find(id);
        if (m.heroCount == std::size(m.heroes) || !fighter) continue;
        fighter->exp += uint32_t(m.experience) / uint32_t(raid.sent.size());
        m.heroes[m.heroCount] = id;
        m.heroExp[m.heroCount++] = fighter->exp;
    }
    raid.begun = false;
    me.send(m);
    for (Money kind : {Coins, Dew}) earn(me, kind, 0);
    earn(me, Ribbons, m.honor);
}

}  // namespace

void setOutTo(Account& me, std::vector<Building> houses, std::map<uint32_t, uint16_t> fighters) {
    Raid& raid = me.get<Raid>();
    raid = {.seed = raid.seed + 1,
            .next = raid.next,
            .houses = std::move(houses),
            .fighters = std::move(fighters)};
    me.send(MSG_RESP_BATTLE_OPERATION{
        {sizeof(MSG_RESP_BATTLE_OPERATION), 4602}, raid.seed, 0, MSG_RESP_BATTLE_OPERATION::OfBase, 0});
}

void InstallRaid() {
    on(1015, look);
    on(1017, setOut);
    on(1019, finish);
    on(2000, lose);
    on(2001, lose);
    on(
        2007, +[](Account& me, const Message& m) { me.get<Raid>().sent.push_back(number<uint8_t>(m, 8)); });
    on(2008, rob);
    on(2009, begin);
}

}  // namespace sample
