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

constexpr uint8_t MostAttempts = 10, MostStars = ::Dungeons::MostStars;
constexpr int AttemptPrice = 50;
constexpr int32_t NoDungeon = -1;

// Returns a stage's id. Chapters 1 to 3 are the valleys at the first difficulty, 11 to 13 at the second, and
// 21 to 23 at the third.
constexpr uint16_t stageIn(int chapter, int number) {
    return uint16_t(chapter == 1 ? number : chapter * 100 + number);
}
constexpr uint16_t chapterOf(int32_t stage) { return uint16_t(stage < 100 ? 1 : stage / 100); }

struct FogRoad {
    // An account that starts at a higher level has already won the first valley and three stages of the
    // second; from level 24 on, also the first valley at its second difficulty.
    explicit FogRoad(Account& owner) {
        constexpr uint8_t Settled = 10, Seasoned = 24;
        if (owner.begins.level < Settled) return;
        for (int number = 1; number <= StagesInValley; ++number) stars[stageIn(1, number)] = MostStars;
        for (int number = 1; number <= 3; ++number) stars[stageIn(2, number)] = uint8_t(4 - number);
        if (owner.begins.level < Seasoned) return;
        for (int number = 1; number <= StagesInValley; ++number) stars[stageIn(11, number)] = MostStars;
    }
    std::map<uint16_t, uint8_t> stars;
    std::map<uint16_t, uint16_t> gifts;  // number of the last gift taken, by chapter
    uint8_t attempts = MostAttempts;
    double nextAttempt = 0;
    bool hasFirstLoot = false;  // whether the player has got loot from "The First Evening"
    auto fields() { return std::tie(stars, gifts, attempts, nextAttempt, hasFirstLoot); }
};

uint8_t mostAttempts(Account& me) { return uint8_t(MostAttempts + habitOf(me, PetsDungeonAttempts)); }

void tellAttempts(Account& me) {
    const FogRoad& road = me.get<FogRoad>();
    me.send(MSG_RESP_ADDECTYPENUM{
        {},
        road.attempts,
        {},
        uint32_t(road.attempts < mostAttempts(me) ? secondsUntil(road.nextAttempt) : 0)});
}

bool useAttempt(Account& me) {
    FogRoad& road = me.get<FogRoad>();
    if (!road.attempts) return false;
    useUp(road.attempts, mostAttempts(me), road.nextAttempt, Hour);
    tellAttempts(me);
    return true;
}

void rest(Account& me) {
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
    const auto& stars = me.get<FogRoad>().stars;
    const auto met = [&](const auto& limit) {
        const auto passed = stars.find(limit.first);
        return passed != stars.end() && passed->second >= limit.second;
    };
    const T_DungenInfo* row = tables().GetDungenInfo(dungeon);
    return row && (std::ranges::all_of(row->limits, met) || std::ranges::any_of(row->anyOfLimits, met));
}

void setOut(Account& me, const MSG_REQUEST_ECTYPEINFO& m) {
    const auto dungeon = uint16_t(m.dungeon);
    const FogRoad& road = me.get<FogRoad>();
    // Stage 0, "The First Evening", takes no attempt, and is open until the player has a star.
    const bool may = dungeon ? road.attempts > 0 && isOpen(me, dungeon) : road.stars.empty();
    if (!may) return me.send(MSG_RESP_ECTYPEINFO{{1801}, NoDungeon});
    reviveForBattle(me, m.revives);
    DungeonTown town{Stage(dungeon)};
    if (!dungeon && road.hasFirstLoot)
        for (DungeonTown::House& house : town.houses) house.stored = 0;
    // In stage 0 guest heroes fight, which only the client has, so the server can't play that battle.
    const T_DungenInfo* row = dungeon ? tables().GetDungenInfo(dungeon) : nullptr;
    startBattle(me, town, {.dungeon = dungeon, .simulated = row != nullptr});
    sendPorchHeroes(me);
    sendTown(me, town);
    me.send(MSG_RESP_ECTYPEINFO{{1801}, dungeon});
    if (row) attackTown(me, town, stateOf(*row));
}

void addAttempts(Account& me, int times) {
    uint8_t& attempts = me.get<FogRoad>().attempts;
    attempts = uint8_t(std::min(attempts + times, 255));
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
    if (raid.dungeon == 0) me.get<FogRoad>().hasFirstLoot = true;
    if (raid.dungeon > 0 && !std::exchange(raid.attemptSpent, true)) useAttempt(me);
}

