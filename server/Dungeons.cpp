// The Fog Road: battles on its stages, the player's stars there, and the rewards.
#include <algorithm>

#include "Classes/Data/ItemKinds.h"
#include "Classes/Data/SharedRules.h"
#include "Classes/Data/StaticDB.h"
#include "Classes/Logic/Dungeons/DungePlayer.h"
#include "Classes/Logic/Dungeons/Dungeons.h"
#include "Classes/Net/NetCenter/BattleMessages.h"
#include "Classes/Net/NetCenter/DungeonsMessages.h"
#include "Classes/Net/NetCenter/DungeonsRecords.h"
#include "server/Deeds.h"
#include "server/DungeonPlans.h"
#include "server/DungeonTowns.h"
#include "server/Feature.h"
#include "server/Heroes.h"
#include "server/Pets.h"
#include "server/Raid.h"
#include "server/TriesLeft.h"

namespace sample {

namespace {

constexpr uint8_t MostStars = ::Dungeons::MostStars;
constexpr int32_t NoDungeon = -1;  // the answer if the player may not set out

struct FogRoad {
    // An account that starts at a higher level has already won the first valley and three stages of the
    // second; from level 24 on, also the first valley at its second difficulty.
    explicit FogRoad(Account& owner) {
        constexpr uint8_t settled = 10, seasoned = 24;
        constexpr int firstValley = 1, secondValley = 2, firstValleyHard = 11;  // chapters
        const auto winAll = [this](int chapter) {
            for (int number = 1; number <= StagesInValley; ++number)
                stars[stageIn(chapter, number)] = MostStars;
        };
        if (owner.begins.level < settled) return;
        winAll(firstValley);
        for (int number = 1; number <= 3; ++number)  // the first three stages, won with 3, 2 and 1 stars
            stars[stageIn(secondValley, number)] = uint8_t(4 - number);
        if (owner.begins.level >= seasoned) winAll(firstValleyHard);
    }
    std::map<uint16_t, uint8_t> stars;   // by stage
    std::map<uint16_t, uint16_t> gifts;  // index of the last gift taken, by chapter
    uint8_t attempts = uint8_t(tables().GetDungenNum());
    double nextAttempt = 0;     // when the player gets one more attempt back
    bool hasFirstLoot = false;  // whether the player has got loot from "The First Evening"
    auto fields() { return std::tie(stars, gifts, attempts, nextAttempt, hasFirstLoot); }
};

uint8_t mostAttempts(Account& me) {
    return uint8_t(tables().GetDungenNum() + habitOf(me, PetsDungeonAttempts));
}

// Returns the seconds until the player gets one more attempt back; 0 if he has all attempts.
uint32_t untilNextAttempt(Account& me) {
    const FogRoad& road = me.get<FogRoad>();
    return road.attempts < mostAttempts(me) ? uint32_t(secondsUntil(road.nextAttempt)) : 0;
}

void tellAttempts(Account& me) {
    me.send(
        MSG_RESP_ADDECTYPENUM{.attempts = me.get<FogRoad>().attempts, .refreshTime = untilNextAttempt(me)});
}

void useAttempt(Account& me) {
    FogRoad& road = me.get<FogRoad>();
    if (!road.attempts) return;
    useUp(road.attempts, mostAttempts(me), road.nextAttempt, Hour);
    tellAttempts(me);
}

void regainAttempts(Account& me) {
    FogRoad& road = me.get<FogRoad>();
    if (regain(road.attempts, mostAttempts(me), road.nextAttempt, Hour)) tellAttempts(me);
}

// --- Setting out

void sendTown(Account& me, const DungeonTown& town) {
    sendHouses<MSG_RESP_ECTYPEBUILDING>(me, town, 1804);
    sendSoldiers(me, town, 1805);
    MSG_RESP_ECTYPEHERO heroes{};
    for (const DungeonTown::Hero& hero : town.heroes)
        heroes.heroes[heroes.count++] = {.building = int16_t(hero.building),
                                         .kind = hero.kind,
                                         .level = hero.level,
                                         .id = hero.id,
                                         .skillLevel = DungeonTown::skillOf(hero)};
    me.send(heroes, heroes.heroes, heroes.count);
}

// Whether the player has the stars that the table requires for a stage.
bool isOpen(Account& me, uint16_t dungeon) {
    const T_DungenInfo* row = tables().GetDungenInfo(dungeon);
    return row && row->isOpenWith(me.get<FogRoad>().stars);
}

void setOut(Account& me, const MSG_REQUEST_ECTYPEINFO& m) {  // message 1800
    const auto dungeon = uint16_t(m.dungeon);
    const bool isFirstEvening = dungeon == FirstEvening;
    const FogRoad& road = me.get<FogRoad>();
    // "The First Evening" takes no attempt, and is open until the player has a star.
    const bool may = isFirstEvening ? road.stars.empty() : road.attempts > 0 && isOpen(me, dungeon);
    if (!may) return me.send(MSG_RESP_ECTYPEINFO{.head = {1801}, .dungeon = NoDungeon});
    reviveForBattle(me, m.revives);
    DungeonTown town{Stage(dungeon)};
    if (isFirstEvening && road.hasFirstLoot)
        for (DungeonTown::House& house : town.houses) house.stored = 0;
    // On the first evening guest heroes fight, whom only the client has: the server can't play that battle.
    startBattle(me, town, {.dungeon = dungeon, .simulated = !isFirstEvening});
    sendPorchHeroes(me);
    sendTown(me, town);
    me.send(MSG_RESP_ECTYPEINFO{.head = {1801}, .dungeon = dungeon});
    if (!isFirstEvening) attackTown(me, town, stateOf(*tables().GetDungenInfo(dungeon)));
}

// Sells the player as many attempts as he lacks, for one price.
void buyAttempts(Account& me) {  // message 1807
    uint8_t& attempts = me.get<FogRoad>().attempts;
    if (attempts < mostAttempts(me) && pay(me, Sparks, tables().GetDungenRefreshPrice()))
        attempts = mostAttempts(me);
    tellAttempts(me);
}

void useTickets(Account& me, int count) {
    uint8_t& attempts = me.get<FogRoad>().attempts;
    attempts = uint8_t(std::min(attempts + count * tables().GetDungenAddCount(), UINT8_MAX));
    tellAttempts(me);
}

}  // namespace

bool hasAllStars(Account& me, uint16_t dungeon) {
    const auto& stars = me.get<FogRoad>().stars;
    const auto passed = stars.find(dungeon);
    return passed != stars.end() && passed->second == MostStars;
}
int roadStars(Account& me, int difficulty) {
    int sum = 0;
    for (auto [dungeon, stars] : me.get<FogRoad>().stars)
        if (Stage(dungeon).difficulty >= difficulty) sum += stars;
    return sum;
}

void spendDungeonAttempt(Account& me) {
    Raid& raid = me.get<Raid>();
    if (raid.dungeon == FirstEvening) me.get<FogRoad>().hasFirstLoot = true;
    if (raid.dungeon > FirstEvening && !std::exchange(raid.attemptSpent, true)) useAttempt(me);
}

namespace {

// --- What a stage pays

void finish(Account& me, const Raid& raid, MSG_RESP_FINISHBATTLE& m) {
    if (raid.dungeon < FirstEvening) return;  // the battle wasn't for a stage
    const Stage stage(raid.dungeon);
    const int stars = starsOf(m.result);
    m.honor = stars ? stage.ribbons : 0;
    m.heroClips = stars == MostStars ? stage.keepsakes : 0;
    earn(me, Keepsakes, m.heroClips);
    if (raid.dungeon == FirstEvening || !stars) return;
    earn(me, Keepsakes, habitOf(me, PetsFragments));
    uint8_t& best = me.get<FogRoad>().stars[uint16_t(raid.dungeon)];
    best = std::max(best, uint8_t(stars));
    spendDungeonAttempt(me);
    did(me, Deed::Stage);
}

// --- Sweeping: rewards without a battle

void sweep(Account& me, const MSG_REQUEST_ECTYPECLEAN& m) {  // message 1812
    const auto dungeon = uint16_t(m.dungeon);
    const T_DungenInfo* stage = tables().GetDungenInfo(dungeon);
    MSG_RESP_ECTYPE_CLEAN won{};
    if (!stage || !hasAllStars(me, dungeon) || !me.get<FogRoad>().attempts ||
        !pay(me, Coins, ::Dungeons::sweepPrice(*stage))) {
        constexpr int nobody = 0;
        won.result = 1;  // refused
        return me.send(won, won.heroes, nobody);
    }
    useAttempt(me);
    did(me, Deed::Stage);
    won.dungeon = dungeon;
    won.heroClips = stage->HeroChip;
    const auto learners = Message::entries(m.heroes, std::min<size_t>(m.count, MostInSweep));
    const int experience = int(stage->CleanExp) * (100 + habitOf(me, PetsDungeonExp)) / 100;
    for (uint8_t id : learners)
        if (Hero* hero = me.get<Heroes>().find(id)) {
            hero->exp += uint32_t(experience / int(learners.size()));
            won.heroes[won.count++] = {.hero = hero->id, .exp = int32_t(hero->exp)};
        }
    me.send(won, won.heroes, won.count);
    earn(me, Coins, stage->Gold);
    earn(me, Dew, stage->Crystal);
    earn(me, Ribbons, stage->Honor);
    earn(me, Keepsakes, int(stage->HeroChip) + habitOf(me, PetsFragments));
}

// --- Gifts for the stars of a valley

void give(Account& me, const T_EctypeStarReward& gift) {
    constexpr Money kinds[] = {Keepsakes, Ribbons, Sparks};  // by `T_EctypeStarReward::Kind`
    for (const ItemInfo& part : gift.items)
        if (part.id < std::size(kinds)) earn(me, kinds[part.id], part.count);
}

// Gives all gifts that the player can have by now, and hasn't taken yet.
void giveGifts(Account& me, const MSG_REQUEST_VALUE& m) {  // message 1813
    const auto chapter = uint16_t(m.value);
    const T_DungenGroup* valley = tables().GetDungenGroup(chapter);
    const auto gifts = valley ? std::span(valley->starRewards) : std::span<const T_EctypeStarReward>();
    FogRoad& road = me.get<FogRoad>();
    int stars = 0;
    for (auto [id, won] : road.stars)
        if (chapterOf(id) == chapter) stars += won;
    const auto taken = road.gifts.find(chapter);
    const size_t first = taken == road.gifts.end() ? 0 : taken->second + 1u;
    size_t end = first;
    for (; end < gifts.size() && gifts[end].stars <= stars; ++end) give(me, gifts[end]);
    const bool isDue = end > first;
    if (isDue) road.gifts[chapter] = uint16_t(end - 1);
    me.send(
        MSG_RESP_ECTYPEREWARD{.result = !isDue, .reward = uint8_t(isDue ? end - 1 : end), .group = chapter});
}

void tellAll(Account& me) {
    const FogRoad& road = me.get<FogRoad>();
    MSG_RESP_PASSECTYPE passed{};
    for (auto [id, stars] : road.stars) passed.dungeons[passed.count++] = {.id = id, .stars = stars};
    me.send(passed, passed.dungeons, passed.count);
    MSG_RESP_ECTYPESECTIONREWARD gifts{};
    for (auto [chapter, last] : road.gifts) gifts.groups[gifts.count++] = {.group = chapter, .reward = last};
    me.send(gifts);
}

}  // namespace

void InstallDungeons() {
    whenUsed(SweepTicket, useTickets);
    inRaidReport(finish);
    inTriesLeft([](Account& me, TriesLeft& m) { m.dungeons = me.get<FogRoad>().attempts; });
    on(setOut);
    on(1807, buyAttempts);
    on(sweep);
    on(1813, giveGifts);
    atLogin(tellAll);
    inRoleInfo([](Account& owner, MSG_RESP_ROLEINFO& m) {
        m.dungeonAttempts = owner.get<FogRoad>().attempts;
        m.dungeonRefreshTime = untilNextAttempt(owner);
    });
    eachStep(regainAttempts);
}

}  // namespace sample
