// Raids by simulated players while the player is away, first by those whom he has raided; and the reports of
// all raids on his town.
#include <algorithm>
#include <utility>

#include "Classes/Data/SharedRules.h"
#include "server/Feature.h"
#include "server/Friends.h"
#include "server/Heroes.h"
#include "server/Mail.h"
#include "server/Raid.h"
#include "server/Rivals.h"
#include "server/Town.h"

namespace sample {

namespace {

// The current time in minutes, as `Grudges::lastMinute` stores it.
int64_t thisMinute() { return int64_t(now() / ms(Minute)); }

// Raids of which the player's game hasn't been told yet.
struct Callers {
    struct Caller {
        int64_t userId;
        double when;  // when he raided the player, as from `now()`
    };
    std::vector<Caller> untold;
    auto fields() { return std::tie(untold); }
};

void sendRaidNotice(Account& me) {
    std::vector<Callers::Caller> raids = std::exchange(me.get<Callers>().untold, {});
    MSG_RESP_BATTLEEMAILNOTICE m{};
    for (const auto& [userId, when] : raids) {
        Account* raider = me.world.find(userId);
        if (!raider || m.count == int(std::size(m.attacks))) continue;
        auto& attack = m.attacks[m.count++];
        setText(attack.name, raider->get<Profile>().name);
        attack.battlePower = int32_t(raider->get<Profile>().battlePower());
        attack.age = int32_t((now() - when) / 1'000);
    }
    if (m.count) me.send(m);
}

// Returns a simulated player of similar strength, whom the player could raid, too. Each minute it is another
// one. Null for beginners.
Account* rivalOf(Account& me, int64_t minute) {
    constexpr uint32_t worthAVisit = 2'050;  // battle power
    if (me.get<Profile>().battlePower() < worthAVisit) return nullptr;
    return me.world.find(FirstRival + minute % World::Rivals);
}

struct Mercy {
    bool raided = false;  // the player was raided, which spares him the next raid
};

// Chooses the simulated player who raids this player while he is away; null if nobody does. Protected towns
// aren't raided, and after a raid the next one is left out. `minute`: the current time in minutes.
Account* chooseRaider(Account& me, int64_t minute, int64_t minutesAway) {
    // For revenge, simulated players don't wait long. But an absence of less than two minutes may be a lost
    // connection: a pause of seconds can count as one minute.
    constexpr int64_t forRevenge = 2, forOthers = 4 * 60;  // minutes
    std::vector<int64_t>& grudges = me.get<Grudges>().against;
    const bool isProtected = now() < me.get<Town>().protectedUntil;
    if (isProtected || minutesAway < (grudges.empty() ? forOthers : forRevenge)) return nullptr;
    if (std::exchange(me.get<Mercy>().raided, false)) return nullptr;
    if (grudges.empty()) return rivalOf(me, minute);
    const int64_t robbed = grudges.front();
    std::erase(grudges, robbed);  // one revenge, however often the player has raided him
    return me.world.find(robbed);
}

// Simulates the raid. If the player's mail has exactly one report of a raid, this raid is tried from all
// sides of his town. The try with the most loot but without a victory counts, to show what towers, walls and
// protection are good for.
Fight simulateRaid(Account& simulated, Account& me, uint32_t seed) {
    Fight result = fight(simulated, me, seed);
    const auto raids = std::ranges::count_if(
        me.get<Mail>().reports, [](const auto& report) { return report.kind != report.Friendly; });
    if (raids != 1) return result;
    const auto lootWithoutVictory = [](const Fight& how) {
        int64_t sum = 0;
        for (auto [house, amount] : how.robbed) sum += amount;
        return how.percent < PercentForStar[0] ? sum : 0;
    };
    constexpr uint32_t sides = 4;  // the seed decides from which side the raiders come
    for (uint32_t side = 1; side < sides; ++side) {
        Fight other = fight(simulated, me, seed + side);
        if (lootWithoutVictory(other) > lootWithoutVictory(result)) result = std::move(other);
    }
    return result;
}

// Lets a simulated player raid the town. `when`: the time that the report shows, in milliseconds.
void raid(Account& simulated, Account& me, uint32_t seed, double when) {
    me.get<Mercy>().raided = true;
    markSeen(me, simulated.userId);
    updateRival(simulated, me);
    Fight result = simulateRaid(simulated, me, seed);
    MSG_RESP_EMAILINFO_TEMP report{};
    report.result = raidResult(result.percent, result.lampFell);
    for (auto [id, amount] : result.robbed) {
        const Building* house = me.get<Town>().find(id);
        if (!house) continue;
        const auto [kind, taken] = robHouse(me, *house, amount);
        (kind == Coins ? report.money : report.crystal) += taken;
        earn(simulated, kind, taken);
    }
    for (auto [yard, soldier] : result.fallen) loseAtHome(me, yard, soldier);
    for (uint16_t id : result.fallenHeroes)
        if (const Hero* hero = me.get<Heroes>().find(id)) startRecovery(me, *hero, when);
    report.age = int64_t(when / 1'000);
    me.get<Callers>().untold.push_back({simulated.userId, when});
    sendReport(me, simulated, report, {std::move(result.units), std::move(result.video)});
}

void raidWhileAway(Account& me) {
    const int64_t minute = thisMinute();
    const int64_t last = std::exchange(me.get<Grudges>().lastMinute, minute);
    const bool isNew = last == 0;  // a new player wasn't away
    if (isNew) return;
    const int64_t minutesAway = minute - last;
    const double middle = now() - ms(Minute) * double(minutesAway) / 2;
    if (Account* raider = chooseRaider(me, minute, minutesAway)) raid(*raider, me, uint32_t(minute), middle);
}

}  // namespace

void reportRaid(Account& owner, Account& raider, const Raid& raid) {
    if (raid.practice && !mayAsk(raider, owner)) return;
    const auto missing = [&](Money kind) {
        const auto found = raid.missing.find(kind);
        return found == raid.missing.end() ? 0 : found->second;
    };
    MSG_RESP_EMAILINFO_TEMP report{};
    if (raid.practice) report.kind = report.Friendly;
    report.result = raidResult(raid.percent, raid.lampFell);
    report.money = missing(Coins);
    report.crystal = missing(Dew);
    report.age = int64_t(now() / 1'000);
    report.video = raid.video;
    sendReport(owner, raider, report, {lossesIn(raid), {}});
    if (!raid.practice) owner.get<Callers>().untold.push_back({raider.userId, now()});
    tellCoinsAndDew(owner);
    tellNewReports(owner);
    if (owner.online) sendRaidNotice(owner);  // otherwise at his next login
}

void InstallRaidBack() {
    whileAway(raidWhileAway);
    atLogin(sendRaidNotice);
    eachStep([](Account& me) { me.get<Grudges>().lastMinute = thisMinute(); });
}

}  // namespace sample
