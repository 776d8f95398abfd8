// Nights on which Grumbles attack the player's town: the attackers, the result, and the loot.
#include <algorithm>

#include "Classes/Battle/GameInstanceManager.h"
#include "Classes/Data/ItemKinds.h"
#include "Classes/Data/RewardKinds.h"
#include "Classes/Data/StaticDB.h"
#include "Classes/Data/UnitKinds.h"
#include "Classes/Logic/Defence/Defence.h"
#include "Classes/Logic/Player/Player_Power.h"
#include "Classes/Net/NetCenter/DefenceMessages.h"
#include "server/Bag.h"
#include "server/BattlePower.h"
#include "server/Deeds.h"
#include "server/Defenders.h"
#include "server/Feature.h"
#include "server/Mail.h"
#include "server/Pets.h"
#include "server/Raid.h"
#include "server/ServerBattle.h"
#include "server/TriesLeft.h"

namespace sample {

namespace {

constexpr int NightsALevel = Defence::NightsALevel;
bool endsLevel(int night) { return night % NightsALevel == 0; }

const DefenceTables::Limits& limits() { return tables().defensiveBattleLimits(); }
uint16_t mostAttempts() { return uint16_t(limits().DungenNum); }

// Accounts that start at `GrownLevel` have already won the first `NightsOfGrown` nights.
constexpr int GrownLevel = 10, NightsOfGrown = 7;

struct Hedge {
    explicit Hedge(Account& owner)
        : cleared(uint16_t(owner.begins.level >= GrownLevel ? NightsOfGrown : 0)) {}
    uint16_t cleared;  // the highest night that was won
    uint16_t attempts = mostAttempts();
    double nextAttempt = 0;  // when one more attempt returns, by now(); only valid if attempts are missing
    // The night that is being fought; after a victory the next one of the same level, which costs no attempt;
    // 0: none.
    uint16_t battle = 0;
    uint16_t box = 0;                    // the night whose box can be opened; 0: none
    std::map<uint16_t, uint32_t> times;  // best time by night, in milliseconds
    auto fields() { return std::tie(cleared, attempts, nextAttempt, battle, times); }
};

void tellAttempts(Account& me) {
    const Hedge& hedge = me.get<Hedge>();
    MSG_RESP_INSTANCE_INFO m{};
    m.seconds = uint32_t(hedge.attempts < mostAttempts() ? secondsUntil(hedge.nextAttempt) : 0);
    m.attempts = hedge.attempts;
    m.cleared = hedge.cleared;
    me.send(m);
}

bool useAttempt(Account& me) {
    Hedge& hedge = me.get<Hedge>();
    if (!hedge.attempts) return false;
    useUp(hedge.attempts, mostAttempts(), hedge.nextAttempt, limits().CD);
    tellAttempts(me);
    return true;
}

void regainAttempts(Account& me) {
    Hedge& hedge = me.get<Hedge>();
    if (regain(hedge.attempts, mostAttempts(), hedge.nextAttempt, limits().CD)) tellAttempts(me);
}

void addAttempts(Account& me, int count) {
    me.get<Hedge>().attempts = uint16_t(me.get<Hedge>().attempts + count);
    tellAttempts(me);
}

bool mayFight(const Hedge& hedge, int night) {
    return night >= 1 && night <= limits().MaxBattleID && night <= hedge.cleared + 1;
}

void begin(Account& me, const MSG_REQUEST_INSTANCE& request) {  // message 1852
    const bool may = mayFight(me.get<Hedge>(), request.battle) && useAttempt(me);
    if (may) {
        defendHome(me, StateDefence);
        me.get<Hedge>().battle = request.battle;
    }
    me.send(MSG_RESP_INSTANCE_START{{}, !may});
}

// --- The attackers

// Returns the heroes of a night: small Grumbles; in the last night of a level the last hero is a large one.
std::vector<MSG_RESP_INSTANCE_HERO> leadersOf(int night) {
    constexpr uint8_t firstId = 201;
    const int lastWave = night / 15;
    std::vector<MSG_RESP_INSTANCE_HERO> heroes;
    for (int wave = 0; wave <= lastWave; ++wave) {
        const bool isLarge = wave == lastWave && endsLevel(night);
        const uint16_t kind = isLarge ? LargeGrumbles[lastWave]
                                      : SmallGrumbles[size_t(night + wave) % std::size(SmallGrumbles)];
        const auto level = uint8_t(isLarge ? night / 2 : std::min(1 + 2 * night, 100));
        heroes.push_back(
            {.wave = uint8_t(wave),
             .continues = wave > 0,
             .count = 1,
             .entries = {{.kind = kind, .skillLevel = 1, .level = level, .id = uint8_t(firstId + wave)}}});
    }
    return heroes;
}

// Returns the soldiers of a night, by wave. None of them shoot: the last of them would stay out of the
// defenders' sight until the night ends.
std::vector<MSG_RESP_INSTANCE_SOLDIER> soldiersOf(int night) {
    const int waves = 1 + night / 10;
    const auto panheads = uint16_t(3 + night % 10), rams = uint16_t(night / 2 % 8);
    const auto level = uint8_t(std::min(1 + night / 5, 10));
    std::vector<MSG_RESP_INSTANCE_SOLDIER> soldiers;
    for (int wave = 0; wave < waves; ++wave)
        soldiers.push_back({.wave = uint8_t(wave),
                            .more = wave + 1 < waves,
                            .count = uint8_t(rams ? 2 : 1),
                            .entries = {{.kind = Panhead, .level = level, .count = panheads},
                                        {.kind = RamTeam, .level = level, .count = rams}}});
    return soldiers;
}

void sendAttackers(Account& me, const MSG_REQUEST_INSTANCE& request) {  // message 1830
    const Hedge& hedge = me.get<Hedge>();
    const std::shared_ptr<ServerBattle> town = me.get<Raid>().simulation;
    // `hedge.battle` is the night for which `begin` took an attempt, or a later one of the same run, which is
    // free.
    if (!hedge.battle || request.battle != hedge.battle || !town) return;
    tellAttempts(me);
    Siege& siege = me.get<Siege>();
    siege.begin();
    std::vector<MSG_RESP_INSTANCE_HERO> heroes = leadersOf(request.battle);
    for (auto& m : heroes) {
        siege.heroes.push_back(m.entries[0].id);
        me.send(m, m.entries, m.count);
    }
    std::vector<MSG_RESP_INSTANCE_SOLDIER> soldiers = soldiersOf(request.battle);
    for (auto& m : soldiers) {
        for (const auto& group : Message::entries(m.entries, m.count)) siege.soldiers += group.count;
        me.send(m, m.entries, m.count);
    }
    town->await([=](GameInstanceManager& attackers) {
        for (const auto& m : heroes) attackers.PushGameHero(m);
        for (const auto& m : soldiers) attackers.PushGameSoldier(m);
    });
}

// --- The result

bool finish(Account& me, const BattleEnd& how) {
    Hedge& hedge = me.get<Hedge>();
    if (!hedge.battle) return false;
    const uint16_t night = hedge.battle;
    MSG_RESP_INSTANCE_STATUS m{};
    const Siege& siege = me.get<Siege>();
    m.won = siege.came && siege.heroes.empty();  // soldiers may be left
    m.box = m.won;
    hedge.box = m.won ? night : 0;
    const bool goesOn = m.won && !endsLevel(night);
    hedge.battle = goesOn ? uint16_t(night + 1) : uint16_t(0);
    if (goesOn) startNextRound(me);
    me.get<Siege>() = {};
    if (m.won) {
        hedge.cleared = std::max(hedge.cleared, night);
        uint32_t& best = hedge.times[night];
        best = best ? std::min(best, how.milliseconds) : how.milliseconds;
        did(me, Deed::Night);
        tellAttempts(me);  // it may have opened the next level
    }
    me.send(m);
    return true;
}

// Returns the loot of one kind for a whole level of nights, as the client shows it.
int32_t lootOf(int night, E_NightReward kind) {
    int32_t sum = 0;
    for (const Goods& loot : Defence::rewards(Defence::firstNightOf(night)))
        if (loot.type == kind) sum += loot.amount;
    return sum;
}

void pay(Account& me, E_NightReward kind, int32_t amount, std::span<const uint8_t> heroes) {
    switch (kind) {
        case NightCoins: return earn(me, Coins, amount);
        case NightDew: return earn(me, Dew, amount);
        case NightExperience: return teach(me, heroes, amount * (100 + habitOf(me, PetsBattleExp)) / 100);
        case NightKeepsakes: return earn(me, Keepsakes, amount);
        case NightThings:  // see `giveItems`
        case NightSparks:
        case NightRibbons:
        case NightHero:
        case NightThing:
        case NightHeroSoul: return;  // only invaders have these
    }
}

void giveItems(Account& me, int night) {
    for (const Goods& loot : Defence::rewards(Defence::firstNightOf(night)))
        if (loot.type == NightThings) put(me, uint16_t(loot.id), loot.amount);
}

// The last night of a level pays its keepsakes, coins and items. The nights before share its dew and hero
// experience.
void openBox(Account& me) {  // message 1835
    const int night = std::exchange(me.get<Hedge>().box, uint16_t(0));
    if (!night) return;
    E_NightReward first = NightDew, second = NightExperience;
    int sharedBy = NightsALevel - 1;
    if (endsLevel(night)) {
        first = NightKeepsakes;
        second = NightCoins;
        sharedBy = 1;
    }
    MSG_RESP_INSTANCE_REWARD m{};
    m.kind = uint16_t(first);
    m.amount = lootOf(night, first) / sharedBy;
    m.kind2 = uint16_t(second);
    m.amount2 = lootOf(night, second) / sharedBy;
    const std::vector<uint8_t> guards = porchHeroes(me);
    pay(me, first, m.amount, guards);
    pay(me, second, m.amount2, guards);
    if (endsLevel(night)) giveItems(me, night);
    me.send(m);
}

void sweep(Account& me, const MSG_REQUEST_INSTANCE_CLEAN& request) {  // message 1856
    const int last = Defence::firstNightOf(request.battle) + NightsALevel - 1;
    MSG_RESP_INSTANCE_CLEAN m{};
    m.refused = !request.battle || last > me.get<Hedge>().cleared || !useAttempt(me);
    if (m.refused) return me.send(m);
    m.battle = request.battle;
    auto* reward = m.rewards;
    for (E_NightReward kind : {NightCoins, NightDew, NightExperience, NightKeepsakes}) {
        const int32_t amount = lootOf(last, kind);
        *reward++ = {.kind = uint16_t(kind), .amount = amount};
        pay(me, kind, amount, Message::entries(request.heroes, request.count));
    }
    giveItems(me, last);
    me.send(m);
}

// --- Ranks, and a letter for newcomers

// Villagers fill the ranking: the first has won all nights, each of the others two less. Their times are
// invented. The player himself is only in the ranking by nights.
void sendRanks(Account& me, const MSG_REQUEST_INSTANCE_RANK& request) {  // message 1838
    using Ranking = MSG_RESP_INSTANCE_RANK;
    Ranking m{};
    m.battle = request.battle;
    m.type = request.type;
    const bool byNights = request.type == Ranking::Best;
    // `time`: milliseconds for `night`.
    const auto add = [&](Account& player, int32_t night, uint32_t time) {
        auto& entry = m.entries[m.count++];
        setText(entry.name, player.get<Profile>().name);
        entry.userId = player.userId;
        entry.value = byNights ? night : int32_t(time);
        entry.milliseconds = time;
    };
    const Hedge& own = me.get<Hedge>();
    bool isPlaced = !byNights || !own.cleared;
    for (int i = 0; i < Ranking::EntriesAPage - 1; ++i) {  // one entry is left for the player
        const int night = limits().MaxBattleID - 2 * i;
        Account* villager = me.world.find(FirstVillager + i);
        if (!villager || night < 1) break;
        if (!isPlaced && own.cleared >= night) {
            isPlaced = true;
            constexpr uint32_t unknownTime = 60'000;
            const auto time = own.times.find(own.cleared);
            add(me, own.cleared, time == own.times.end() ? unknownTime : time->second);
        }
        if (byNights || night >= request.battle) add(*villager, night, uint32_t(41'300 + 3'700 * i));
    }
    me.send(m);
}

// Newcomers are sent a letter about the nights, once their battle power is enough for the first one.
struct Warning {
    bool sent = false;
};
void warn(Account& me) {
    const int32_t enough = Player_Power::GetFeatureOpenBattlePower(FeatureDefensiveBattle);
    const bool isNew = me.begins.level == 1 && !me.get<Hedge>().cleared;
    if (!isNew || int64_t(me.get<Profile>().battlePower()) < enough) return;
    if (std::exchange(me.get<Warning>().sent, true)) return;
    sendParcels(me, "There is grumbling behind your hedge. The post by the wood tells more. — Granny Thistle",
                {{RewardItem, DefenceTicket, 1}});
}

}  // namespace

int nightsHeld(Account& me) { return me.get<Hedge>().cleared; }

void InstallDefence() {
    whenUsed(DefenceTicket, addAttempts);
    inTriesLeft([](Account& me, TriesLeft& m) { m.defence = me.get<Hedge>().attempts; });
    on(1830, sendAttackers);
    on(1835, openBox);
    on(sendRanks);
    onlyWhile(hasOpened<FeatureDefensiveBattle>, {1852});
    on(1852, begin);
    on(sweep);
    onBattleEnd(finish);
    beforeNextBattle([](Account& me) { me.get<Hedge>().battle = 0; });
    eachStep(regainAttempts);
    eachStep(warn);
    atLogin([](Account& me) {
        me.get<Hedge>().battle = 0;
        tellAttempts(me);
    });
}

}  // namespace sample