namespace {

// --- What a stage pays

void finish(Account& me, const Raid& raid, MSG_RESP_FINISHBATTLE& m) {
    if (raid.dungeon < 0) return;
    const Stage stage(raid.dungeon);
    const int stars = starsOf(m.result);
    m.honor = stars ? stage.ribbons : 0;
    m.heroClips = stars == MostStars ? stage.keepsakes : 0;
    earn(me, Keepsakes, m.heroClips);
    if (!raid.dungeon || !stars) return;
    earn(me, Keepsakes, habitOf(me, PetsFragments));
    uint8_t& best = me.get<FogRoad>().stars[uint16_t(raid.dungeon)];
    best = std::max(best, uint8_t(stars));
    spendDungeonAttempt(me);
    did(me, Deed::Stage);
}

// --- Sweeping: rewards without a battle

void sweep(Account& me, const MSG_REQUEST_ECTYPECLEAN& m) {
    const Stage stage(uint16_t(m.dungeon));
    MSG_RESP_ECTYPE_CLEAN won{};
    const int32_t price = stage.difficulty ? stage.coins * stage.difficulty : (stage.coins + 1) / 2;
    if (!hasAllStars(me, uint16_t(stage.dungeon)) || !me.get<FogRoad>().attempts || !pay(me, Coins, price)) {
        won.result = 1;  // refused
        return me.send(won, won.heroes, 0);
    }
    useAttempt(me);
    did(me, Deed::Stage);
    won.dungeon = uint16_t(stage.dungeon);
    won.heroClips = uint32_t(stage.keepsakes);
    const auto learners = Message::entries(m.heroes, std::min<size_t>(m.count, MostInSweep));
    const int lessons = stage.experience * (100 + habitOf(me, PetsDungeonExp)) / 100;
    for (uint8_t id : learners)
        if (Hero* hero = me.get<Heroes>().find(id)) {
            hero->exp += uint32_t(lessons / int(learners.size()));
            won.heroes[won.count++] = {.hero = hero->id, .exp = int32_t(hero->exp)};
        }
    me.send(won, won.heroes, won.count);
    earn(me, Coins, stage.coins);
    earn(me, Dew, stage.dew);
    earn(me, Ribbons, stage.ribbons);
    earn(me, Keepsakes, stage.keepsakes + habitOf(me, PetsFragments));
}

// --- Gifts for the stars of a valley: gives all that the player can have by now

void giveGifts(Account& me, const MSG_REQUEST_VALUE& m) {  // message 1813
    const auto chapter = uint16_t(m.value);
    const Stage stage(stageIn(chapter, 1));
    const int more = stage.difficulty + 1, often = stage.valley * more;
    struct Gift {
        int stars;
        std::vector<std::pair<Money, int32_t>> what;
    };
    const Gift gifts[] = {{8, {{Ribbons, 200 * often}, {Keepsakes, 5 * more}}},
                          {16, {{Ribbons, 400 * often}, {Keepsakes, 10 * more}}},
                          {24, {{Keepsakes, 20 * more}, {Sparks, 5 * often}}}};
    FogRoad& road = me.get<FogRoad>();
    int stars = 0;
    for (auto [id, won] : road.stars)
        if (chapterOf(id) == chapter) stars += won;
    const auto taken = road.gifts.find(chapter);
    const size_t first = taken == road.gifts.end() ? 0 : taken->second + 1u;
    size_t next = first;
    for (; next < std::size(gifts) && gifts[next].stars <= stars; ++next)
        for (auto [kind, amount] : gifts[next].what) earn(me, kind, amount);
    const bool due = next > first;
    if (due) road.gifts[chapter] = uint16_t(next - 1);
    me.send(MSG_RESP_ECTYPEREWARD{.result = !due, .reward = uint8_t(next - due), .group = chapter});
}

void tellAll(Account& me) {
    const FogRoad& road = me.get<FogRoad>();
    MSG_RESP_PASSECTYPE passed{};
    for (auto [id, stars] : road.stars) passed.dungeons[passed.count++] = {id, stars, 0};
    me.send(passed, passed.dungeons, passed.count);
    MSG_RESP_ECTYPESECTIONREWARD gifts{};
    for (auto [chapter, last] : road.gifts) gifts.groups[gifts.count++] = {chapter, last};
    me.send(gifts);
}

}  // namespace

void InstallDungeons() {
    whenUsed(SweepTicket, addAttempts);
    inRaidReport(finish);
    inTriesLeft([](Account& me, TriesLeft& m) { m.dungeons = me.get<FogRoad>().attempts; });
    on(setOut);
    on(1807, [](Account& me) {
        // Buys back all attempts.
        uint8_t& attempts = me.get<FogRoad>().attempts;
        if (attempts < mostAttempts(me) && pay(me, Sparks, AttemptPrice)) attempts = mostAttempts(me);
        tellAttempts(me);
    });
    on(sweep);
    on(1813, giveGifts);
    atLogin(tellAll);
    inRoleInfo([](Account& owner, MSG_RESP_ROLEINFO& m) {
        const FogRoad& road = owner.get<FogRoad>();
        m.dungeonAttempts = road.attempts;
        m.dungeonRefreshTime =
            road.attempts < mostAttempts(owner) ? uint32_t(secondsUntil(road.nextAttempt)) : 0;
    });
    eachStep(rest);
}

}  // namespace sample
