// The course of a battle on a town: what is lost in it, and how it ends. RaidSearch.cpp finds a town,
// RaidStart.cpp starts the battle, and Loot.cpp moves what is robbed.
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
bool isSoldier(uint32_t id) { return id <= UINT16_MAX && tables().GetSoldierInfo(uint16_t(id)); }

void begin(Account& me) {
    if (std::exchange(me.get<Raid>().begun, true)) return;
    for (auto count : beginnings) count(me);
}

// The part of `home` that isn't the bonus of `more` percent: reports show them apart, and add them up again.
int32_t withoutBonus(int32_t home, int more) {
    const int64_t percent = 100 + more;
    return int32_t((int64_t(home) * 100 + percent - 1) / percent);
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
    bearGrudge(me, *enemy, raid);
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

// Lets the modes with reports of their own end the battle. False if it belongs to none of them.
bool finishElsewhere(Account& me, const MSG_REQUEST_FINISHBATTLE& finished) {
    const std::shared_ptr<ServerBattle> seen = me.get<Raid>().simulation;
    const BattleEnd how{seen ? uint32_t(seen->sinceArrival()) : 0, finished.why != 0};
    return std::ranges::any_of(endings, [&](auto finish) { return finish(me, how); });
}

// Pays for a raid, and sends its reports.
void finishRaid(Account& me, bool wasSimulated) {
    Raid& raid = me.get<Raid>();
    const int bonus = lootBonus(me);  // computed before `raid.enemy` is reset, as is `defender`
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
    for (Money kind : {Coins, Dew}) earn(me, kind, 0);  // sends what he has now
    earn(me, Ribbons, m.honor);
}

void finish(Account& me, const MSG_REQUEST_FINISHBATTLE& finished) {
    Raid& raid = me.get<Raid>();
    raid.since = 0;
    const bool wasSimulated = raid.simulation != nullptr;
    const bool hasOwnReport = finishElsewhere(me, finished);
    const bool nextRoundRuns = raid.since > 0;
    if (!nextRoundRuns) raid.simulation = nullptr;
    if (hasOwnReport)
        raid.begun = false;
    else
        finishRaid(me, wasSimulated);
}

void sendHero(Account& me, const MSG_REQUEST_VALUE& m) {
    std::vector<uint8_t>& sent = me.get<Raid>().sent;
    const Hero* hero = me.get<Heroes>().find(uint32_t(m.value));
    if (hero && !std::ranges::count(sent, hero->id)) sent.push_back(hero->id);
}

}  // namespace

void handleOwnLoss(Account& me, const MSG_REQUEST_BATTLELOSING& m) {
    Raid& raid = me.get<Raid>();
    const auto id = int32_t(m.id);
    const Hero* hero = m.kind == LostHero ? me.get<Heroes>().find(m.id) : nullptr;
    const bool soldier = m.kind == LostSoldier && isSoldier(m.id);
    if (soldier) ++raid.ours[id];
    if (hero) {
        raid.ours[hero->kind] = levelOf(*hero);
        for (auto handler : heroLosses) handler(me, hero->id);
    }
    if (raid.practice) return;
    if (raid.ofClubs) {
        if ((soldier || hero) &&
            raid.fallen.size() < me.get<Heroes>().crew.size() + size_t(me.get<Barracks>().total()))
            raid.fallen.push_back({.yard = soldier ? m.value : -1, .id = id});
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
    // While the player defends his town, his attackers are reported here, too: they belong to no building.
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
    const Building* building = raid.house(m.value);
    // The Great Lamp of a player, or the parlour of a town of Grumbles.
    if (building && isA(*building, HouseKind::GreatLamp)) raid.lampFell = true;
    raid.percent = std::clamp<int>(m.percent, raid.percent, 100);
}

struct Outings : RateLimit {};

static bool counts(Account& me) {
    constexpr double anOuting = 20'000;  // ms; `RateLimit` allows 30 battles at once, then one in this time
    Raid& raid = me.get<Raid>();
    if (!raid.isWithinLimit) raid.isWithinLimit = me.get<Outings>().allows(anOuting, 30);
    return *raid.isWithinLimit;
}

bool takeBossReport(Account& me) { return !std::exchange(me.get<Raid>().bossTold, true) && counts(me); }

const ServerBattle* takeBossFight(Account& me) {
    Raid& raid = me.get<Raid>();
    return std::exchange(raid.bossTold, true) ? nullptr : raid.simulation.get();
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

void beforeNextBattle(void (*forget)(Account&)) { cleanups.push_back(forget); }
void whenBattleBegins(void (*count)(Account&)) { beginnings.push_back(count); }
void whenHeroDies(void (*handler)(Account&, uint8_t)) { heroLosses.push_back(handler); }
void onBattleEnd(bool (*finish)(Account&, const BattleEnd&)) { endings.push_back(finish); }
void onBreakOff(bool (*settle)(Account&)) { brokenEndings.push_back(settle); }
void inRaidReport(void (*add)(Account&, const Raid&, MSG_RESP_FINISHBATTLE&)) { reportParts.push_back(add); }

void startBattle(Account& me, RaidKind kind, std::vector<Building> houses, Fighters fighters) {
    endUnreported(me);
    for (auto forget : cleanups) forget(me);
    Raid& raid = me.get<Raid>();
    const uint32_t last = raid.seed;
    raid = {kind};
    raid.seed = last + 1;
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
    me.send(Operations{.seed = raid.seed,
                       .mode = kind.simulated ? Operations::Synchronised : uint16_t(0),
                       .target = Operations::OfBase});
}

void InstallRaid() {
    whileAway(endUnreported);
    eachStep(endLostRaids);
    on(finish);
    on(handleOwnLoss);
    on(handleEnemyLoss);
    on(RequestHeroDeployed, sendHero);
    on(+[](Account& me, const MSG_REQUEST_GETBATTLERESOURCE& m) {
        for (const auto& robbed : Message::entries(m.entries, m.count))
            rob(me, int32_t(robbed.id), robbed.amount);
    });
    onOperations([](Account& me, const MSG_REQUEST_CLIENT_OPERATION& m) {
        const auto again = me.get<Raid>().simulation;
        if (!again) return;
        if (m.count) begin(me);  // an operation begins the battle, even without its request
        again->runBatch(m);
    });
    on(RequestAttackBegins, begin);
    const std::initializer_list<uint16_t> reports = {RequestHeroDeployed, numberOf<MSG_REQUEST_BATTLELOSING>,
                                                     numberOf<MSG_REQUEST_DEFENDERBATTLELOSING>,
                                                     numberOf<MSG_REQUEST_GETBATTLERESOURCE>};
    onlyWhile(isFighting, reports);
    onlyWhile(isFighting, {RequestAttackBegins});
    onlyWhile(isReported, reports);
}

}  // namespace sample
