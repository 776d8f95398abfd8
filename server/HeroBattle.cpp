// Invasions by heroes. The player chooses his opponent among three, or among three stronger ones, and can
// exchange them for others.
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
constexpr uint16_t roster[] = {OldBodkin,     WispCaraway, GrannyThistle,
                               FennRushlight, Burl,        MartaRye};  // hero kinds

const DefenceTables::Limits& limits() { return tables().heroBattleLimits(); }
uint16_t mostAttempts() { return uint16_t(limits().DungenNum); }

struct Invaders {
    uint16_t attempts = mostAttempts(), cleared = 0, refreshes = FreeRefreshes;
    double nextAttempt = 0, nextRefresh = 0;
    // Where the three opponents begin, and where the three stronger ones begin, in a list that repeats
    // `roster` without end.
    uint32_t first[2] = {0, 2};
    uint8_t beaten[2] = {};        // a bit for each beaten hero: of the three, and of the stronger three
    uint16_t hero = 0, level = 0;  // the opponent who is being fought; 0: none
    uint16_t beatenHero = 0, beatenAt = 0;  // opponent whose reward waits, and the level of the battle
    std::map<uint32_t, uint32_t> times;     // best times in milliseconds, by `timeKey`
    auto fields() {
        return std::tie(attempts, cleared, refreshes, nextAttempt, nextRefresh, first[0], first[1], beaten[0],
                        beaten[1], times);
    }
    static uint32_t timeKey(uint16_t hero, uint16_t level) { return hero * 100u + level; }
    uint16_t who(bool hard, int place) const {
        return roster[(first[hard] + uint32_t(place)) % std::size(roster)];
    }
    // Returns the place of an opponent who is offered and not beaten yet; -1: there is none.
    int placeOf(bool hard, uint16_t hero) const {
        for (int place = 0; place < Offered; ++place)
            if (who(hard, place) == hero) return beaten[hard] >> place & 1 ? -1 : place;
        return -1;
    }
    HeroInvadeData three(bool hard) const {
        HeroInvadeData data{};
        for (int place = 0; place < Offered; ++place) {
            data.heroes[place] = who(hard, place);
            data.beaten[place] = beaten[hard] >> place & 1;
        }
        return data;
    }
};

void tell(Account& me) {
    const Invaders& waiting = me.get<Invaders>();
    MSG_RESP_HERO_INVADE_INFO m{};
    m.attempts = waiting.attempts;
    m.seconds = uint32_t(waiting.attempts < mostAttempts() ? secondsUntil(waiting.nextAttempt) : 0);
    m.cleared = waiting.cleared;
    m.refreshes = waiting.refreshes;
    m.refreshSeconds = uint32_t(waiting.refreshes < FreeRefreshes ? secondsUntil(waiting.nextRefresh) : 0);
    for (int hard = 0; hard < 2; ++hard) m.offers[hard] = waiting.three(hard);
    me.send(m);
}

void rest(Account& me) {
    Invaders& waiting = me.get<Invaders>();
    bool changed = regain(waiting.attempts, mostAttempts(), waiting.nextAttempt, limits().CD);
    if (waiting.refreshes < FreeRefreshes && now() >= waiting.nextRefresh) {
        waiting.refreshes = FreeRefreshes;
        changed = true;
    }
    if (changed) tell(me);
}

void begin(Account& me, const MSG_REQUEST_HERO_INVADE_START& request) {  // message 1842
    Invaders& waiting = me.get<Invaders>();
    const int lastOpen = std::min(waiting.cleared + 1, int(tables().heroBattles().size()));
    const bool isOpen = request.level >= 1 && request.level <= lastOpen;
    const bool isOffered = waiting.placeOf(::HeroBattle::isHard(request.level), request.hero) >= 0;
    MSG_RESP_HERO_INVADE_START m{.level = request.level, .hero = request.hero};
    m.refused = !waiting.attempts || !isOpen || !isOffered;
    if (!m.refused) {
        useUp(waiting.attempts, mostAttempts(), waiting.nextAttempt, limits().CD);
        defendHome(me, StateHeroInvasion);
        waiting.hero = request.hero;
        waiting.level = request.level;
    }
    me.send(m);
    tell(me);
}

void sendInvaders(Account& me) {  // message 1846
    const Invaders& waiting = me.get<Invaders>();
    MSG_RESP_HERO_INVADE_HERO m{};
    const std::shared_ptr<ServerBattle> town = me.get<Raid>().simulation;
    m.refused = !waiting.hero || !town;
    if (m.refused) return me.send(m, m.entries, m.count);
    constexpr uint16_t followers[] = {SomebodyElse, TamParcel, AuntSixpence};
    constexpr uint8_t firstHero = 201;
    const int count = 2 + (waiting.level > 6) + (waiting.level > 12);  // as in HeroInvade.xml
    Siege& siege = me.get<Siege>();
    siege.begin();
    for (int i = 0; i < count; ++i) {
        const auto id = uint8_t(firstHero + i);
        const uint16_t kind = i ? followers[i - 1] : waiting.hero;
        const auto level = uint8_t(std::min(5 * waiting.level, 100));
        m.entries[m.count++] = {.id = id,
                                .group = uint8_t(i / 2),
                                .kind = kind,
                                .level = level,
                                .skillLevel = uint8_t(1 + waiting.level / 4)};
        siege.heroes.push_back(id);
    }
    me.send(m, m.entries, m.count);
    town->await([=](GameInstanceManager& attackers) { attackers.PushInvaders(m); });
}

