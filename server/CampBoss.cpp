// The boss under the Folk Moot, which can be fought on six days of the week. Each player fights a boss of his
// own; once the week is over, he is rewarded for his rank in damage.
#include <algorithm>

#include "Classes/Data/GameStates.h"
#include "Classes/Data/StaticDB.h"
#include "Classes/Data/UnitKinds.h"
#include "Classes/Net/NetCenter/BossRecords.h"
#include "Classes/Net/NetCenter/CampMessages.h"
#include "Classes/Net/NetCenter/RacingMessages.h"
#include "engine/base/Time.h"
#include "server/BattlePower.h"
#include "server/Feature.h"
#include "server/Raid.h"
#include "server/Ranking.h"
#include "server/Rewards.h"
#include "server/ServerBattle.h"

namespace sample {

namespace {

// --- The season, which is a week

constexpr int DaysOpen = 6, DaysAWeek = 7;

struct Season {
    int64_t number;
    bool open;     // false on its last day
    int32_t left;  // seconds until the season closes, or until the next one opens

    uint8_t race() const { return uint8_t(number % RaceCount); }  // counted from 0
    uint16_t boss() const { return LargeGrumbles[race()]; }
};
Season season() {
    constexpr int monday = 4;  // day number of the first Monday since 1970
    const int64_t day = today() - monday, inWeek = day % DaysAWeek;
    const bool open = inWeek < DaysOpen;
    const int64_t ends = (today() - inWeek + (open ? DaysOpen : DaysAWeek)) * Day;
    return {.number = day / DaysAWeek, .open = open, .left = int32_t(ends - engine::Time::calendar())};
}

// --- Damage and ranks

constexpr uint16_t Levels = 11;  // levels of the boss, each worth ten levels of a hero
constexpr int32_t healthAt(int level) { return 150'000 + 100'000 * level; }

struct Hunt {
    int64_t season = 0, day = 0;
    int32_t damage = 0;        // the player's damage to the boss in this season
    int32_t hp = healthAt(0);  // HP that the boss has left
    uint16_t kills = 0;
    uint8_t level = 0,    // of the boss, from 0 to `Levels` - 1
        attempts = 0,     // attempts that the player has left on `day`
        bought = 0;       // attempts that he has bought on `day`
    uint32_t buff = 0;    // id of the buff for the next battle; 0: none
    bool fights = false;  // whether a battle against the boss runs
    int32_t place = 0;    // rank in his last season while its reward waits; else 0
    auto fields() {
        return std::tie(season, day, damage, hp, kills, level, attempts, bought, buff, fights, place);
    }
};

// Returns the damage that a simulated player has done so far in a season.
int32_t damageOf(const PlayerStart& simulated, const Season& now) {
    const int64_t passed = now.open ? DaysOpen * Day - now.left : DaysOpen * Day;  // seconds
    // How hard the player tries: from 20 to 99, in each season differently.
    const int64_t keen = 20 + (simulated.userId * 31 + now.number * 17) % 80;
    constexpr int strength = 60;
    return int32_t(simulated.level * keen * passed / Day * strength);
}

std::vector<Points> damageRanking(Account& me) {
    std::vector<Points> all;
    const Season now = season();
    for (const PlayerStart& simulated : World::simulatedPlayers())
        if (const int32_t damage = damageOf(simulated, now))
            all.push_back({.userId = simulated.userId,
                           .first = damage,
                           .second = damage / healthAt(0),
                           .extra = damage});
    const Hunt& hunt = me.get<Hunt>();
    if (hunt.season == now.number && hunt.damage)
        all.push_back(
            {.userId = me.userId, .first = hunt.damage, .second = hunt.kills, .extra = hunt.damage});
    std::ranges::stable_sort(all, std::greater{}, &Points::first);
    return all;
}

// Returns the player's rank in this season; 0: none.
int32_t placeOf(Account& me) {
    const std::vector<Points> all = damageRanking(me);
    const auto own = std::ranges::find(all, me.userId, &Points::userId);
    return own == all.end() ? 0 : int32_t(own - all.begin()) + 1;
}

// Returns the rank that the player has reached in his season, which has ended; 0: he hasn't fought in it.
int32_t finalPlace(const Hunt& hunt) {
    if (!hunt.damage) return 0;
    const Season ended{.number = hunt.season, .open = false, .left = 0};
    return 1 + int32_t(std::ranges::count_if(World::simulatedPlayers(), [&](const PlayerStart& simulated) {
               return damageOf(simulated, ended) > hunt.damage;
           }));
}

// Returns the player's hunt, renewed if a season or a day has begun.
Hunt& huntOf(Account& me) {
    Hunt& hunt = me.get<Hunt>();
    const Season now = season();
    if (hunt.season != now.number) {
        const int32_t place = finalPlace(hunt);
        // If the player didn't fight in that season, an older reward still waits for him.
        hunt = {.season = now.number, .place = place ? place : hunt.place};
    }
    if (isNewDay(hunt.day)) {
        hunt.attempts = uint8_t(tables().campBossAttempts());
        hunt.bought = 0;
    }
    return hunt;
}

// --- Who is strong against the boss

// Returns the race that is strong against the boss's race. Only its heroes may fight.
uint16_t strongRace(const Season& now) {
    for (uint16_t race = 1; race <= RaceCount; ++race)
        if (const T_HeroCamp* row = tables().GetHeroCampInfo(race); row && row->CaRe == now.race() + 1)
            return race;
    return 0;
}

// Returns up to four hero families of the race that is strong against the boss: their heroes get a bonus.
std::vector<uint16_t> familiesWithBonus(const Season& now) {
    std::vector<uint16_t> families;
    for (const uint16_t race = strongRace(now); const auto& [id, hero] : tables().heroes())
        if (hero->Race == race && !hero->UnFight && !std::ranges::count(families, hero->Mark))
            families.push_back(hero->Mark);
    constexpr size_t most = 4;
    if (families.size() > most) families.resize(most);
    return families;
}

constexpr int RaceBonus = 120, FamilyBonus = 130;  // percent of the usual strength

// --- What the player is sent about the season

// Fills the gifts of a message with a reward, which may be null. Returns their number.
template <size_t N>
uint8_t fillGifts(CampBossGift (&gifts)[N], const std::vector<Goods>* reward) {
    uint8_t count = 0;
    for (size_t i = 0; reward && i < std::min(reward->size(), N); ++i) {
        const Goods& gift = (*reward)[i];
        gifts[count++] = {uint16_t(gift.type), uint16_t(gift.id), uint16_t(gift.amount)};
    }
    return count;
}

// Sends the podium, which is shown between two seasons.
void sendBest(Account& me) {
    constexpr int podium = 3;
    MSG_RESP_FRONT_RANK best{};
    best.board = FrontCampBoss;
    for (const Points& points : damageRanking(me)) {
        if (best.count == podium) break;
        auto& entry = best.entries[best.count++];
        setText(entry.name, me.world.find(points.userId)->get<Profile>().name);
        entry.value = points.first;
        entry.number = points.second;
    }
    me.send(best);
}

void sendSeason(Account& me) {
    const Hunt& hunt = huntOf(me);
    const Season now = season();
    MSG_RESP_CAMP_BOSS_SEASON_INFO m{};
    m.seconds = uint32_t(now.left);
    m.rank = uint32_t(placeOf(me));
    m.boss = now.boss();
    m.heroBonus = FamilyBonus;
    m.raceBonus = RaceBonus;
    m.buff = hunt.buff;
    m.level = hunt.level;
    m.levels = Levels;
    m.state = now.open ? m.Open : m.PodiumWithRanks;
    m.race = now.race();
    m.attempts = hunt.attempts;
    m.bought = hunt.bought;
    for (uint16_t family : familiesWithBonus(now)) m.heroes[m.heroCount++] = family;
    m.tipNumber = uint32_t(hunt.place);
    m.giftCount = fillGifts(m.gifts, hunt.place ? tables().GetCBRankReward(hunt.place) : nullptr);
    me.send(m);
    if (!now.open) sendBest(me);
}

// Once the player has the battle power for a Folk Moot, the client gets the season, so that it can show the
// boss's icon in the town.
struct Sign {
    bool hangs = false;  // whether the season was sent since the login
};
void showSign(Account& me) {
    if (int64_t(me.get<Profile>().battlePower()) < tables().campPower()) return;
    if (!std::exchange(me.get<Sign>().hangs, true)) sendSeason(me);
}

void sendChanges(Account& me) {
    const Hunt& hunt = huntOf(me);
    me.send(MSG_RESP_CAMP_BOSS_SYN_INFO{
        .buff = hunt.buff, .attempts = hunt.attempts, .bought = hunt.bought, .level = hunt.level});
}

// --- Rewards and purchases

// Message 1865: takes the reward for the rank in the last season.
void payPlace(Account& me) {
    using Answer = MSG_RESP_CAMP_BOSS_BUY_INFO;
    const int32_t place = std::exchange(huntOf(me).place, 0);
    const std::vector<Goods>* reward = place ? tables().GetCBRankReward(place) : nullptr;
    if (reward)
        for (const Goods& gift : *reward) give(me, gift);
    me.send(Answer{.head = {1866}, .result = reward ? Answer::Done : Answer::Refused});
}

void buy(Account& me, const MSG_REQUEST_CAMPBOSSBUYINFO& m) {
    using Answer = MSG_RESP_CAMP_BOSS_BUY_INFO;
    Hunt& hunt = huntOf(me);
    bool done = false;
    switch (CampBossPurchase(m.kind)) {
        case BuyCampAttempt:
            done = hunt.bought < tables().campBossPurchases() &&
                   pay(me, Sparks, tables().GetCampBuffBuyNumPrice(hunt.bought));
            if (!done) break;
            ++hunt.bought;
            ++hunt.attempts;
            break;
        case BuyCampBuff: {
            const T_CampBossBuff* offer = tables().GetCampBossBuffPrice(int32_t(m.id));
            done = offer && !hunt.buff && pay(me, Sparks, offer->price);
            if (done) hunt.buff = m.id;
            break;
        }
        case ReturnCampBuff:
            done = hunt.buff == m.id;
            if (done) hunt.buff = 0;
            break;
    }
    me.send(Answer{.head = {1868}, .result = done ? Answer::Done : Answer::Refused, .kind = m.kind});
    sendChanges(me);
}

// --- Battles

constexpr int32_t BossId = 1;  // of a single boss in the client's battle

// Returns the battle that the client makes of this record.
Lair lairOf(const MSG_RESP_CAMP_BOSS_BATTLE& m) {
    constexpr uint8_t platformLevel = 4;  // as in the client
    const auto boost = [m, families = familiesWithBonus(season())](const ::Hero& hero) {
        const bool hasBonus = std::ranges::count(families, hero.GetHeroInfo()->Mark) > 0;
        return HeroBoost{.percent = hasBonus ? int(m.heroBonus) : 0,
                         .raceBonusPercent = m.repress,
                         .raceResistPercent = m.repressed};
    };
    return {
        .map = Maps::GuardiansSteps,
        .bosses =
            {{.hero = {.kind = uint16_t(m.boss), .id = BossId, .level = m.level, .skillLevel = m.skillLevel},
              .x = m.x,
              .y = m.y,
              .platform = platformLevel,
              .hp = m.hp,
              .maxHP = m.maxHP,
              .attack = m.bonus / 100.0}},
        .boost = boost};
}

// Returns the battle that the player can begin now.
MSG_RESP_CAMP_BOSS_BATTLE battleFor(const Hunt& hunt, const Season& now) {
    MSG_RESP_CAMP_BOSS_BATTLE m{};
    m.level = uint16_t(5 + 10 * hunt.level);
    m.skillLevel = uint8_t(1 + hunt.level);
    m.boss = now.boss();
    m.x = m.y = 40;  // cells
    m.repress = m.repressed = RaceBonus;
    m.maxHP = healthAt(hunt.level);
    m.hp = hunt.hp;
    m.bonus = 100 + 10 * hunt.level;
    m.heroBonus = FamilyBonus;
    return m;
}

// Message 1870: starts a battle.
void fightBoss(Account& me) {
    Hunt& hunt = huntOf(me);
    const Season now = season();
    MSG_RESP_CAMP_BOSS_BATTLE m{};
    if (now.open && hunt.attempts) {
        --hunt.attempts;
        startBattle(me, {.practice = true});
        hunt.fights = true;  // after `startBattle`, which forgets the last battle
        sendChosenHeroes(me, {.race = strongRace(now)});
        m = battleFor(hunt, now);
        std::vector<uint8_t> spells;
        if (hunt.buff) spells.push_back(uint8_t(hunt.buff));
        attackLair(me, lairOf(m), StateCampBoss, spells);
    } else {
        m.result = 1;
    }
    me.send(m);
    sendChanges(me);
}

// Called when the client reports the damage of a battle: the damage in the server's simulation counts.
void hurtBoss(Account& me) {
    Hunt& hunt = huntOf(me);
    const bool begun = me.get<Raid>().begun;
    const ServerBattle* fight = hunt.fights ? takeBossFight(me) : nullptr;
    if (!fight) return;
    const auto damage = int32_t(std::min<int64_t>(fight->damageTo(BossId), hunt.hp));
    hunt.damage += damage;
    hunt.hp -= damage;
    const std::vector<Goods>* reward =
        damage ? tables().GetCBBattleReward(std::max(hunt.level * 10, 1)) : nullptr;
    MSG_RESP_CAMP_BOSS_BATTLE_RESULT result{};
    result.count = fillGifts(result.gifts, reward);
    for (size_t i = 0; i < result.count; ++i) give(me, (*reward)[i]);
    result.result = result.count ? result.Paid : 0;
    if (!hunt.hp) {
        ++hunt.kills;
        hunt.level = uint8_t(std::min(hunt.level + 1, Levels - 1));
        hunt.hp = healthAt(hunt.level);
    }
    // A fight uses up the buff. If the player left before it began, he gets his attempt back.
    if (begun)
        hunt.buff = 0;
    else
        ++hunt.attempts;
    me.send(result);
    sendChanges(me);
}

}  // namespace

void InstallCampBoss() {
    beforeNextBattle([](Account& me) { me.get<Hunt>().fights = false; });
    onBattleEnd([](Account& me, const BattleEnd&) { return std::exchange(me.get<Hunt>().fights, false); });
    on(1863, sendSeason);
    on(1865, payPlace);
    on(buy);
    onlyWhile(hasOpened<FeatureCampDungeon>, {1870});
    on(1870, fightBoss);
    on(+[](Account& me, const MSG_REQUEST_ATTACKCAMPBOSSHP&) { hurtBoss(me); });
    onRanking(RankCampBoss, damageRanking);
    atLogin([](Account& me) {
        me.get<Sign>().hangs = false;
        showSign(me);
    });
    eachStep(showSign);
}

}  // namespace sample
