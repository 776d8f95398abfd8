// Battles on towns: handles reports of what is lost and robbed, and decides the result. The search for a town
// is in RaidSearch.cpp.
#include <algorithm>
#include <optional>
#include <set>
#include <utility>

#include "Classes/Data/SharedRules.h"
#include "Classes/Data/StaticDB.h"
#include "Classes/Logic/Racing/Racing.h"
#include "Classes/Net/NetCenter/BattleMessages.h"
#include "Classes/Net/NetCenter/HeroesMessages.h"
#include "engine/base/Random.h"
#include "server/Barracks.h"
#include "server/Deeds.h"
#include "server/Defenders.h"
#include "server/DungeonTowns.h"
#include "server/Feature.h"
#include "server/Festivals.h"
#include "server/Friends.h"
#include "server/GuildDomain.h"
#include "server/Heroes.h"
#include "server/Operations.h"
#include "server/Pets.h"
#include "server/PropRoom.h"
#include "server/RacingLadder.h"
#include "server/Raid.h"
#include "server/ServerBattle.h"
#include "server/Town.h"

namespace sample {

template Raid& Account::get();

namespace {

// The functions that modes have installed.
std::vector<void (*)(Account&)> memories, beginnings;
std::vector<void (*)(Account&, uint8_t)> losses;
std::vector<bool (*)(Account&, const BattleEnd&)> endings;
std::vector<bool (*)(Account&)> brokenEndings;
std::vector<void (*)(Account&, const Raid&, MSG_RESP_FINISHBATTLE&)> reportParts;

// The player whose town is raided. Null for a simulated player, and in battles between guilds.
Account* raidedPlayer(Account& me) {
    const Raid& raid = me.get<Raid>();
    Account* owner = raid.ofClubs ? nullptr : me.world.find(raid.enemy);
    return !owner || isSimulated(owner->userId) ? nullptr : owner;
}

Building* find(Raid& raid, int32_t id) {
    const auto house = std::ranges::find(raid.houses, id, &Building::id);
    return house == raid.houses.end() ? nullptr : &*house;
}

// Whether the tables have this soldier: games may report any number.
bool isSoldier(uint32_t id) { return id <= UINT16_MAX && tables().GetSoldierInfo(uint16_t(id)); }

int soldiersOf(Account& me) {
    int all = 0;
    for (const auto& [yard, soldiers] : me.get<Barracks>().soldiers)
        for (auto [soldier, count] : soldiers) all += count;
    return all;
}

void begin(Account& me) {  // message 2009
    if (std::exchange(me.get<Raid>().begun, true)) return;
    for (auto count : beginnings) count(me);
}

// The bonus on what the raider takes, in percent. Pets add to it only in players' towns, also in those of
// simulated ones.
int lootBonus(Account& me) {
    const Raid& raid = me.get<Raid>();
    int percent = raid.enemy ? habitOf(me, PetsPlunder) : 0;
    for (auto [id, times] : raid.buffs)
        if (const T_BuffInfo* buff = tables().GetBuffInfo(id)) percent += buff->ResourcesAddition;
    return percent;
}

// How much of a currency can still be robbed, after `missing` was taken: `lootShareIn` limits the share,
// whatever the raiders' games report.
int32_t stillToTake(Account& owner, Money kind, int32_t missing) {
    int64_t there = owner.get<Purse>()[kind] + missing;
    for (const Building& mill : owner.get<Town>().buildings)
        if (isA(mill, kind == Coins ? HouseKind::PennyMill : HouseKind::DewPress)) there += mill.stored;
    return int32_t(std::max<int64_t>(there * lootShareIn(owner) / 10'000 - missing, 0));
}

// What a player has lost since midnight. However many raiders come, they take a tenth of his money and half
// of his soldiers at most.
struct TakenToday {
    int64_t day = -1;
    std::map<int32_t, int32_t> amounts;  // by currency
    int32_t soldiers = 0;
    auto fields() { return std::tie(day, amounts, soldiers); }
};
TakenToday& takenToday(Account& player) {
    TakenToday& taken = player.get<TakenToday>();
    if (isNewDay(taken.day)) taken.amounts.clear(), taken.soldiers = 0;
    return taken;
}

void loseAtHome(Account& owner, int32_t yard, uint16_t soldier) {
    int32_t& fallen = takenToday(owner).soldiers;
    if (fallen >= soldiersOf(owner)) return;
    ++fallen;
    loseSoldier(owner, yard, soldier);
}

// The part of `home` that isn't the bonus of `more` percent: reports show them apart, and add them up again.
int32_t withoutBonus(int32_t home, int more) {
    const int64_t percent = 100 + more;
    return int32_t((int64_t(home) * 100 + percent - 1) / percent);
}

// Simulated players take revenge for a raid. Real players decide for themselves.
void remember(Account& me, const Account& enemy, const Raid& raid) {
    if (isSimulated(enemy.userId) && !raid.practice && (raid.percent > 0 || raid.money + raid.crystal > 0))
        me.get<Grudges>().against.push_back(enemy.userId);
}

// The ribbons for a victory, or the negative cost of a defeat. A victory over an opponent whom the player has
// chosen himself earns none.
int32_t honorOf(Account& me, Account& enemy) {
    const Raid& raid = me.get<Raid>();
    if (raid.isWon()) return raid.picked ? ribbonsIn(enemy) * raid.percent / 100 : 0;
    return -honorAtStake(placeInRaces(me), me.get<Profile>().battlePower(),
                         enemy.get<Profile>().battlePower(), !raid.picked);
}

// Ends a battle whose end was never reported, perhaps since the game was closed. The player keeps what he has
// robbed, and wins or loses ribbons as the battle was by then.
void endUnreported(Account& me) {
    Raid& raid = me.get<Raid>();
    raid.since = 0;
    raid.simulation = nullptr;
    if (std::ranges::any_of(brokenEndings, [&](auto settle) { return settle(me); })) return;
    Account* owner = raidedPlayer(me);
    Account* enemy = me.world.find(std::exchange(raid.enemy, 0));
    if (!std::exchange(raid.begun, false) || !enemy) return;
    remember(me, *enemy, raid);
    if (owner) reportRaid(*owner, me, raid);
    if (!raid.practice) earn(me, Ribbons, honorOf(me, *enemy));
}

// Ends the raids on this player whose raider has left, or hasn't reported the end within 15 minutes: the
// defender then gets his report.
void endLostRaids(Account& me) {
    constexpr double longest = ms(15 * Minute);
    for (auto& [userId, raider] : me.world.accounts()) {
        if (isSimulated(userId)) break;
        const Raid& raid = raider->get<Raid>();
        if (raid.begun && raid.enemy == me.userId && !raid.ofClubs &&
            (isGone(*raider) || now() >= raid.since + longest))
            endUnreported(*raider);
    }
}

// Divides the experience among the heroes that were sent. Pets increase it on the Fog Road.
void shareExperience(Account& me, MSG_RESP_FINISHBATTLE& m) {
    const Raid& raid = me.get<Raid>();
    const int lessons = m.experience * (100 + (raid.dungeon >= 0 ? habitOf(me, PetsDungeonExp) : 0)) / 100;
    for (uint8_t id : raid.sent) {
        Hero* fighter = me.get<Heroes>().find(id);
        if (m.heroCount == std::size(m.heroes) || !fighter) continue;
        fighter->exp += uint32_t(lessons) / uint32_t(raid.sent.size());
        m.heroes[m.heroCount] = id;
        m.heroExp[m.heroCount++] = fighter->exp;
    }
}

bool finishElsewhere(Account& me, const MSG_REQUEST_FINISHBATTLE& finished) {
    const std::shared_ptr<ServerBattle> seen = me.get<Raid>().simulation;
    const BattleEnd how{seen ? uint32_t(seen->sinceArrival()) : 0, finished.why != 0};
    return std::ranges::any_of(endings, [&](auto finish) { return finish(me, how); });
}

void finish(Account& me, const MSG_REQUEST_FINISHBATTLE& finished) {
    Raid& raid = me.get<Raid>();
    raid.since = 0;
    const bool isSeen = raid.simulation != nullptr, elsewhere = finishElsewhere(me, finished);
    if (!raid.since) raid.simulation = nullptr;  // else another round has begun
    if (elsewhere) {
        raid.begun = false;
        return;
    }
    MSG_RESP_FINISHBATTLE m{};
    const int more = lootBonus(me);
    Account* owner = raidedPlayer(me);
    Account* enemy = me.world.find(std::exchange(raid.enemy, 0));
    if (raid.practice) enemy = nullptr;
    if (!raid.begun) return me.send(m);
    if (owner) reportRaid(*owner, me, raid);
    m.result = raidResult(raid.percent, raid.lampFell);
    // No experience for practice, which could be repeated all day.
    m.experience = raid.practice ? 0 : raid.lessons();
    m.money = withoutBonus(raid.money, more);
    m.crystal = withoutBonus(raid.crystal, more);
    if (enemy) {
        m.honor = honorOf(me, *enemy);
        remember(me, *enemy, raid);
        if (raid.isWon()) did(me, Deed::Raid);
    }
    for (auto add : reportParts) add(me, raid, m);
    setText(m.units, lossesIn(raid));
    // Battles without a simulation have guests as heroes, whom the server doesn't know: the player's own
    // heroes get no experience.
    if (isSeen) shareExperience(me, m);
    raid.begun = false;
    if (raid.isWon() && isSeen && !raid.practice) dropFestivalItem(me);
    me.send(m);
    for (Money kind : {Coins, Dew}) earn(me, kind, 0);
    earn(me, Ribbons, m.honor);
}

void sendHero(Account& me, const MSG_REQUEST_VALUE& m) {  // message 2007
    std::vector<uint8_t>& sent = me.get<Raid>().sent;
    const Hero* hero = me.get<Heroes>().find(uint32_t(m.value));
    if (hero && !std::ranges::count(sent, hero->id)) sent.push_back(hero->id);
}

struct ChosenHeroes {
    std::vector<uint8_t> ids;
    auto fields() { return std::tie(ids); }
};

void chooseHeroes(Account& me, const MSG_REQUEST_PROTECTOR_LINEUP& m) {
    auto& chosen = me.get<ChosenHeroes>().ids;
    chosen.clear();
    for (int32_t id : m.heroes)
        if (me.get<Heroes>().find(uint32_t(id)) && !std::ranges::count(chosen, id))
            chosen.push_back(uint8_t(id));
}

}  // namespace

void handleOwnLoss(Account& me, const MSG_REQUEST_BATTLELOSING& m) {
    Raid& raid = me.get<Raid>();
    const auto id = int32_t(m.id);
    const Hero* hero = m.kind == LostHero ? me.get<Heroes>().find(m.id) : nullptr;
    const bool soldier = m.kind == LostSoldier && isSoldier(m.id);
    if (soldier) ++raid.ours[id];
    if (hero) raid.ours[hero->kind] = levelOf(*hero);
    for (auto handler : losses)
        if (hero) handler(me, hero->id);
    if (raid.practice) return;
    if (raid.ofClubs) {
        if ((soldier || hero) && raid.fallen.size() < me.get<Heroes>().crew.size() + size_t(soldiersOf(me)))
            raid.fallen.push_back({soldier ? m.value : -1, id});
        return;
    }
    if (soldier) loseSoldier(me, m.value, uint16_t(id));
    if (hero && raid.fallenRecover) startRecovery(me, *hero);
    if (m.kind == UsedSpell && me.get<Spells>().use(id)) raid.spells[id] = 1;
}

void handleEnemyLoss(Account& me, const MSG_REQUEST_DEFENDERBATTLELOSING& m) {
    Raid& raid = me.get<Raid>();
    const auto id = int32_t(m.id);
    const bool soldier = m.kind == LostSoldier && isSoldier(m.id);
    if (m.kind != LostBuilding && m.value < 0) loseAttacker(me, m.kind == LostHero, uint16_t(id));
    if (soldier) ++raid.theirs[id];
    // The units that an absent player loses in a raid are missing in his town.
    const bool costs = raid.begun && !raid.practice;
    if (Account* owner = costs ? raidedPlayer(me) : nullptr; owner && !isSafe(*owner)) {
        if (soldier) loseAtHome(*owner, m.value, uint16_t(id));
        const Hero* guard = m.kind == LostHero ? owner->get<Heroes>().find(m.id) : nullptr;
        if (guard && !owner->get<Heroes>().recover.contains(guard->id)) startRecovery(*owner, *guard);
    }
    if (m.kind == LostHero) {
        if (const auto foe = raid.foes.find(id); foe != raid.foes.end() && foe->second) raid.foes.erase(foe);
        const auto fell = raid.fighters.find(m.id);
        if (fell != raid.fighters.end()) raid.theirs[fell->second.kind] = fell->second.level;
    }
    if (m.kind != LostBuilding) return;
    const Building* building = find(raid, m.value);
    // The Great Lamp of a player, or the parlour of a town of Grumbles.
    if (building && isA(*building, HouseKind::GreatLamp)) raid.lampFell = true;
    raid.percent = std::clamp<int>(m.percent, raid.percent, 100);
}

// Takes money from the town, and gives it to the raider as far as his stores have space.
void rob(Account& me, int32_t house, int32_t amount) {
    Raid& raid = me.get<Raid>();
    Account* enemy = me.world.find(raid.enemy);
    Building* from = find(raid, house);
    const std::optional<Money> kind = from ? lootKindIn(*from) : std::nullopt;
    // A town that could be robbed at the start can be robbed to the end, even if its player logs in: the
    // raider's game isn't told.
    if (!kind || !raid.begun || !raid.robs() || (enemy && isSafe(*enemy) && !raid.lasts())) return;
    int32_t& missing = raid.missing[*kind];
    amount = std::clamp(amount, 0, enemy ? stillToTake(*enemy, *kind, missing) : from->stored);
    if (enemy)
        amount = robHouse(*enemy, *from, amount).second;
    else
        from->stored -= amount;
    // Money is reported in small amounts. The bonus is computed from their sum, so that no part of it is lost
    // by rounding.
    const auto found = [percent = 100 + lootBonus(me)](int64_t taken) { return taken * percent / 100; };
    const int64_t before = found(missing);
    missing += amount;
    int32_t& mine = me.get<Purse>()[*kind];
    const int32_t room = std::max(roomFor(me, *kind) - mine, 0);
    const auto home = int32_t(std::min<int64_t>(room, found(missing) - before));
    if (home > 0) spendDungeonAttempt(me);
    mine += home;
    (*kind == Coins ? raid.money : raid.crystal) += home;
}

struct Outings : RateLimit {};

static bool counts(Account& me) {
    constexpr double anOuting = 20'000;  // ms, the shortest time between the starts of two battles
    Raid& raid = me.get<Raid>();
    if (!raid.isWithinLimit) raid.isWithinLimit = me.get<Outings>().allows(anOuting, 30);
    return *raid.isWithinLimit;
}

bool takeBossReport(Account& me) { return !std::exchange(me.get<Raid>().bossTold, true) && counts(me); }

const ServerBattle* takeBossFight(Account& me) {
    Raid& raid = me.get<Raid>();
    return std::exchange(raid.bossTold, true) ? nullptr : raid.simulation.get();
}

int32_t lootShareIn(Account& town) {
    const bool poorLocks = isSimulated(town.userId) && town.get<Profile>().level <= 14;
    return poorLocks ? 2'500 : 1'000;
}

bool isSafe(Account& town) {
    const bool isEmpty = town.get<Profile>().device.empty();
    return ((town.online || isEmpty) && !isSimulated(town.userId)) || now() < town.get<Town>().protectedUntil;
}

std::vector<Building> townForRaiders(Account& owner) {
    std::vector<Building> houses = filledTown(owner);
    for (Money kind : {Coins, Dew}) {
        const int64_t all = stillToTake(owner, kind, 0),
                      left = stillToTake(owner, kind, takenToday(owner).amounts[kind]);
        for (Building& house : houses)
            if (all > 0 && lootKindIn(house) == kind) house.stored = int32_t(house.stored * left / all);
    }
    return houses;
}

void startBattle(Account& me, Account& enemy, RaidKind kind) {
    Fighters fighters;
    for (const Hero& hero : enemy.get<Heroes>().crew) fighters[hero.id] = {hero.kind, uint8_t(levelOf(hero))};
    startBattle(me, kind, enemy.get<Town>().buildings, std::move(fighters));
    me.get<Raid>().enemy = enemy.userId;
    sendPorchHeroes(me);
}

void attackTown(Account& me, Account& enemy, E_Game_State mode) {
    showTown(me, enemy);
    me.get<Raid>().simulation = std::make_shared<ServerBattle>(me, enemy, mode);
}

void attackLair(Account& me, const Lair& lair, E_Game_State mode, std::span<const uint8_t> spells) {
    me.get<Raid>().simulation = std::make_shared<ServerBattle>(me, lair, mode, spells);
}

// For battles in which heroes fight by themselves.
static void drawSeed(Account& me) { me.get<Raid>().seed = uint32_t(engine::randomInt()); }

void defendTown(Account& me, const OwnTown& town, E_Game_State mode, RaidKind kind) {
    drawSeed(me);
    startBattle(me, kind);
    me.get<Raid>().simulation = std::make_shared<ServerBattle>(me, town, mode);
}

static void maySend(Account& me, const std::vector<uint8_t>& heroes) {
    MSG_RESP_BATTLEBASEHERO m{};
    for (uint8_t id : heroes) m.heroes[m.count++] = id;
    me.get<Raid>().allowedHeroes = heroes;
    me.send(m, m.heroes, m.count);
}

std::vector<uint8_t> porchHeroes(Account& me) {
    std::vector<uint8_t> heroes;
    for (const Building& porch : me.get<Town>().buildings)
        if (isA(porch, HouseKind::HeroPorch) && me.get<Heroes>().find(uint32_t(porch.stored)))
            heroes.push_back(uint8_t(porch.stored));
    return heroes;
}

void sendPorchHeroes(Account& me) { maySend(me, porchHeroes(me)); }

void sendChosenHeroes(Account& me, Invited who) {
    std::vector<uint8_t> heroes;
    std::set<int> families;
    for (uint8_t id : me.get<ChosenHeroes>().ids) {
        const Hero* hero = me.get<Heroes>().find(id);
        const T_HeroInfo* kind = hero ? tables().GetHeroInfo(hero->kind) : nullptr;
        if (!kind || kind->UnFight || (who.race && kind->Race != who.race)) continue;
        if (families.insert(kind->Mark).second || !who.oneOfAFamily) heroes.push_back(id);
    }
    if (heroes.size() > who.atMost) heroes.resize(who.atMost);
    maySend(me, heroes);
}

bool isFighting(Account& me) { return me.get<Raid>().since > 0 && (me.get<Raid>().simulation || counts(me)); }

static bool isReported(Account& me) { return !me.get<Raid>().simulation; }

void startNextRound(Account& me) { me.get<Raid>().since = now(); }

std::string listOf(const std::map<int32_t, int>& units) {
    std::string text;
    for (auto [id, count] : units)
        text += (text.empty() ? "" : "#") + std::to_string(id) + "," + std::to_string(count);
    return text;
}

std::string lossesIn(const Raid& raid) {
    return listOf(raid.theirs) + ";" + listOf(raid.ours) + ";" + listOf(raid.spells) + ";" +
           listOf(raid.buffs);
}

void loseSoldier(Account& me, int32_t yard, uint16_t soldier) {
    auto& yards = me.get<Barracks>().soldiers;
    const auto trainedIn = [=](const auto& one) {
        const auto trained = one.second.find(soldier);
        return trained == one.second.end() ? 0 : trained->second;
    };
    auto from = yards.find(yard);
    if (from == yards.end()) from = std::ranges::max_element(yards, {}, trainedIn);
    if (from != yards.end() && trainedIn(*from) > 0) --from->second[soldier];
}

std::optional<Money> lootKindIn(const Building& house) {
    if (isA(house, HouseKind::PennyMill) || isA(house, HouseKind::CoinCellar)) return Coins;
    if (isA(house, HouseKind::DewPress) || isA(house, HouseKind::DewCistern)) return Dew;
    return std::nullopt;
}

std::pair<Money, int32_t> robHouse(Account& owner, const Building& house, int32_t amount) {
    const std::optional<Money> kind = lootKindIn(house);
    if (!kind) return {Coins, 0};
    Building* mill = owner.get<Town>().find(house.id);
    const bool makesIt = isA(house, HouseKind::PennyMill) || isA(house, HouseKind::DewPress);
    int32_t& there = makesIt && mill ? mill->stored : owner.get<Purse>()[*kind];
    amount = std::clamp(amount, 0, std::max(there, 0));
    if (!isSimulated(owner.userId)) {
        int32_t& missing = takenToday(owner).amounts[*kind];
        amount = std::min(amount, stillToTake(owner, *kind, missing));
        missing += amount;
    }
    there -= amount;
    return {*kind, amount};
}

std::vector<Goods> leftToRob(Account& me) {
    int32_t coins = 0, dew = 0;
    for (const Building& house : me.get<Raid>().houses)
        if (const std::optional<Money> kind = lootKindIn(house))
            (*kind == Coins ? coins : dew) += house.stored;
    return {{RewardMoney, 0, coins}, {RewardCrystal, 0, dew}};
}

void beforeNextBattle(void (*forget)(Account&)) { memories.push_back(forget); }
void whenBattleBegins(void (*count)(Account&)) { beginnings.push_back(count); }
void whenHeroDies(void (*handler)(Account&, uint8_t)) { losses.push_back(handler); }
void onBattleEnd(bool (*finish)(Account&, const BattleEnd&)) { endings.push_back(finish); }
void onBreakOff(bool (*settle)(Account&)) { brokenEndings.push_back(settle); }
void inRaidReport(void (*add)(Account&, const Raid&, MSG_RESP_FINISHBATTLE&)) { reportParts.push_back(add); }

void startBattle(Account& me, RaidKind kind, std::vector<Building> houses, Fighters fighters) {
    endUnreported(me);
    for (auto forget : memories) forget(me);
    Raid& raid = me.get<Raid>();
    const uint32_t last = raid.seed;
    raid = {kind};
    raid.seed = last + 1;
    raid.since = now();
    raid.houses = std::move(houses);
    raid.fighters = std::move(fighters);
    MSG_RESP_DOMAIN_BATTLE_BUFFER help{{}, {}, 0};
    for (int32_t buff : boughtBuffs(me)) {
        help.buffs[help.count++] = uint32_t(buff);
        raid.buffs[buff] = 1;
    }
    me.send(help);
    using Operations = MSG_RESP_BATTLE_OPERATION;
    me.send(Operations{
        {}, raid.seed, kind.isSeen ? Operations::Synchronised : uint16_t(0), Operations::OfBase, 0});
}

void startWatchedBattle(Account& me) {
    drawSeed(me);
    startBattle(me, {.isSeen = false});
}

void attackTown(Account& me, const DungeonTown& town, E_Game_State mode) {
    me.get<Raid>().simulation = std::make_shared<ServerBattle>(me, town, mode);
}

void startBattle(Account& me, const DungeonTown& town, RaidKind kind) {
    std::vector<Building> houses;
    for (const DungeonTown::House& house : town.houses)
        houses.push_back({0, house.stored, house.x, house.y, house.id, house.kind, int8_t(house.level)});
    Fighters fighters;
    for (const DungeonTown::Hero& hero : town.heroes) fighters[hero.id] = {hero.kind, hero.level};
    startBattle(me, kind, std::move(houses), std::move(fighters));
}

void InstallRaid() {
    whileAway(endUnreported);
    eachStep(endLostRaids);
    on(finish);
    on(handleOwnLoss);
    on(handleEnemyLoss);
    on(2007, sendHero);
    on(+[](Account& me, const MSG_REQUEST_GETBATTLERESOURCE& m) {
        for (const auto& robbed : Message::entries(m.entries, m.count))
            rob(me, int32_t(robbed.id), robbed.amount);
    });
    onOperations([](Account& me, const MSG_REQUEST_CLIENT_OPERATION& m) {
        const auto again = me.get<Raid>().simulation;
        if (!again) return;
        if (m.count) begin(me);  // an operation begins the battle, even without message 2009
        again->runBatch(m);
    });
    on(2009, begin);
    on(chooseHeroes);
    onlyWhile(isFighting, {numberOf<MSG_REQUEST_BATTLELOSING>, numberOf<MSG_REQUEST_DEFENDERBATTLELOSING>,
                           2007, numberOf<MSG_REQUEST_GETBATTLERESOURCE>, 2009});
    onlyWhile(isReported,
              {2007, numberOf<MSG_REQUEST_BATTLELOSING>, numberOf<MSG_REQUEST_DEFENDERBATTLELOSING>,
               numberOf<MSG_REQUEST_GETBATTLERESOURCE>});
}

}  // namespace sample