bool finish(Account& me, const BattleEnd& how) {
    Invaders& waiting = me.get<Invaders>();
    if (!waiting.hero) return false;
    const bool won = me.get<Siege>().isOver(), hard = ::HeroBattle::isHard(waiting.level);
    if (won) {
        for (int place = 0; place < Offered; ++place)
            if (waiting.who(hard, place) == waiting.hero) waiting.beaten[hard] |= uint8_t(1 << place);
        waiting.cleared = std::max(waiting.cleared, waiting.level);
        uint32_t& best = waiting.times[Invaders::timeKey(waiting.hero, waiting.level)];
        best = best ? std::min(best, how.milliseconds) : how.milliseconds;
        waiting.beatenHero = waiting.hero;
        waiting.beatenAt = waiting.level;
        did(me, Deed::HeroBattle);
    }
    waiting.hero = 0;
    me.send(MSG_RESP_HERO_INVADE_RESULT{{}, won});
    return true;
}

// Gives the player one of the beaten opponent's rewards, at random.
void reward(Account& me) {  // message 1849
    Invaders& waiting = me.get<Invaders>();
    MSG_RESP_HERO_INVADE_REWARD m{};
    std::vector<T_HeroBattleRewardInfo> pockets;
    const uint16_t hero = std::exchange(waiting.beatenHero, uint16_t(0));
    for (const auto& [kind, group] : tables().GetHeroBattleHeroRewardByHero(hero, waiting.beatenAt))
        pockets.insert(pockets.end(), group.rewards.begin(), group.rewards.end());
    m.refused = pockets.empty();
    if (m.refused) return me.send(m);
    int all = 0;
    for (const auto& one : pockets) all += one.chance;
    int drawn = engine::randomInt() % std::max(all, 1);
    auto found = pockets.begin();
    while (std::next(found) != pockets.end() && drawn >= found->chance) drawn -= (found++)->chance;
    m.kind = uint8_t(found->type);
    m.amount = found->amount;
    me.send(m);
    switch (E_NightReward(m.kind)) {
        case NightCoins: earn(me, Coins, m.amount); break;
        case NightRibbons: earn(me, Ribbons, m.amount); break;
        case NightThing: put(me, uint16_t(m.amount)); break;
        case NightDew:
        case NightExperience:
        case NightKeepsakes:
        case NightSparks:
        case NightHero:
        case NightHeroSoul:
        case NightThings: break;  // no invader of the tables has these
    }
    tell(me);
}

void refresh(Account& me, const MSG_REQUEST_HERO_INVADE_REFRESH& request) {  // message 1861
    using Answer = MSG_RESP_HERO_INVADE_REFRESH;
    Invaders& waiting = me.get<Invaders>();
    const bool may = request.paid ? pay(me, Sparks, limits().Refresh) : waiting.refreshes > 0;
    me.send(Answer{{}, may ? Answer::Done : Answer::Refused});
    if (!may) return;
    if (!request.paid) useUp(waiting.refreshes, FreeRefreshes, waiting.nextRefresh, FreeAgain);
    const bool hard = request.hard;
    waiting.first[hard] += Offered;
    waiting.beaten[hard] = 0;
    tell(me);
}

void sendRanks(Account& me, const MSG_REQUEST_HERO_INVADE_RANK& request) {  // message 1844
    struct Place {
        uint32_t time;
        int64_t user;
    };
    std::vector<Place> places;
    constexpr int others = 8;  // simulated players, whose times are invented
    for (int i = 0; i < others; ++i)
        places.push_back({uint32_t(34'210 + 4'130 * i + 700 * request.level),
                          FirstVillager + (request.hero + 7 * i) % World::Villagers});
    const auto& own = me.get<Invaders>().times;
    if (const auto time = own.find(Invaders::timeKey(request.hero, request.level)); time != own.end())
        places.push_back({time->second, me.userId});
    std::sort(places.begin(), places.end(), [](const Place& a, const Place& b) { return a.time < b.time; });
    MSG_RESP_HERO_INVADE_RANK m{};
    m.hero = request.hero;
    for (const Place& place : places)
        if (Account* player = me.world.find(place.user)) {
            auto& entry = m.entries[m.count++];
            entry.userId = place.user;
            setText(entry.name, player->get<Profile>().name);
            entry.milliseconds = place.time;
        }
    me.send(m);
}

void comeAgain(Account& me, int times) {
    me.get<Invaders>().attempts = uint16_t(me.get<Invaders>().attempts + times);
    tell(me);
}

}  // namespace

int invadersBeaten(Account& me) { return me.get<Invaders>().cleared; }

void InstallHeroBattle() {
    whenUsed(HeroBattleTicket, comeAgain);
    inTriesLeft([](Account& me, TriesLeft& m) { m.heroBattles = me.get<Invaders>().attempts; });
    on(1840, tell);
    onlyWhile(hasOpened<FeatureHeroBattle>, {numberOf<MSG_REQUEST_HERO_INVADE_START>});
    on(begin);
    on(sendRanks);
    on(1846, sendInvaders);
    on(1849, reward);
    on(refresh);
    onBattleEnd(finish);
    beforeNextBattle([](Account& me) { me.get<Invaders>().hero = 0; });
    eachStep(rest);
    atLogin([](Account& me) { me.get<Invaders>().hero = 0; });
    inRoleInfo([](Account& owner, MSG_RESP_ROLEINFO& m) {
        const Invaders& waiting = owner.get<Invaders>();
        for (int hard = 0; hard < 2; ++hard) m.heroInvasions[hard] = waiting.three(hard);
    });
}

}  // namespace sample
