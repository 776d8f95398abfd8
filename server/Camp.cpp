// Under the Folk Moot: the guardians' steps, which pay every day for how far the player has come, and the
// boss who is awake for six days of the week. Each player wears down a boss of his own; who has done most is
// paid on the seventh day.
#include <algorithm>
#include <optional>

#include "Classes/Data/StaticDB.h"
#include "Classes/Net/NetCenter/BattleMessages.h"
#include "Classes/Net/NetCenter/BossRecords.h"
#include "Classes/Net/NetCenter/CampMessages.h"
#include "Classes/Net/NetCenter/DungeonsRecords.h"
#include "Classes/Net/NetCenter/RacingMessages.h"
#include "engine/base/Time.h"
#include "server/DungeonTowns.h"
#include "server/Feature.h"
#include "server/Heroes.h"
#include "server/Raid.h"
#include "server/Ranking.h"
#include "server/Rewards.h"

namespace sample {

namespace {

constexpr int Day = 86'400, DaysOpen = 6, Week = 7, Folks = 3;
constexpr int32_t NoFloor = -1;

int64_t today() { return engine::Time::calendar() / Day; }

// --- The steps

struct Steps {
    explicit Steps(Account& owner) {
        constexpr uint8_t settled = 10;
        if (owner.begins.level < settled || owner.userId == Climber) return;
        next = 4;
        best = 95'000;
    }
    uint16_t next = 0;  // the first one that he hasn't passed; 0 is where the way begins
    std::vector<CampGift> gifts;
    int64_t giftDay = 0;
    int32_t fights = NoFloor;
    double setOut = 0;
    int32_t best = 0;  // milliseconds on the highest floor
    auto fields() { return std::tie(next, gifts, giftDay, fights, best); }
};

std::vector<CampGift> giftsOf(const std::vector<Goods>& listed) {
    std::vector<CampGift> gifts;
    for (const Goods& gift : listed) gifts.push_back({uint16_t(gift.type), uint16_t(gift.id), gift.amount});
    return gifts;
}

// What the highest floor pays, once a day.
bool putByGifts(Steps& steps) {
    const T_CampDungeonInfo* row = tables().GetCampDungeonInfo(steps.next - 1);
    if (steps.giftDay == today() || steps.next < 2 || !row) return false;
    steps.giftDay = today();
    steps.gifts = giftsOf(row->rewards);
    return true;
}

void sendSteps(Account& me) {
    Steps& steps = me.get<Steps>();
    putByGifts(steps);
    MSG_RESP_UPDATE_CAMPDUNGEON m{{}, steps.next, 0, {}};
    for (const CampGift& gift : steps.gifts)
        if (m.count < std::size(m.gifts)) m.gifts[m.count++] = gift;
    me.send(m);
}

void takeGifts(Account& me, const MSG_REQUEST_VALUE& request) {  // 1823
    Steps& steps = me.get<Steps>();
    const T_ItemInfo* card = request.value > 0 ? tables().GetItemDBInfo(uint16_t(request.value)) : nullptr;
    MSG_RESP_CAMP_DUNGEON_DAY_REWARD m{{}, {}, 1};
    if (!steps.gifts.empty() && (!card || take(me, card->Id, 1))) {
        for (const CampGift& gift : std::exchange(steps.gifts, {}))
            give(me, rewardOf(CampGiftKinds, {gift.kind, gift.item, gift.amount * (card ? card->Data : 1)}));
        m.result = 0;
    }
    me.send(m);
}

// Up to three of the folk that sits there.
std::vector<uint16_t> sittersOf(int floor, const T_CampDungeonInfo& row) {
    std::vector<uint16_t> folk;
    for (const auto& [id, hero] : tables().heroes())
        if (hero->Race == row.CampType && !hero->UnFight && hero->Star == 1) folk.push_back(hero->Id);
    std::vector<uint16_t> sitters;
    for (int i = 0; !folk.empty() && i < 1 + floor % 3; ++i)
        sitters.push_back(folk[size_t(floor + i) % folk.size()]);
    return sitters;
}

void climb(Account& me, const MSG_REQUEST_VALUE& request) {  // 1816
    Steps& steps = me.get<Steps>();
    const int32_t floor = request.value;
    const T_CampDungeonInfo* row = tables().GetCampDungeonInfo(floor);
    const bool may = floor == 0 || floor == steps.next || floor + 1 == steps.next;
    if (!row || !may) return me.send(MSG_RESP_ECTYPEINFO{{1817}, NoFloor});
    const DungeonTown town(floor, sittersOf(floor, *row));
    setOutTo(me, town);
    if (floor) sendChosenHeroes(me);
    sendHouses<MSG_RESP_ECTYPEBUILDING>(me, town, 1818);
    MSG_RESP_CAMPDUNGEONHERO heroes{};
    for (const DungeonTown::Hero& hero : town.heroes) {
        auto& entry = heroes.heroes[heroes.count++];
        entry.building = int16_t(hero.building);
        entry.kind = hero.kind;
        entry.level = hero.level;
        entry.id = hero.id;
        entry.skillLevel = uint8_t(hero.level / 10);
    }
    heroes.head.length = uint16_t(8 + sizeof heroes.heroes[0] * size_t(heroes.count));
    me.send(heroes);
    steps.fights = floor;
    steps.setOut = now();
    me.send(MSG_RESP_ECTYPEINFO{{1817}, floor});
}

std::vector<Points> climbers(Account& me) {
    std::vector<Points> all;
    const int last = tables().lastCampDungeon();
    for (const Written& neighbour : World::neighbours())
        if (const int floor = std::min(neighbour.level / 2, last))
            all.push_back({.userId = neighbour.userId,
                           .first = floor,
                           .second = floor,
                           .extra = 60'000 + int32_t(neighbour.userId * 7'919 % 110'000)});
    const Steps& steps = me.get<Steps>();
    if (steps.next > 1)
        all.push_back(
            {.userId = me.userId, .first = steps.next - 1, .second = steps.next - 1, .extra = steps.best});
    return all;
}

// --- The boss

struct Season {
    int64_t number;
    bool open;
    int32_t left;  // seconds

    uint8_t folk() const { return uint8_t(number % Folks); }  // counted from 0
    uint16_t boss() const { return uint16_t(571 + number % 3); }
};
Season season() {
    constexpr int monday = 4;  // the first one of the calendar
    const int64_t day = today() - monday, inWeek = day % Week;
    const bool open = inWeek < DaysOpen;
    const int64_t ends = (today() - inWeek + (open ? DaysOpen : Week)) * Day;
    return {day / Week, open, int32_t(ends - engine::Time::calendar())};
}

constexpr int32_t FirstHealth = 150'000, MoreHealth = 100'000;
constexpr uint16_t Levels = 11;

struct Hunt {
    int64_t season = 0, day = 0;
    int32_t damage = 0, hp = FirstHealth;
    uint16_t kills = 0;
    uint8_t level = 0, attempts = 0, bought = 0;
    uint32_t buff = 0;
    bool fights = false;
    int32_t place = 0;  // of the last season, whose reward waits; 0: none does
    auto fields() {
        return std::tie(season, day, damage, hp, kills, level, attempts, bought, buff, fights, place);
    }
};

// What the neighbours have done so far.
int32_t damageOf(const Written& neighbour, const Season& now) {
    const int64_t passed = now.open ? DaysOpen * Day - now.left : DaysOpen * Day;
    const int64_t keen = 20 + (neighbour.userId * 31 + now.number * 17) % 80;
    return int32_t(neighbour.level * keen * passed / Day * 60);
}

std::vector<Points> hunters(Account& me) {
    std::vector<Points> all;
    const Season now = season();
    for (const Written& neighbour : World::neighbours())
        if (const int32_t damage = damageOf(neighbour, now))
            all.push_back({.userId = neighbour.userId,
                           .first = damage,
                           .second = damage / FirstHealth,
                           .extra = damage});
    const Hunt& hunt = me.get<Hunt>();
    if (hunt.season == now.number && hunt.damage)
        all.push_back(
            {.userId = me.userId, .first = hunt.damage, .second = hunt.kills, .extra = hunt.damage});
    std::ranges::stable_sort(all, std::greater{}, &Points::first);
    return all;
}
int32_t placeOf(Account& me) {
    const std::vector<Points> all = hunters(me);
    const auto own = std::ranges::find(all, me.userId, &Points::userId);
    return own == all.end() ? 0 : int32_t(own - all.begin()) + 1;
}

Hunt& huntOf(Account& me) {
    Hunt& hunt = me.get<Hunt>();
    const Season now = season();
    if (hunt.season != now.number) {
        // Who has fought then has beaten those who had done less.
        int32_t place = hunt.damage ? 1 : 0;
        for (const Written& neighbour : World::neighbours())
            if (hunt.damage && damageOf(neighbour, {hunt.season, false, 0}) > hunt.damage) ++place;
        hunt = {.season = now.number, .place = place ? place : hunt.place};
    }
    if (hunt.day != today()) {
        hunt.day = today();
        hunt.attempts = uint8_t(tables().campBossAttempts());
        hunt.bought = 0;
    }
    return hunt;
}

// The folk that puts his out, and its families: their heroes do more.
std::vector<uint16_t> favoured(const Season& now) {
    std::vector<uint16_t> families;
    for (uint16_t folk = 1; folk <= Folks; ++folk) {
        const T_HeroCamp* row = tables().GetHeroCampInfo(folk);
        if (!row || row->CaRe != now.folk() + 1) continue;
        for (const auto& [id, hero] : tables().heroes())
            if (hero->Race == folk && !hero->UnFight && !std::ranges::count(families, hero->Mark))
                families.push_back(hero->Mark);
    }
    if (families.size() > 4) families.resize(4);
    return families;
}

constexpr int FolkBonus = 20, FamilyBonus = 30;  // percent

void sendSeason(Account& me) {
    const Hunt& hunt = huntOf(me);
    const Season now = season();
    enum : uint8_t { open = 0, podiumWithRanks = 2 };
    MSG_RESP_CAMP_BOSS_SEASON_INFO m{};
    m.seconds = uint32_t(now.left);
    m.rank = uint32_t(placeOf(me));
    m.boss = now.boss();
    m.heroBonus = 100 + FamilyBonus;
    m.folkBonus = 100 + FolkBonus;
    m.buff = hunt.buff;
    m.level = hunt.level;
    m.levels = Levels;
    m.state = now.open ? open : podiumWithRanks;
    m.folk = now.folk();
    m.attempts = hunt.attempts;
    m.bought = hunt.bought;
    for (uint16_t family : favoured(now)) m.heroes[m.heroCount++] = family;
    const std::vector<Goods>* reward = hunt.place ? tables().GetCBRankReward(hunt.place) : nullptr;
    m.tipNumber = uint32_t(hunt.place);
    for (size_t i = 0; reward && i < std::min(reward->size(), std::size(m.gifts)); ++i) {
        const Goods& gift = (*reward)[i];
        m.gifts[m.giftCount++] = {uint16_t(gift.type), uint16_t(gift.id), uint16_t(gift.amount)};
    }
    me.send(m);
    if (now.open) return;
    MSG_RESP_FRONT_RANK best{{}};
    best.board = FrontCampBoss;
    for (const Points& points : hunters(me)) {
        if (best.count == 3) break;
        auto& entry = best.entries[best.count++];
        setText(entry.name, me.world.find(points.userId)->get<Profile>().name);
        entry.value = points.first;
        entry.number = points.second;
    }
    me.send(best);
}

void sendChanges(Account& me) {
    const Hunt& hunt = huntOf(me);
    me.send(MSG_RESP_CAMP_BOSS_SYN_INFO{{}, hunt.buff, hunt.attempts, hunt.bought, hunt.level});
}

void payPlace(Account& me) {  // 1865
    enum : uint8_t { paid = 0, nothing = 1 };
    Hunt& hunt = huntOf(me);
    const std::vector<Goods>* reward =
        hunt.place ? tables().GetCBRankReward(std::exchange(hunt.place, 0)) : nullptr;
    if (reward)
        for (const Goods& gift : *reward) give(me, gift);
    me.send(MSG_RESP_CAMP_BOSS_BUY_INFO{{1866}, reward ? paid : nothing, 0});
}

void buy(Account& me, const MSG_REQUEST_CAMPBOSSBUYINFO& m) {
    Hunt& hunt = huntOf(me);
    bool done = false;
    if (m.kind == BuyCampAttempt && hunt.bought < tables().campBossPurchases() &&
        pay(me, Sparks, tables().GetCampBuffBuyNumPrice(hunt.bought))) {
        ++hunt.bought, ++hunt.attempts;
        done = true;
    }
    const T_CampBossBuff* offer =
        m.kind == BuyCampBuff ? tables().GetCampBossBuffPrice(int32_t(m.id)) : nullptr;
    if (offer && !hunt.buff && pay(me, Sparks, offer->price)) {
        hunt.buff = m.id;
        done = true;
    }
    if (m.kind == ReturnCampBuff && hunt.buff == m.id) {
        hunt.buff = 0;
        done = true;
    }
    me.send(MSG_RESP_CAMP_BOSS_BUY_INFO{{1868}, uint8_t(!done), m.kind});
    sendChanges(me);
}

void fightBoss(Account& me) {  // 1870
    Hunt& hunt = huntOf(me);
    const Season now = season();
    MSG_RESP_CAMP_BOSS_BATTLE m{};
    m.result = !now.open || !hunt.attempts;
    if (!m.result) {
        --hunt.attempts;
        setOutTo(me);
        hunt.fights = true;
        sendChosenHeroes(me);
        m.level = uint16_t(5 + 10 * hunt.level);
        m.skillLevel = uint8_t(1 + hunt.level);
        m.boss = now.boss();
        m.x = m.y = 40;
        m.repress = m.repressed = 100 + FolkBonus;
        m.maxHP = FirstHealth + MoreHealth * hunt.level;
        m.hp = hunt.hp;
        m.bonus = 10 * hunt.level;
        m.heroBonus = FamilyBonus;
    }
    me.send(m);
    sendChanges(me);
}

void hurtBoss(Account& me, const MSG_REQUEST_ATTACKCAMPBOSSHP& m) {
    Hunt& hunt = huntOf(me);
    if (!hunt.fights) return;
    const auto damage = int32_t(std::clamp<int64_t>(m.damage, 0, hunt.hp));
    hunt.damage += damage;
    hunt.hp -= damage;
    MSG_RESP_CAMP_BOSS_BATTLE_RESULT result{{}, 0, 0, {}, {}};
    const std::vector<Goods>* reward =
        damage ? tables().GetCBBattleReward(std::max(hunt.level * 10, 1)) : nullptr;
    for (size_t i = 0; reward && i < std::min(reward->size(), std::size(result.gifts)); ++i) {
        const Goods& gift = (*reward)[i];
        give(me, gift);
        result.gifts[result.count++] = {uint16_t(gift.type), uint16_t(gift.id), uint16_t(gift.amount)};
    }
    result.result = result.count > 0;
    if (!hunt.hp) {
        ++hunt.kills;
        hunt.level = uint8_t(std::min(hunt.level + 1, Levels - 1));
        hunt.hp = FirstHealth + MoreHealth * hunt.level;
    }
    // The word has been said; who has only looked may come again.
    if (me.get<Raid>().begun)
        hunt.buff = 0;
    else
        ++hunt.attempts;
    me.send(result);
    sendChanges(me);
}

}  // namespace

bool finishCampBoss(Account& me) { return std::exchange(me.get<Hunt>().fights, false); }

// What a floor brings at once, to whoever clears it for the first time.
static void payForFloor(Account& me, const T_CampDungeonInfo& row, MSG_RESP_FINISHBATTLE& m) {
    for (const CampGift& gift : giftsOf(row.firstRewards)) {
        if (m.campRewardCount < std::size(m.campRewards)) m.campRewards[m.campRewardCount++] = gift;
        give(me, rewardOf(CampGiftKinds, {gift.kind, gift.item, gift.amount}));
    }
}

void finishCampFloor(Account& me, const Raid& raid, MSG_RESP_FINISHBATTLE& m) {
    Steps& steps = me.get<Steps>();
    const int32_t floor = std::exchange(steps.fights, NoFloor);
    const T_CampDungeonInfo* row = floor < 0 ? nullptr : tables().GetCampDungeonInfo(floor);
    if (floor == 0 && !steps.next) {  // there nobody can fail
        steps.next = 1;
        if (row) payForFloor(me, *row, m);
        return sendSteps(me);
    }
    if (!row || !floor || raid.percent < 100) return;
    const auto time = int32_t(now() - steps.setOut);
    if (floor + 1 == steps.next) {
        steps.best = steps.best ? std::min(steps.best, time) : time;
        return;
    }
    steps.next = uint16_t(floor + 1);
    steps.best = time;
    payForFloor(me, *row, m);
    sendSteps(me);
}

void InstallCamp() {
    whenSettingOut([](Account& me) {
        me.get<Hunt>().fights = false;
        me.get<Steps>().fights = NoFloor;
    });
    on(1816, climb);
    on(1823, takeGifts);
    on(1826, sendSteps);
    on(1863, sendSeason);
    on(1865, payPlace);
    on(buy);
    on(1870, fightBoss);
    on(hurtBoss);
    onRanking(RankCampDungeon, climbers);
    onRanking(RankCampBoss, hunters);
    inRoleInfo([](Account& owner, MSG_RESP_ROLEINFO& m) {
        Steps& steps = owner.get<Steps>();
        putByGifts(steps);
        m.camp = steps.next;
        m.campRewardCount = uint16_t(std::min(steps.gifts.size(), sizeof m.campRewards / sizeof(CampGift)));
        std::copy_n(reinterpret_cast<const uint8_t*>(steps.gifts.data()),
                    m.campRewardCount * sizeof(CampGift), m.campRewards);
    });
    atLogin(sendSeason);
}

}  // namespace sample
