// Invasions by heroes. The player chooses his opponent among three, or at higher levels among three stronger
// ones (`hard`), and can exchange them for others.
#include <algorithm>

#include "Classes/Battle/GameInstanceManager.h"
#include "Classes/Data/ItemKinds.h"
#include "Classes/Data/StaticDB.h"
#include "Classes/Data/UnitKinds.h"
#include "Classes/Logic/Defence/Defence.h"
#include "Classes/Logic/HeroBattle/HeroBattle.h"
#include "Classes/Net/NetCenter/DefenceMessages.h"
#include "Classes/Net/NetCenter/HeroBattleMessages.h"
#include "engine/base/Random.h"
#include "server/Bag.h"
#include "server/BattlePower.h"
#include "server/Deeds.h"
#include "server/Defenders.h"
#include "server/Feature.h"
#include "server/Raid.h"
#include "server/ServerBattle.h"
#include "server/TriesLeft.h"

namespace sample {

namespace {

constexpr int FreeAgain = 12 * Hour;  // seconds until the free refreshes are back
constexpr uint16_t FreeRefreshes = 3;
constexpr int Offered = int(std::size(HeroInvadeData().heroes));  // opponents from whom the player chooses
// All heroes who can invade. Each offer is the next three of them, beginning again after the last.
constexpr uint16_t roster[] = {OldBodkin, WispCaraway, GrannyThistle, FennRushlight, Burl, MartaRye};

const DefenceTables::Limits& limits() { return tables().heroBattleLimits(); }
uint16_t mostAttempts() { return uint16_t(limits().DungenNum); }

struct Invaders {
    uint16_t attempts = mostAttempts(), cleared = 0, refreshes = FreeRefreshes;
    // When the player gets his next attempt, and when new free refreshes, by now(). Only valid if he lacks
    // some.
    double nextAttempt = 0, nextRefresh = 0;
    // Each array has a value for the usual opponents, and then one for the stronger ones (`hard`). `first`:
    // the first opponent's place in a list that repeats `roster` without end. `beaten`: a bit for each of the
    // three opponents, which is set once he is beaten.
    uint32_t first[2] = {0, 2};
    uint8_t beaten[2] = {};
    uint16_t hero = 0, level = 0;           // the opponent who is being fought, and the level; 0: none
    uint16_t beatenHero = 0, beatenAt = 0;  // opponent whose reward waits, and the level of the battle
    std::map<uint32_t, uint32_t> times;     // best times in milliseconds, by `timeKey`
    auto fields() {
        return std::tie(attempts, cleared, refreshes, nextAttempt, nextRefresh, first[0], first[1], beaten[0],
                        beaten[1], times);
    }
    static uint32_t timeKey(uint16_t hero, uint16_t level) { return hero * 100u + level; }  // level < 100
    // `place`: of the opponent, from 0 to 2.
    uint16_t heroAt(bool hard, int place) const {
        return roster[(first[hard] + uint32_t(place)) % std::size(roster)];
    }
    bool isBeaten(bool hard, int place) const { return beaten[hard] >> place & 1; }
    // Returns the place of an opponent who is offered and not beaten yet; -1: there is none.
    int placeOf(bool hard, uint16_t hero) const {
        for (int place = 0; place < Offered; ++place)
            if (heroAt(hard, place) == hero && !isBeaten(hard, place)) return place;
        return -1;
    }
    HeroInvadeData offer(bool hard) const {
        HeroInvadeData data{};
        for (int place = 0; place < Offered; ++place) {
            data.heroes[place] = heroAt(hard, place);
            data.beaten[place] = isBeaten(hard, place);
        }
        return data;
    }
};

void sendInfo(Account& me) {  // message 1840
    const Invaders& invaders = me.get<Invaders>();
    MSG_RESP_HERO_INVADE_INFO m{};
    m.attempts = invaders.attempts;
    m.seconds = uint32_t(invaders.attempts < mostAttempts() ? secondsUntil(invaders.nextAttempt) : 0);
    m.cleared = invaders.cleared;
    m.refreshes = invaders.refreshes;
    m.refreshSeconds = uint32_t(invaders.refreshes < FreeRefreshes ? secondsUntil(invaders.nextRefresh) : 0);
    for (int hard = 0; hard < 2; ++hard) m.offers[hard] = invaders.offer(hard);
    me.send(m);
}

void regainAttempts(Account& me) {
    Invaders& invaders = me.get<Invaders>();
    bool changed = regain(invaders.attempts, mostAttempts(), invaders.nextAttempt, limits().CD);
    if (invaders.refreshes < FreeRefreshes && now() >= invaders.nextRefresh) {
        invaders.refreshes = FreeRefreshes;
        changed = true;
    }
    if (changed) sendInfo(me);
}

void begin(Account& me, const MSG_REQUEST_HERO_INVADE_START& request) {  // message 1842
    Invaders& invaders = me.get<Invaders>();
    const int lastOpen = std::min(invaders.cleared + 1, int(tables().heroBattles().size()));
    const bool isOpen = request.level >= 1 && request.level <= lastOpen;
    const bool isOffered = invaders.placeOf(::HeroBattle::isHard(request.level), request.hero) >= 0;
    MSG_RESP_HERO_INVADE_START m{.level = request.level, .hero = request.hero};
    m.refused = !invaders.attempts || !isOpen || !isOffered;
    if (!m.refused) {
        useUp(invaders.attempts, mostAttempts(), invaders.nextAttempt, limits().CD);
        defendHome(me, StateHeroInvasion);
        invaders.hero = request.hero;
        invaders.level = request.level;
    }
    me.send(m);
    sendInfo(me);
}

void sendInvaders(Account& me) {  // message 1846
    const Invaders& invaders = me.get<Invaders>();
    MSG_RESP_HERO_INVADE_HERO m{};
    const std::shared_ptr<ServerBattle> town = me.get<Raid>().simulation;
    m.refused = !invaders.hero || !town;
    if (m.refused) return me.send(m, m.entries, m.count);
    constexpr uint16_t followers[] = {SomebodyElse, TamParcel, AuntSixpence};
    constexpr uint8_t firstId = 201;                                     // id of the first invader
    const int count = 2 + (invaders.level > 6) + (invaders.level > 12);  // as in HeroInvade.xml
    Siege& siege = me.get<Siege>();
    siege.begin();
    for (int i = 0; i < count; ++i) {
        const auto id = uint8_t(firstId + i);
        const uint16_t kind = i == 0 ? invaders.hero : followers[i - 1];
        const auto level = uint8_t(std::min(5 * invaders.level, 100));
        m.entries[m.count++] = {.id = id,
                                .group = uint8_t(i / 2),
                                .kind = kind,
                                .level = level,
                                .skillLevel = uint8_t(1 + invaders.level / 4)};
        siege.heroes.push_back(id);
    }
    me.send(m, m.entries, m.count);
    town->await([=](GameInstanceManager& attackers) { attackers.PushInvaders(m); });
}

bool finish(Account& me, const BattleEnd& how) {
    Invaders& invaders = me.get<Invaders>();
    if (!invaders.hero) return false;
    const bool won = me.get<Siege>().isOver(), hard = ::HeroBattle::isHard(invaders.level);
    if (won) {
        const int place = invaders.placeOf(hard, invaders.hero);
        if (place >= 0) invaders.beaten[hard] |= uint8_t(1 << place);
        invaders.cleared = std::max(invaders.cleared, invaders.level);
        uint32_t& best = invaders.times[Invaders::timeKey(invaders.hero, invaders.level)];
        best = best ? std::min(best, how.milliseconds) : how.milliseconds;
        invaders.beatenHero = invaders.hero;
        invaders.beatenAt = invaders.level;
        did(me, Deed::HeroBattle);
    }
    invaders.hero = 0;
    me.send(MSG_RESP_HERO_INVADE_RESULT{{}, won});
    return true;
}

// Returns one of the rewards at random. `chance` is the weight of each.
const T_HeroBattleRewardInfo& draw(const std::vector<T_HeroBattleRewardInfo>& rewards) {
    int all = 0;
    for (const auto& each : rewards) all += each.chance;
    int left = engine::randomInt() % std::max(all, 1);
    for (const auto& each : rewards) {
        if (left < each.chance) return each;
        left -= each.chance;
    }
    return rewards.back();
}

// Gives the player one of the beaten opponent's rewards, at random.
void reward(Account& me) {  // message 1849
    Invaders& invaders = me.get<Invaders>();
    MSG_RESP_HERO_INVADE_REWARD m{};
    std::vector<T_HeroBattleRewardInfo> rewards;
    const uint16_t hero = std::exchange(invaders.beatenHero, uint16_t(0));
    for (const auto& [kind, group] : tables().GetHeroBattleHeroRewardByHero(hero, invaders.beatenAt))
        rewards.insert(rewards.end(), group.rewards.begin(), group.rewards.end());
    m.refused = rewards.empty();
    if (m.refused) return me.send(m);
    const T_HeroBattleRewardInfo& drawn = draw(rewards);
    m.kind = uint8_t(drawn.type);
    m.amount = drawn.amount;
    me.send(m);
    switch (E_NightReward(m.kind)) {
        case NightCoins: earn(me, Coins, m.amount); break;
        case NightRibbons: earn(me, Ribbons, m.amount); break;
        case NightThing: put(me, uint16_t(m.amount)); break;  // `amount` is the item's id
        case NightDew:
        case NightExperience:
        case NightKeepsakes:
        case NightSparks:
        case NightHero:
        case NightHeroSoul:
        case NightThings: break;  // no invader of the tables has these
    }
    sendInfo(me);
}

void refresh(Account& me, const MSG_REQUEST_HERO_INVADE_REFRESH& request) {  // message 1861
    using Answer = MSG_RESP_HERO_INVADE_REFRESH;
    Invaders& invaders = me.get<Invaders>();
    const bool allowed = request.paid ? pay(me, Sparks, limits().Refresh) : invaders.refreshes > 0;
    me.send(Answer{{}, allowed ? Answer::Done : Answer::Refused});
    if (!allowed) return;
    if (!request.paid) useUp(invaders.refreshes, FreeRefreshes, invaders.nextRefresh, FreeAgain);
    const bool hard = request.hard;
    invaders.first[hard] += Offered;
    invaders.beaten[hard] = 0;
    sendInfo(me);
}

void sendRanks(Account& me, const MSG_REQUEST_HERO_INVADE_RANK& request) {  // message 1844
    struct Place {
        uint32_t milliseconds;
        int64_t user;
    };
    std::vector<Place> places;
    constexpr int others = 8;  // simulated players; their times, in milliseconds, are invented
    for (int i = 0; i < others; ++i)
        places.push_back({.milliseconds = uint32_t(34'210 + 4'130 * i + 700 * request.level),
                          .user = FirstVillager + (request.hero + 7 * i) % World::Villagers});
    const auto& own = me.get<Invaders>().times;
    if (const auto time = own.find(Invaders::timeKey(request.hero, request.level)); time != own.end())
        places.push_back({.milliseconds = time->second, .user = me.userId});
    std::sort(places.begin(), places.end(),
              [](const Place& a, const Place& b) { return a.milliseconds < b.milliseconds; });
    MSG_RESP_HERO_INVADE_RANK m{};
    m.hero = request.hero;
    for (const Place& place : places)
        if (Account* player = me.world.find(place.user)) {
            auto& entry = m.entries[m.count++];
            entry.userId = place.user;
            setText(entry.name, player->get<Profile>().name);
            entry.milliseconds = place.milliseconds;
        }
    me.send(m);
}

void addAttempts(Account& me, int times) {
    me.get<Invaders>().attempts = uint16_t(me.get<Invaders>().attempts + times);
    sendInfo(me);
}

}  // namespace

int invadersBeaten(Account& me) { return me.get<Invaders>().cleared; }

void InstallHeroBattle() {
    whenUsed(HeroBattleTicket, addAttempts);
    inTriesLeft([](Account& me, TriesLeft& m) { m.heroBattles = me.get<Invaders>().attempts; });
    on(1840, sendInfo);
    onlyWhile(hasOpened<FeatureHeroBattle>, {numberOf<MSG_REQUEST_HERO_INVADE_START>});
    on(begin);
    on(sendRanks);
    on(1846, sendInvaders);
    on(1849, reward);
    on(refresh);
    onBattleEnd(finish);
    beforeNextBattle([](Account& me) { me.get<Invaders>().hero = 0; });
    eachStep(regainAttempts);
    atLogin([](Account& me) { me.get<Invaders>().hero = 0; });
    inRoleInfo([](Account& owner, MSG_RESP_ROLEINFO& m) {
        const Invaders& invaders = owner.get<Invaders>();
        for (int hard = 0; hard < 2; ++hard) m.heroInvasions[hard] = invaders.offer(hard);
    });
}

}  // namespace sample
