// The course of a battle on a town: what is lost in it, and how it ends. RaidSearch.cpp finds a town,
// RaidStart.cpp starts the battle, and Loot.cpp moves what is robbed.
#include "server/Raid.h"

#include <algorithm>
#include <optional>
#include <utility>

#include "Classes/Data/SharedRules.h"
#include "Classes/Data/StaticDB.h"
#include "Classes/Logic/Racing/Racing.h"
#include "Classes/Net/NetCenter/BattleMessages.h"
#include "Classes/Net/NetCenter/GuildDomainRecords.h"
#include "server/Barracks.h"
#include "server/Deeds.h"
#include "server/Defenders.h"
#include "server/Feature.h"
#include "server/Festivals.h"
#include "server/Friends.h"
#include "server/GuildDomain.h"
#include "server/Heroes.h"
#include "server/Operations.h"
#include "server/Pets.h"
#include "server/PropRoom.h"
#include "server/RacingLadder.h"
#include "server/ServerBattle.h"
#include "server/Town.h"

namespace sample {

template Raid& Account::get();

namespace {

// The functions that modes have installed.
std::vector<void (*)(Account&)> cleanups, beginnings;
std::vector<void (*)(Account&, uint8_t)> heroLosses;
std::vector<bool (*)(Account&, const BattleEnd&)> endings;
std::vector<bool (*)(Account&)> brokenEndings;
std::vector<void (*)(Account&, const Raid&, MSG_RESP_FINISHBATTLE&)> reportParts;

// The player whose town is raided. Null for a simulated player, and in battles between guilds.
Account* raidedPlayer(Account& me) {
    const Raid& raid = me.get<Raid>();
    Account* owner = raid.ofClubs ? nullptr : me.world.find(raid.enemy);
    return !owner || isSimulated(owner->userId) ? nullptr : owner;
}

// Whether the tables have this soldier: games may report any number.
bool isKnownSoldier(uint32_t id) { return id <= UINT16_MAX && tables().GetSoldierInfo(uint16_t(id)); }

void beginAttack(Account& me) {
    if (std::exchange(me.get<Raid>().begun, true)) return;
    for (auto count : beginnings) count(me);
}

// Returns what the player would have got without a bonus of `bonus` percent. Games add the bonus to it again,
// so it is rounded up: otherwise the sum could be too small.
int32_t withoutBonus(int32_t robbed, int bonus) {
    const int64_t percent = 100 + bonus;
    return int32_t((int64_t(robbed) * 100 + percent - 1) / percent);
}

// Lets a simulated player take revenge for a raid. Real players decide for themselves.
void bearGrudge(Account& me, const Account& enemy, const Raid& raid) {
    if (isSimulated(enemy.userId) && !raid.practice && (raid.percent > 0 || raid.money + raid.crystal > 0))
        me.get<Grudges>().against.push_back(enemy.userId);
}

// The ribbons for a victory, or the negative cost of a defeat. A victory over an opponent whom the player has
// chosen himself earns none.
int32_t honorOf(Account& me, Account& enemy) {
    const Raid& raid = me.get<Raid>();
    const bool hasChosenHim = !raid.picked;
    if (raid.isWon()) return hasChosenHim ? 0 : ribbonsIn(enemy) * raid.percent / 100;
    return -honorAtStake(placeInRaces(me), me.get<Profile>().battlePower(),
                         enemy.get<Profile>().battlePower(), hasChosenHim);
}

// Ends a battle whose end was never reported, perhaps since the game was closed. The player keeps what he has
// robbed, and wins or loses ribbons as the battle was by then.
void endUnreported(Account& me) {
    Raid& raid = me.get<Raid>();
    raid.since = 0;
    raid.simulation = nullptr;
    if (std::ranges::any_of(brokenEndings, [&](auto settle) { return settle(me); })) return;
    Account* defender = raidedPlayer(me);  // has to be found before `raid.enemy` is reset
    Account* enemy = me.world.find(std::exchange(raid.enemy, 0));
    if (!std::exchange(raid.begun, false) || !enemy) return;
    bearGrudge(me, *enemy, raid);
    if (defender) reportRaid(*defender, me, raid);
    if (!raid.practice) earn(me, Ribbons, honorOf(me, *enemy));
}

// Ends the raids on this player whose raider has left, or hasn't reported the end within 15 minutes: the
// defender then gets his report.
void endLostRaids(Account& me) {
    constexpr double longest = ms(15 * Minute);
    for (auto& [userId, raider] : me.world.accounts()) {
        if (isSimulated(userId)) break;  // all accounts after this one are simulated, too
        const Raid& raid = raider->get<Raid>();
        if (raid.begun && raid.enemy == me.userId && !raid.ofClubs &&
            (isGone(*raider) || now() >= raid.since + longest))
            endUnreported(*raider);
    }
}

// Divides the experience among the heroes that were sent. Pets increase it on the Fog Road.
void shareExperience(Account& me, MSG_RESP_FINISHBATTLE& m) {
    const Raid& raid = me.get<Raid>();
    const int petsBonus = raid.dungeon >= 0 ? habitOf(me, PetsDungeonExp) : 0;  // percent
    const int lessons = m.experience * (100 + petsBonus) / 100;
    for (uint8_t id : raid.sent) {
        Hero* hero = me.get<Heroes>().find(id);
        if (m.heroCount == std::size(m.heroes) || !hero) continue;
        hero->exp += uint32_t(lessons) / uint32_t(raid.sent.size());
        m.heroes[m.heroCount] = id;
        m.heroExp[m.heroCount] = hero->exp;
        ++m.heroCount;
    }
}

// Lets the modes with reports of their own end the battle. False if it belongs to none of them.
bool finishInItsMode(Account& me, const MSG_REQUEST_FINISHBATTLE& finished) {
    const ServerBattle* simulation = me.get<Raid>().simulation.get();
    const BattleEnd how{.milliseconds = simulation ? uint32_t(simulation->sinceArrival()) : 0,
                        .gaveUp = finished.why != AttackIsOver};
    return std::ranges::any_of(endings, [&](auto finish) { return finish(me, how); });
}

// Pays for a raid, and sends its reports.
void finishRaid(Account& me, bool wasSimulated) {
    Raid& raid = me.get<Raid>();
    // `lootBonus` and `raidedPlayer` have to be called before `raid.enemy` is reset.
    const int bonus = lootBonus(me);
    Account* defender = raidedPlayer(me);
    Account* enemy = me.world.find(std::exchange(raid.enemy, 0));
    if (!raid.begun) return me.send(MSG_RESP_FINISHBATTLE{});
    if (defender) reportRaid(*defender, me, raid);

    MSG_RESP_FINISHBATTLE m{};
    m.result = raidResult(raid.percent, raid.lampFell);
    m.money = withoutBonus(raid.money, bonus);
    m.crystal = withoutBonus(raid.crystal, bonus);
    // Practice brings no experience, as it could be repeated all day.
    if (!raid.practice) m.experience = raid.lessons();
    if (!raid.practice && enemy) {
        m.honor = honorOf(me, *enemy);
        bearGrudge(me, *enemy, raid);
        if (raid.isWon()) did(me, Deed::Raid);
    }
    for (auto add : reportParts) add(me, raid, m);
    setText(m.units, lossesIn(raid));
    // Battles without a simulation have guests as heroes, whom the server doesn't know: the player's own
    // heroes get no experience.
    if (wasSimulated) shareExperience(me, m);
    raid.begun = false;
    if (wasSimulated && raid.isWon() && !raid.practice) dropFestivalItem(me);
    me.send(m);
    tellCoinsAndDew(me);
    earn(me, Ribbons, m.honor);
}

void finish(Account& me, const MSG_REQUEST_FINISHBATTLE& finished) {
    Raid& raid = me.get<Raid>();
    raid.since = 0;
    const bool wasSimulated = raid.simulation != nullptr;
    const bool hasOwnReport = finishInItsMode(me, finished);
    const bool nextRoundRuns = raid.since > 0;  // the mode may have started another round
    if (!nextRoundRuns) raid.simulation = nullptr;
    if (hasOwnReport)
        raid.begun = false;
    else
        finishRaid(me, wasSimulated);
}

// --- What games report

void landHero(Account& me, const MSG_REQUEST_VALUE& m) {
    std::vector<uint8_t>& sent = me.get<Raid>().sent;
    const Hero* hero = me.get<Heroes>().find(uint32_t(m.value));
    if (hero && !std::ranges::count(sent, hero->id)) sent.push_back(hero->id);
}

void takeLoot(Account& me, const MSG_REQUEST_GETBATTLERESOURCE& m) {
    for (const auto& entry : Message::entries(m.entries, m.count)) rob(me, int32_t(entry.id), entry.amount);
}

void runOperations(Account& me, const MSG_REQUEST_CLIENT_OPERATION& m) {
    ServerBattle* simulation = me.get<Raid>().simulation.get();
    if (!simulation) return;
    if (m.count) beginAttack(me);  // operations begin the attack, even if the game hasn't requested it
    simulation->runBatch(m);
}

// Whether the game has to report what happens in the battle, since the server doesn't simulate it.
bool isReported(Account& me) { return !me.get<Raid>().simulation; }

}  // namespace

struct Outings : RateLimit {};

// Counts a battle that the server doesn't simulate, when it is first reported. Returns false if the player
// has started more battles than he has had time for.
static bool countReported(Account& me) {
    constexpr double anOuting = 20'000;  // milliseconds
    constexpr int atOnce = 30;
    Raid& raid = me.get<Raid>();
    if (!raid.isWithinLimit) raid.isWithinLimit = me.get<Outings>().allows(anOuting, atOnce);
    return *raid.isWithinLimit;
}

bool isFighting(Account& me) {
    const Raid& raid = me.get<Raid>();
    return raid.since > 0 && (raid.simulation || countReported(me));
}

void startNextRound(Account& me) { me.get<Raid>().since = now(); }

bool takeBossReport(Account& me) {
    return !std::exchange(me.get<Raid>().bossTold, true) && countReported(me);
}

const ServerBattle* takeBossFight(Account& me) {
    Raid& raid = me.get<Raid>();
    return std::exchange(raid.bossTold, true) ? nullptr : raid.simulation.get();
}

// --- Losses

void handleOwnLoss(Account& me, const MSG_REQUEST_BATTLELOSING& m) {
    Raid& raid = me.get<Raid>();
    const auto id = int32_t(m.id);
    const bool isSoldier = m.kind == LostSoldier && isKnownSoldier(m.id);
    const Hero* hero = m.kind == LostHero ? me.get<Heroes>().find(m.id) : nullptr;
    if (isSoldier) ++raid.ours[id];
    if (hero) {
        raid.ours[hero->kind] = levelOf(*hero);
        for (auto handler : heroLosses) handler(me, hero->id);
    }
    if (raid.practice) return;
    if (raid.ofClubs) {
        // Games can't report more losses than the player has units.
        const size_t most = me.get<Heroes>().crew.size() + size_t(me.get<Barracks>().total());
        if ((isSoldier || hero) && raid.fallen.size() < most)
            raid.fallen.push_back(
                {.yard = isSoldier ? std::max(m.value, 0) : Raid::Fallen::OfHeroes, .id = id});
        return;
    }
    if (isSoldier) loseSoldier(me, m.value, uint16_t(id));
    if (hero && raid.fallenRecover) startRecovery(me, *hero);
    const bool usedUp = m.kind == UsedSpell && me.get<Spells>().use(id);
    if (usedUp) raid.spells[id] = 1;
}

void handleEnemyLoss(Account& me, const MSG_REQUEST_DEFENDERBATTLELOSING& m) {
    Raid& raid = me.get<Raid>();
    const auto id = int32_t(m.id);
    const bool isSoldier = m.kind == LostSoldier && isKnownSoldier(m.id), isHero = m.kind == LostHero;
    // While the player defends his town, his attackers are reported here, too: they belong to no building.
    if (m.kind != LostBuilding && m.value < 0) loseAttacker(me, isHero, uint16_t(id));
    if (isSoldier) ++raid.theirs[id];
    // The units that an absent player loses in a raid are missing in his town.
    const bool costs = raid.begun && !raid.practice;
    if (Account* owner = costs ? raidedPlayer(me) : nullptr; owner && !isSafe(*owner)) {
        if (isSoldier) loseAtHome(*owner, m.value, uint16_t(id));
        const Hero* guard = isHero ? owner->get<Heroes>().find(m.id) : nullptr;
        if (guard && !owner->get<Heroes>().recover.contains(guard->id)) startRecovery(*owner, *guard);
    }
    if (isHero) {
        if (const auto foe = raid.foes.find(id); foe != raid.foes.end() && foe->second) raid.foes.erase(foe);
        const auto fell = raid.fighters.find(m.id);
        if (fell != raid.fighters.end()) raid.theirs[fell->second.kind] = fell->second.level;
    }
    if (m.kind != LostBuilding) return;
    const Building* building = raid.house(m.value);
    // The Great Lamp of a player, or the parlour of a town of Grumbles.
    if (building && isA(*building, HouseKind::GreatLamp)) raid.lampFell = true;
    raid.percent = std::clamp<int>(m.percent, raid.percent, 100);
}

void loseSoldier(Account& me, int32_t yard, uint16_t soldier) {
    auto& yards = me.get<Barracks>().soldiers;
    const auto trainedIn = [=](const auto& entry) {
        const auto trained = entry.second.find(soldier);
        return trained == entry.second.end() ? 0 : trained->second;
    };
    auto from = yards.find(yard);
    if (from == yards.end()) from = std::ranges::max_element(yards, {}, trainedIn);
    if (from != yards.end() && trainedIn(*from) > 0) --from->second[soldier];
}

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

// --- Functions that modes install

void beforeNextBattle(void (*forget)(Account&)) { cleanups.push_back(forget); }
void whenBattleBegins(void (*count)(Account&)) { beginnings.push_back(count); }
void whenHeroDies(void (*handler)(Account&, uint8_t)) { heroLosses.push_back(handler); }
void onBattleEnd(bool (*finish)(Account&, const BattleEnd&)) { endings.push_back(finish); }
void onBreakOff(bool (*settle)(Account&)) { brokenEndings.push_back(settle); }
void inRaidReport(void (*add)(Account&, const Raid&, MSG_RESP_FINISHBATTLE&)) { reportParts.push_back(add); }

// --- The start

void startBattle(Account& me, RaidKind kind, std::vector<Building> houses, Fighters fighters) {
    endUnreported(me);
    for (auto forget : cleanups) forget(me);
    Raid& raid = me.get<Raid>();
    const uint32_t seed = raid.seed + 1;
    raid = {kind};
    raid.seed = seed;
    raid.since = now();
    raid.houses = std::move(houses);
    raid.fighters = std::move(fighters);
    MSG_RESP_DOMAIN_BATTLE_BUFFER help{};
    for (int32_t buff : boughtBuffs(me)) {
        help.buffs[help.count++] = uint32_t(buff);
        raid.buffs[buff] = 1;
    }
    me.send(help);
    using Operations = MSG_RESP_BATTLE_OPERATION;
    constexpr uint16_t onlyReports = 0;  // in this mode the game sends no operations
    me.send(Operations{.seed = raid.seed,
                       .mode = kind.simulated ? Operations::Synchronised : onlyReports,
                       .target = Operations::OfBase});
}

void InstallRaid() {
    whileAway(endUnreported);
    eachStep(endLostRaids);
    on(finish);
    on(handleOwnLoss);
    on(handleEnemyLoss);
    on(RequestHeroDeployed, landHero);
    on(takeLoot);
    onOperations(runOperations);
    on(RequestAttackBegins, beginAttack);
    const std::initializer_list<uint16_t> reports = {RequestHeroDeployed, numberOf<MSG_REQUEST_BATTLELOSING>,
                                                     numberOf<MSG_REQUEST_DEFENDERBATTLELOSING>,
                                                     numberOf<MSG_REQUEST_GETBATTLERESOURCE>};
    onlyWhile(isFighting, reports);
    onlyWhile(isFighting, {RequestAttackBegins});
    onlyWhile(isReported, reports);
}

}  // namespace sample
