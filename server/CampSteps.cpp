// The guardians' steps (Folk paths on the screen): floors under the Folk Moot, each with a battle. Every day
// the player is rewarded for the highest floor that he has cleared.
#include <algorithm>

#include "Classes/Data/ItemKinds.h"
#include "Classes/Data/StaticDB.h"
#include "Classes/Logic/Camp/CampTeams.h"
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

// Floors count from 1, after the entrance. At the entrance, the client's guide lends heroes to the player.
constexpr int32_t NoFloor = -1, Entrance = 0;

struct Steps {
    // Most players who begin with a higher level have already cleared some floors.
    explicit Steps(Account& owner) {
        constexpr uint8_t settled = 10;
        if (owner.begins.level < settled || owner.userId == Climber) return;
        next = 4;
        best = 95'000;
    }
    uint16_t next = Entrance;     // the first floor that the player hasn't cleared
    std::vector<CampGift> gifts;  // the day's gifts that he hasn't taken yet
    int64_t giftDay = 0;          // the day for which he got them
    int32_t fights = NoFloor;     // the floor on which a battle runs
    double setOut = 0;            // when the battle was requested, by now()
    int32_t best = 0;             // best time for the highest cleared floor, in milliseconds
    auto fields() { return std::tie(next, gifts, giftDay, fights, best); }
};

std::vector<CampGift> giftsOf(const std::vector<Goods>& listed) {
    std::vector<CampGift> gifts;
    for (const Goods& gift : listed) gifts.push_back({uint16_t(gift.type), uint16_t(gift.id), gift.amount});
    return gifts;
}

// Once a day, sets the gifts for the highest cleared floor. The entrance gives none.
void setDailyGifts(Steps& steps) {
    const int32_t cleared = steps.next - 1;
    const T_CampDungeonInfo* row = tables().GetCampDungeonInfo(cleared);
    if (steps.giftDay == today() || cleared <= Entrance || !row) return;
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

// Message 1823: gives the day's gifts. `request.value` is the item that the player uses with them.
void takeGifts(Account& me, const MSG_REQUEST_VALUE& request) {
    Steps& steps = me.get<Steps>();
    const bool doubled = request.value == DoubleStamp;
    const bool given = !steps.gifts.empty() && (!doubled || take(me, DoubleStamp));
    if (given)
        for (const CampGift& gift : std::exchange(steps.gifts, {})) {
            Goods reward = gift.reward();
            if (doubled) reward.amount *= 2;
            give(me, reward);
        }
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

// Message 1816: starts the battle on a floor.
void challengeFloor(Account& me, const MSG_REQUEST_VALUE& request) {
    Steps& steps = me.get<Steps>();
    const int32_t floor = request.value;
    const T_CampDungeonInfo* row = tables().GetCampDungeonInfo(floor);
    const bool isReached = floor == Entrance || floor == steps.next || floor == steps.next - 1;
    if (!row || !isReached) return me.send(MSG_RESP_ECTYPEINFO{{1817}, NoFloor});
    DungeonTown town(floor, sittersOf(floor, *row));
    town.floor = row;
    const bool isCleared = floor < steps.next;  // then only the time counts
    const bool hasGuests = floor == Entrance;   // lent heroes, whom only the client knows
    startBattle(me, town, {.practice = isCleared, .fallenRecover = false, .simulated = !hasGuests});
    if (!hasGuests) sendChosenHeroes(me, {.atMost = CampTeams::MostInGroup});
    sendHouses<MSG_RESP_ECTYPEBUILDING>(me, town, 1818);
    sendSitters(me, town);
    steps.fights = floor;
    steps.setOut = now();
    me.send(MSG_RESP_ECTYPEINFO{{1817}, floor});
    if (!hasGuests) attackTown(me, town, StateCampDungeon);
}

// The ranking by the highest cleared floor.
std::vector<Points> climbers(Account& me) {
    std::vector<Points> all;
    const auto add = [&](int64_t userId, int32_t floor, int32_t milliseconds) {
        if (floor > Entrance)
            all.push_back({.userId = userId, .first = floor, .second = floor, .extra = milliseconds});
    };
    for (const PlayerStart& simulated : World::simulatedPlayers())
        add(simulated.userId, std::min<int32_t>(simulated.level / 2, tables().lastCampDungeon()),
            60'000 + int32_t(simulated.userId * 7'919 % 110'000));
    const Steps& steps = me.get<Steps>();
    add(me.userId, steps.next - 1, steps.best);
    return all;
}

// Pays the reward for clearing a floor for the first time.
void payForFloor(Account& me, const T_CampDungeonInfo& row, MSG_RESP_FINISHBATTLE& m) {
    for (const CampGift& gift : giftsOf(row.firstRewards)) {
        if (m.campRewardCount < std::size(m.campRewards)) m.campRewards[m.campRewardCount++] = gift;
        give(me, gift.reward());
    }
}

// Called at the end of a raid in any mode: does nothing if it wasn't on a floor.
void finish(Account& me, const Raid& raid, MSG_RESP_FINISHBATTLE& m) {
    Steps& steps = me.get<Steps>();
    const int32_t floor = std::exchange(steps.fights, NoFloor);
    const T_CampDungeonInfo* row = floor < 0 ? nullptr : tables().GetCampDungeonInfo(floor);
    if (floor == Entrance && steps.next == Entrance) {  // the entrance can't be lost
        steps.next = Entrance + 1;
        if (row) payForFloor(me, *row, m);
        return sendSteps(me);
    }
    if (!row || floor == Entrance || raid.percent < 100) return;
    const auto time = int32_t(now() - steps.setOut);
    const bool wasCleared = floor + 1 == steps.next;
    if (wasCleared) {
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
        static_assert(sizeof m.campRewards == MostCampGifts * sizeof(CampGift));
        m.campRewardCount = uint16_t(std::min<size_t>(steps.gifts.size(), MostCampGifts));
        std::copy_n(reinterpret_cast<const uint8_t*>(steps.gifts.data()),
                    m.campRewardCount * sizeof(CampGift), m.campRewards);
    });
}

}  // namespace sample
