// Nights on which Grumbles attack the player's town: the attackers, the result, and the loot.
#include <algorithm>

#include "Classes/Battle/GameInstanceManager.h"
#include "Classes/Data/ItemKinds.h"
#include "Classes/Data/RewardKinds.h"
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

constexpr int Refill = Hour, NightsALevel = Defence::NightsALevel, Nights = 40;
constexpr uint16_t MostAttempts = 3;
// Accounts that start at `GrownLevel` have already won the first `NightsOfGrown` nights.
constexpr int GrownLevel = 10, NightsOfGrown = 7;

struct Hedge {
    explicit Hedge(Account& owner)
        : cleared(uint16_t(owner.begins.level >= GrownLevel ? NightsOfGrown : 0)) {}
    uint16_t cleared;
    uint16_t attempts = MostAttempts;
    double nextAttempt = 0;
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
    m.seconds = uint32_t(hedge.attempts < MostAttempts ? secondsUntil(hedge.nextAttempt) : 0);
    m.attempts = hedge.attempts;
    m.cleared = hedge.cleared;
    me.send(m);
}

bool useAttempt(Account& me) {
    Hedge& hedge = me.get<Hedge>();
    if (!hedge.attempts) return false;
    useUp(hedge.attempts, MostAttempts, hedge.nextAttempt, Refill);
    tellAttempts(me);
    return true;
}

void rest(Account& me) {
    Hedge& hedge = me.get<Hedge>();
    if (regain(hedge.attempts, MostAttempts, hedge.nextAttempt, Refill)) tellAttempts(me);
}

bool mayFight(const Hedge& hedge, int night) {
    return night >= 1 && night <= Nights && night <= hedge.cleared + 1;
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
    constexpr uint8_t firstHero = 201;
    const int last = night / 15;
    std::vector<MSG_RESP_INSTANCE_HERO> heroes;
    for (int wave = 0; wave <= last; ++wave) {
        const bool big = wave == last && night % NightsALevel == 0;
        const uint16_t kind = big ? LargeGrumbles[last] : SmallGrumbles[(night + wave) % 2];
        const auto level = uint8_t(big ? night / 2 : std::min(1 + 2 * night, 100));
        heroes.push_back(
            {.wave = uint8_t(wave),
             .continues = wave > 0,
             .count = 1,
             .entries = {{.kind = kind, .skillLevel = 1, .level = level, .id = uint8_t(firstHero + wave)}}});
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
    hedge.battle = m.won && night % NightsALevel ? uint16_t(night + 1) : uint16_t(0);
    if (hedge.battle) startNextRound(me);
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

// Pays dew and hero experience. For the last night of a level, it pays keepsakes, coins and items instead.
void openBox(Account& me) {  // message 1835
    const int night = std::exchange(me.get<Hedge>().box, uint16_t(0));
    if (!night) return;
    const bool held = night % NightsALevel == 0;
    const int parts = held ? 1 : NightsALevel - 1;
    const E_NightReward first = held ? NightKeepsakes : NightDew,
                        second = held ? NightCoins : NightExperience;
    MSG_RESP_INSTANCE_REWARD m{};
    m.kind = uint16_t(first);
    m.amount = lootOf(night, first) / parts;
    m.kind2 = uint16_t(second);
    m.amount2 = lootOf(night, second) / parts;
    const std::vector<uint8_t> guards = porchHeroes(me);
    pay(me, first, m.amount, guards);
    pay(me, second, m.amount2, guards);
    if (held) giveItems(me, night);
    me.send(m);
}

void sweep(Account& me, const MSG_REQUEST_INSTANCE_CLEAN& request) {  // message 1856
    const int last = Defence::firstNightOf(request.battle) + NightsALevel - 1;
    MSG_RESP_INSTANCE_CLEAN m{};
    m.refused = !request.battle || last > me.get<Hedge>().cleared || !useAttempt(me);
    if (m.refused) return me.send(m);
    m.battle = request.battle;
    size_t i = 0;
    for (E_NightReward kind : {NightCoins, NightDew, NightExperience, NightKeepsakes}) {
        m.rewards[i] = {uint16_t(kind), 0, lootOf(last, kind)};
        pay(me, kind, m.rewards[i++].amount, Message::entries(request.heroes, request.count));
    }
    giveItems(me, last);
    me.send(m);
}

// --- Ranks, and a letter for newcomers

void sendRanks(Account& me, const MSG_REQUEST_INSTANCE_RANK& request) {  // message 1838
    MSG_RESP_INSTANCE_RANK m{};
    m.battle = request.battle;
    m.type = request.type;
    const auto add = [&](Account& player, int32_t value, uint32_t time) {
        auto& entry = m.entries[m.count++];
        setText(entry.name, player.get<Profile>().name);
        entry.userId = player.userId;
        entry.value = value;
        entry.milliseconds = time;
    };
    const bool best = request.type == MSG_RESP_INSTANCE_RANK::Best;
    const Hedge& own = me.get<Hedge>();
    bool placed = !own.cleared;
    for (int i = 0; i < MSG_RESP_INSTANCE_RANK::EntriesAPage - 1; ++i) {
        const int night = Nights - 2 * i;
        const auto time = uint32_t(41'300 + 3'700 * i);
        Account* villager = me.world.find(FirstVillager + i);
        if (!villager || night < 1) break;
        if (best && !placed && own.cleared >= night) {
            placed = true;
            const auto mine = own.times.find(own.cleared);
            add(me, own.cleared, mine == own.times.end() ? 60'000 : mine->second);
        }
        if (best || night >= request.battle) add(*villager, best ? night : int32_t(time), time);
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

void comeAgain(Account& me, int times) {
    me.get<Hedge>().attempts = uint16_t(me.get<Hedge>().attempts + times);
    tellAttempts(me);
}

}  // namespace

int nightsHeld(Account& me) { return me.get<Hedge>().cleared; }

void InstallDefence() {
    whenUsed(DefenceTicket, comeAgain);
    inTriesLeft([](Account& me, TriesLeft& m) { m.defence = me.get<Hedge>().attempts; });
    on(1830, sendAttackers);
    on(1835, openBox);
    on(sendRanks);
    onlyWhile(hasOpened<FeatureDefensiveBattle>, {1852});
    on(1852, begin);
    on(sweep);
    onBattleEnd(finish);
    beforeNextBattle([](Account& me) { me.get<Hedge>().battle = 0; });
    eachStep(rest);
    eachStep(warn);
    atLogin([](Account& me) {
        me.get<Hedge>().battle = 0;
        tellAttempts(me);
    });
}

}  // namespace sample
