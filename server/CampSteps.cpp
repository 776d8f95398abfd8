// The guardians' steps (Folk paths on the screen): floors under the Folk Moot, each with a battle. Every day
// the player is rewarded for the highest floor that he has cleared.
#include <algorithm>

#include "Classes/Data/ItemKinds.h"
#include "Classes/Data/StaticDB.h"
#include "Classes/Net/NetCenter/BattleMessages.h"
#include "Classes/Net/NetCenter/CampMessages.h"
#include "Classes/Net/NetCenter/DungeonsRecords.h"
#include "server/BattlePower.h"
#include "server/DungeonTowns.h"
#include "server/Feature.h"
#include "server/Raid.h"
#include "server/Ranking.h"
#include "server/Rewards.h"

namespace sample {

namespace {

constexpr int32_t NoFloor = -1;

struct Steps {
    // Most players who begin with a higher level have already cleared some floors.
    explicit Steps(Account& owner) {
        constexpr uint8_t settled = 10;
        if (owner.begins.level < settled || owner.userId == Climber) return;
        next = 4;
        best = 95'000;
    }
    uint16_t next = 0;  // the first floor that he hasn't cleared; 0 is the entrance
    std::vector<CampGift> gifts;
    int64_t giftDay = 0;
    int32_t fights = NoFloor;  // the floor on which a battle runs
    double setOut = 0;         // when the player set out to that floor
    int32_t best = 0;          // best time for the highest cleared floor, in milliseconds
    auto fields() { return std::tie(next, gifts, giftDay, fights, best); }
};

std::vector<CampGift> giftsOf(const std::vector<Goods>& listed) {
    std::vector<CampGift> gifts;
    for (const Goods& gift : listed) gifts.push_back({uint16_t(gift.type), uint16_t(gift.id), gift.amount});
    return gifts;
}

// Once a day, sets the gifts for the highest cleared floor.
void setDailyGifts(Steps& steps) {
    const T_CampDungeonInfo* row = tables().GetCampDungeonInfo(steps.next - 1);
    if (steps.giftDay == today() || steps.next < 2 || !row) return;
    steps.giftDay = today();
    steps.gifts = giftsOf(row->rewards);
}

void sendSteps(Account& me) {
    Steps& steps = me.get<Steps>();
    setDailyGifts(steps);
    MSG_RESP_UPDATE_CAMPDUNGEON m{.floor = steps.next};
    for (const CampGift& gift : steps.gifts)
        if (m.count < std::size(m.gifts)) m.gifts[m.count++] = gift;
    me.send(m);
}

void takeGifts(Account& me, const MSG_REQUEST_VALUE& request) {  // message 1823
    Steps& steps = me.get<Steps>();
    const int times = request.value == DoubleStamp ? 2 : 1;
    const bool given = !steps.gifts.empty() && (times == 1 || take(me, DoubleStamp));
    if (given)
        for (const CampGift& gift : std::exchange(steps.gifts, {}))
            give(me, rewardOf(CostKinds, {gift.kind, gift.item, gift.amount * times}));
    me.send(MSG_RESP_CAMP_DUNGEON_DAY_REWARD{.result = !given});
}

// Returns the heroes who defend a floor: one to three of its race.
std::vector<uint16_t> sittersOf(int floor, const T_CampDungeonInfo& row) {
    std::vector<uint16_t> kinds;
    for (const auto& [id, hero] : tables().heroes())
        if (hero->Race == row.CampType && !hero->UnFight && hero->Star == 1) kinds.push_back(hero->Id);
    std::vector<uint16_t> sitters;
    for (int i = 0; !kinds.empty() && i < 1 + floor % 3; ++i)
        sitters.push_back(kinds[size_t(floor + i) % kinds.size()]);
    return sitters;
}

void sendSitters(Account& me, const DungeonTown& town) {
    MSG_RESP_CAMPDUNGEONHERO heroes{};
    for (const DungeonTown::Hero& hero : town.heroes) {
        auto& entry = heroes.heroes[heroes.count++];
        entry.building = int16_t(hero.building);
        entry.kind = hero.kind;
        entry.level = hero.level;
        entry.id = hero.id;
        entry.skillLevel = DungeonTown::skillOf(hero);
    }
    me.send(heroes, heroes.heroes, heroes.count);
}

void challengeFloor(Account& me, const MSG_REQUEST_VALUE& request) {  // message 1816
    Steps& steps = me.get<Steps>();
    const int32_t floor = request.value;
    const T_CampDungeonInfo* row = tables().GetCampDungeonInfo(floor);
    const bool may = floor == 0 || floor == steps.next || floor == steps.next - 1;
    if (!row || !may) return me.send(MSG_RESP_ECTYPEINFO{{1817}, NoFloor});
    DungeonTown town(floor, sittersOf(floor, *row));
    town.floor = row;
    const bool isCleared = floor < steps.next;  // then only the time counts
    const bool hasGuests = floor == 0;          // guest heroes, which only the client has
    startBattle(me, town, {.practice = isCleared, .fallenRecover = false, .simulated = !hasGuests});
    constexpr size_t aTeam = 10;
    if (floor) sendChosenHeroes(me, {.atMost = aTeam});
    sendHouses<MSG_RESP_ECTYPEBUILDING>(me, town, 1818);
    sendSitters(me, town);
    steps.fights = floor;
    steps.setOut = now();
    me.send(MSG_RESP_ECTYPEINFO{{1817}, floor});
    if (floor) attackTown(me, town, StateCampDungeon);
}

std::vector<Points> climbers(Account& me) {
    std::vector<Points> all;
    const int last = tables().lastCampDungeon();
    for (const PlayerStart& simulated : World::simulatedPlayers())
        if (const int floor = std::min(simulated.level / 2, last))
            all.push_back({.userId = simulated.userId,
                           .first = floor,
                           .second = floor,
                           .extra = 60'000 + int32_t(simulated.userId * 7'919 % 110'000)});
    const Steps& steps = me.get<Steps>();
    if (steps.next > 1)
        all.push_back(
            {.userId = me.userId, .first = steps.next - 1, .second = steps.next - 1, .extra = steps.best});
    return all;
}

// Pays the reward for clearing a floor for the first time.
void payForFloor(Account& me, const T_CampDungeonInfo& row, MSG_RESP_FINISHBATTLE& m) {
    for (const CampGift& gift : giftsOf(row.firstRewards)) {
        if (m.campRewardCount < std::size(m.campRewards)) m.campRewards[m.campRewardCount++] = gift;
        give(me, rewardOf(CostKinds, {gift.kind, gift.item, gift.amount}));
    }
}

void finish(Account& me, const Raid& raid, MSG_RESP_FINISHBATTLE& m) {
    Steps& steps = me.get<Steps>();
    const int32_t floor = std::exchange(steps.fights, NoFloor);
    const T_CampDungeonInfo* row = floor < 0 ? nullptr : tables().GetCampDungeonInfo(floor);
    if (floor == 0 && !steps.next) {  // the entrance can't be lost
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

}  // namespace

void InstallCampSteps() {
    beforeNextBattle([](Account& me) { me.get<Steps>().fights = NoFloor; });
    inRaidReport(finish);
    onlyWhile(hasOpened<FeatureCampDungeon>, {1816});
    on(1816, challengeFloor);
    on(1823, takeGifts);
    on(1826, sendSteps);
    onRanking(RankCampDungeon, climbers);
    inRoleInfo([](Account& owner, MSG_RESP_ROLEINFO& m) {
        Steps& steps = owner.get<Steps>();
        setDailyGifts(steps);
        m.camp = steps.next;
        m.campRewardCount = uint16_t(std::min(steps.gifts.size(), sizeof m.campRewards / sizeof(CampGift)));
        std::copy_n(reinterpret_cast<const uint8_t*>(steps.gifts.data()),
                    m.campRewardCount * sizeof(CampGift), m.campRewards);
    });
}

}  // namespace sample
