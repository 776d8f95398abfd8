// Achievements, with a reward for each level.
#include "server/Achievements.h"

#include <algorithm>
#include <cstring>

#include "Classes/Data/ItemKinds.h"
#include "Classes/Data/RewardKinds.h"
#include "Classes/Data/StaticDB.h"
#include "Classes/Net/NetCenter/TasksMessages.h"
#include "server/Deeds.h"
#include "server/DungeonTowns.h"
#include "server/Feature.h"
#include "server/Friends.h"
#include "server/Guild.h"
#include "server/Heroes.h"
#include "server/Rewards.h"
#include "server/Town.h"

namespace sample {

namespace {

using namespace AchievementIds;

template <Deed deed>
int times(Account& me) {
    return done(me, deed);
}

// How many brambles, boulders and umbrellas of a new town are gone.
int removedPlants(Account& me) {
    constexpr int onNewHill = 11;
    const auto isWild = [](const Building& each) { return isA(each, HouseType::Wild); };
    return onNewHill - int(std::ranges::count_if(me.get<Town>().buildings, isWild));
}

struct Goal {
    AchievementIds::Id id;
    int (*count)(Account& me);
    int before = 0;  // added to the count for accounts that begin at a higher level
};

const Goal goals[] = {
    {LampLevel, [](Account& me) { return highestLevel(me, Houses::GreatLamp); }},
    {CellarLevel, [](Account& me) { return highestLevel(me, Houses::CoinCellar); }},
    {DewGathered, times<Deed::GatherDew>, 420'000},
    {TidyHill, removedPlants},
    {RaidsWon, times<Deed::Raid>, 64},
    {SoldiersTrained, times<Deed::TrainSoldier>, 3'100},
    {RoadStars, [](Account& me) { return roadStars(me); }},
    {NightsHeld, times<Deed::Night>, 12},
    {HeroesCalled, fighters},
    {HeroLevel, bestHero},
    {PowerReached, [](Account& me) { return int(me.get<Profile>().battlePower()); }},
    {FriendsMade, [](Account& me) { return int(me.get<Friends>().friends.size()); }},
    {ClubHelped, donationsOf, 85},
    {Welcome, times<Deed::Raid>},
};

// Returns a level of a goal, which the game shows with its target and reward; null after the last level.
// `level` counts from 0, but in the table from 1.
const TaskLevelInfo* levelOf(const Goal& goal, int level) {
    return tables().GetTaskLevelInfo(goal.id, uint8_t(level + 1));
}

bool isReached(const Goal& goal, const AchievementTask& task) {
    const TaskLevelInfo* level = levelOf(goal, task.level);
    return level && int64_t(task.progress) >= level->target();
}

struct Achievements {
    std::map<uint8_t, AchievementTask> tasks;
    auto fields() { return std::tie(tasks); }
};

// `Welcome` has one level, pays several things at once, and is open for some days after the first login.
using Rebate = MSG_RESP_REBATEACHIEVEMENT_INFO_TMP;
const Rebate::Reward presents[] = {{.amount = 5, .type = RewardCredits},
                                   {.amount = 200, .type = RewardHonor},
                                   {.amount = 3, .id = Hourglass15, .type = RewardItem}};
struct FirstDays {
    double ends = 0;  // 0: not begun
};

bool isOn(Account& me, const Goal& goal) { return goal.id != Welcome || now() < me.get<FirstDays>().ends; }

void sendWelcome(Account& me) {
    constexpr int firstDays = 3 * Day;
    double& ends = me.get<FirstDays>().ends;
    if (!ends) ends = now() + ms(firstDays);
    if (now() >= ends) return;
    MSG_RESP_REBATEACHIEVEMENT_INFO m{.count = 1};
    const auto left = uint32_t(secondsUntil(ends));
    m.tasks[0] = {.secondsLeft = left, .id = Welcome, .rewardCount = std::size(presents)};
    std::copy(std::begin(presents), std::end(presents), m.tasks[0].rewards);
    me.send(m);
}

// Removes `Welcome` once its time is over.
void endWelcome(Account& me) {
    auto& tasks = me.get<Achievements>().tasks;
    if (now() >= me.get<FirstDays>().ends && tasks.erase(Welcome))
        me.send(MSG_RESP_DELETEACHIEVEMENT{.task = Welcome});
}

// Updates the progress of a goal. Returns whether it has changed.
bool recount(Account& me, const Goal& goal) {
    if (!isOn(me, goal)) return false;
    AchievementTask& task = me.get<Achievements>().tasks[goal.id];
    const AchievementTask before = task;
    task.id = goal.id;
    task.progress = uint32_t(goal.count(me) + (me.begins.level > 1 ? goal.before : 0));
    if (!task.finished) task.finished = isReached(goal, task);
    return std::memcmp(&before, &task, sizeof task) != 0;
}

void tell(Account& me, uint8_t id) {
    me.send(MSG_RESP_UPDATEACHIEVEMENT{.head = {1904}, .task = me.get<Achievements>().tasks[id]});
}

void takeReward(Account& me, const MSG_REQUEST_VALUE& m) {
    const Goal* goal = std::ranges::find(goals, m.value, &Goal::id);
    if (goal == std::end(goals)) return;
    AchievementTask& task = me.get<Achievements>().tasks[goal->id];
    if (!task.isClaimable()) return;
    if (goal->id == Welcome)
        for (const Rebate::Reward& present : presents)
            give(me, {.type = present.type, .id = present.id, .amount = present.amount});
    else if (const TaskLevelInfo* level = levelOf(*goal, task.level))
        give(me, level->reward());
    const bool isLastLevel = goal->id == Welcome || !levelOf(*goal, task.level + 1);
    if (isLastLevel) {
        task.taken = 1;
    } else {
        ++task.level;
        task.finished = 0;
        recount(me, *goal);
    }
    tell(me, goal->id);
}

}  // namespace

void sendTasks(Account& me, Number<MSG_RESP_ACHIEVEMENTINFO> id,
               const std::map<uint8_t, AchievementTask>& tasks) {
    auto m = blank<MSG_RESP_ACHIEVEMENTINFO>(id);
    for (const auto& [number, task] : tasks) m.tasks[m.count++] = task;
    me.send(m, m.tasks, m.count);
}

void InstallAchievements() {
    atLogin([](Account& me) {
        sendWelcome(me);
        endWelcome(me);
        for (const Goal& goal : goals) recount(me, goal);
        sendTasks(me, 1901, me.get<Achievements>().tasks);
    });
    on(1902, takeReward);
    eachStep([](Account& me) {
        endWelcome(me);
        for (const Goal& goal : goals)
            if (recount(me, goal)) tell(me, goal.id);
    });
}

}  // namespace sample
