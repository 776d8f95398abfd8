// Raids as the game server follows them: it names a town, hears what is lost and robbed there, and says how
// it has ended.
#include "server/Raid.h"

#include <algorithm>

#include "Classes/Net/NetCenter/BattleMessages.h"
#include "server/Feature.h"
#include "server/Heroes.h"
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

constexpr int32_t HomeHill = 7;
constexpr uint8_t Lamp = 1;  // the main building

struct Raid {
    int64_t enemy = 0;
    uint32_t seed = 7, next = 0;  // neighbour
    bool begun = false, lampFell = false;
    int percent = 0;  // destroyed
    int32_t money = 0, crystal = 0;
    std::map<int32_t, int> theirs, ours, spells;  // lost and used: how many, or for heroes their level
    std::vector<uint8_t> sent;                    // heroes
    auto fields() {
        return std::tie(enemy, seed, next, begun, lampFell, percent, money, crystal, theirs, ours, spells,
                        sent);
    }
};

// The player who was asked for, or the next neighbour: those come first who are about as strong.
Account* choose(Account& me, int64_t userId) {
    if (userId > 0) return userId == me.userId ? nullptr : me.world.find(userId);
    const int level = me.get<Profile>().level;
    std::vector<Written> neighbours(World::neighbours().begin(), World::neighbours().end());
    std::stable_sort(neighbours.begin(), neighbours.end(), [=](const Written& a, const Written& b) {
        return std::abs(a.level - level) < std::abs(b.level - level);
    });
    return me.world.find(neighbours[me.get<Raid>().next++ % neighbours.size()].userId);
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
    Raid& raid = me.get<Raid>();
    raid.enemy = enemy->userId;
    me.send(MSG_RESP_BATTLE_OPERATION{
        {sizeof(MSG_RESP_BATTLE_OPERATION), 4602}, raid.seed++, 0, MSG_RESP_BATTLE_OPERATION::OfBase, 0});
    MSG_RESP_BATTLEBASEHERO heroes{{5, 1044}, 0, {}};
    for (const Hero& hero : enemy->get<Heroes>().crew)
        if (heroes.count < 5) heroes.heroes[heroes.count++] = hero.id;
    heroes.head.length = uint16_t(heroes.head.length + heroes.count);
    me.send(heroes);
    setText(found.name, enemy->get<Profile>().name);
    me.send(found);
    visit(me, *enemy);
}

void lose(Account& me, const Message& m) {  // 2000: ours, 2001: theirs
    enum : uint32_t { Soldier = 0, HeroFell = 1, BuildingOrSpell = 2 };
    const auto where = number<int32_t>(m, 8);
    const auto kind = number<uint32_t>(m, 12);
    const auto id = number<int32_t>(m, 16);
    const bool mine = m.id() == 2000;
    Raid& raid = me.get<Raid>();
    Account* enemy = me.world.find(raid.enemy);
    if (!enemy) return;
    auto& lost = mine ? raid.ours : raid.theirs;
    if (kind == Soldier) ++lost[id];
    if (kind == HeroFell)
        if (const Hero* hero = (mine ? me : *enemy).get<Heroes>().find(uint32_t(id))) lost[hero->kind] = 20;
    if (kind != BuildingOrSpell) return;
    if (mine) {
        raid.spells[id] = 1;
        return;
    }
    const Building* building = enemy->get<Town>().find(where);
    if (building && building->baseId == Lamp) raid.lampFell = true;
    if (const int percent = number<int8_t>(m, 20); percent >= 0)
        raid.percent = std::max(raid.percent, percent);
}

void begin(Account& me, const MsgHead&) {  // 2009
    Raid& raid = me.get<Raid>();
    raid = {.enemy = raid.enemy, .seed = raid.seed, .next = raid.next, .begun = true};
}

// What is taken there is missing there, and comes to the raider as far as he has room.
void rob(Account& me, const Message& m) {  // 2008
    Raid& raid = me.get<Raid>();
    Account* enemy = me.world.find(raid.enemy);
    const auto count = std::min(number<uint32_t>(m, 8), 32u);
    for (uint32_t i = 0; enemy && raid.begun && i < count; ++i) {
        constexpr int coinMill = 4, dewPress = 5, coinCellar = 6, dewCistern = 7, houses = 0;
        Building* from = enemy->get<Town>().find(number<int32_t>(m, 12 + 8 * i));
        if (!from) continue;
        const bool coins = isA(*from, houses, coinMill) || isA(*from, houses, coinCellar);
        const bool made = isA(*from, houses, coinMill) || isA(*from, houses, dewPress);
        if (!coins && !made && !isA(*from, houses, dewCistern)) continue;
        const Money kind = coins ? Coins : Dew;
        int32_t& there = made ? from->stored : enemy->get<Purse>()[kind];
        const int32_t amount = std::clamp(number<int32_t>(m, 16 + 8 * i), 0, std::max(there, 0));
        there -= amount;
        (coins ? raid.money : raid.crystal) += amount;
        int32_t& mine = me.get<Purse>()[kind];
        mine = std::max(mine, std::min(mine + amount, roomFor(me, kind)));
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
    const Account* enemy = me.world.find(raid.enemy);
    m.honor = enemy && raid.percent >= 50 ? enemy->begins.honor * raid.percent / 100 : 0;
    if (m.money + m.crystal > 0) me.get<Grudges>().against.push_back(raid.enemy);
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

std::string listOf(const std::map<int32_t, int>& units) {
    std::string text;
    for (auto [id, count] : units)
        text += (text.empty() ? "" : "#") + std::to_string(id) + "," + std::to_string(count);
    return text;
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
