// The goals of a player's first week, with a reward for each level. Accounts that begin at a higher level
// start with the third day.
#include <algorithm>
#include <cstring>
#include <map>

#include "Classes/Data/ItemKinds.h"
#include "Classes/Data/RewardKinds.h"
#include "Classes/Data/SevenDayGoals.h"
#include "Classes/Data/StaticDB.h"
#include "Classes/Net/TasksRecords.h"
#include "server/BattlePower.h"
#include "server/Deeds.h"
#include "server/DungeonTowns.h"
#include "server/Feature.h"
#include "server/Heroes.h"
#include "server/Mail.h"
#include "server/Ranking.h"
#include "server/Town.h"

namespace sample {

namespace {

constexpr uint32_t LastDay = 7;

bool startedNew(Account& me) { return me.begins.level == 1; }

struct SevenDays {
    explicit SevenDays(Account& owner) : day(startedNew(owner) ? 1 : 3) {}
    uint32_t day;                              // from 1
    double nextDay = 0;                        // when the next day begins; 0: not set yet
    std::map<uint8_t, AchievementTask> tasks;  // the tasks by `SevenDayGoal`
    auto fields() { return std::tie(day, nextDay, tasks); }
};

AchievementTask& taskOf(Account& me, const SevenDayVecInfo& row) {
    return me.get<SevenDays>().tasks[uint8_t(row.KindID)];
}

// How many of the two stores have reached this level.
int storesAt(Account& me, int level) {
    return (highestLevel(me, Houses::CoinCellar) >= level) + (highestLevel(me, Houses::DewCistern) >= level);
}

int progress(Account& me, uint16_t goal, const SevenDayInfo& step) {
    constexpr int hardRoad = 1;  // the second difficulty of the Fog Road
    // For accounts that begin above level 1, up to four deeds of each kind count as already done.
    const int before = startedNew(me) ? 0 : goal % 5;
    const auto times = [&](Deed deed) { return done(me, deed) + before; };
    switch (SevenDayGoal(goal)) {
        case GoalLamp:
        case GoalHigherLamp: return highestLevel(me, Houses::GreatLamp);
        case GoalStores: return storesAt(me, step.BuildLevel);
        case GoalHeroes:
        case GoalCalledHeroes: return fighters(me);
        case GoalRoadStars: return roadStars(me);
        case GoalBestHero:
        case GoalHeroLevel: return bestHero(me);
        case GoalHardRoadStars: return roadStars(me, hardRoad);
        case GoalTitle: return nobilityOf(me) + 1;
        case GoalEggs: return times(Deed::Egg);
        case GoalBoardTasks: return times(Deed::BoardTask);
        case GoalRaces: return times(Deed::Race);
        case GoalRaids: return times(Deed::Raid);
        case GoalNights: return times(Deed::Night);
        case GoalLessons: return times(Deed::Lesson);
        case GoalTalents: return times(Deed::Talent);
        case GoalTeamDungeons: return times(Deed::TeamDungeon);
        case GoalHeroBattles: return times(Deed::HeroBattle);
        case GoalLeagueBattles: return times(Deed::LeagueBattle);
        case GoalBossVisits: return times(Deed::BossFight);
        case GoalClub:
        case GoalBestOfThree:
        case GoalChampionship: break;  // not in the table
    }
    return 0;
}

// Updates the progress of a goal. Returns whether it has changed.
bool recount(Account& me, const SevenDayVecInfo& row) {
    AchievementTask& task = taskOf(me, row);
    const AchievementTask before = task;
    task.id = uint8_t(row.KindID);
    if (task.isDone()) return false;
    const auto reached = uint32_t(progress(me, row.KindID, row.tasks[task.level]));
    // Heroes count even if the player has used them up for lessons since.
    const bool isForHeroes = row.KindID == GoalHeroes || row.KindID == GoalCalledHeroes;
    task.progress = isForHeroes ? std::max(task.progress, reached) : reached;
    task.finished = task.progress >= row.tasks[task.level].Num;
    return std::memcmp(&before, &task, sizeof task) != 0;
}

template <class Visit>
void eachTask(Visit visit) {
    for (const auto& [day, tasks] : tables().sevenDays())
        for (const SevenDayVecInfo& task : tasks) visit(task);
}

void tell(Account& me, const SevenDayVecInfo& row) {
    me.send(MSG_RESP_UPDATETARGETTASK{.task = taskOf(me, row), .day = row.Days});
}

// Gives a new player something on each of his first days: an item, or on the fifth day another mode.
void surprise(Account& newcomer, uint32_t day, bool isToday) {
    switch (day) {
        case 2:
            return sendParcels(newcomer, "You left before the tea was ready. — Granny Thistle",
                               {{.type = RewardItem, .id = TalentTea, .amount = 1}});
        case 3:
            return sendParcels(newcomer, "Found in my hat. It runs, and I don't. — The Mayor",
                               {{.type = RewardItem, .id = Hourglass60, .amount = 1}});
        case 4:
            // If the newcomer plays today and is still too weak for the nights on the hedge, these open now
            // all the same.
            if (isToday && isBelowFirstMode(newcomer)) unlockNextMode(newcomer);
            return put(newcomer, HerosTrunk);  // the game opens a guide about it
        case 5: return unlockNextMode(newcomer);
    }
}

// Returns the reward of the level that the player has reached, and moves the goal on to the next level.
const std::vector<ItemInfo>& nextReward(Account& me, const SevenDayVecInfo& row) {
    AchievementTask& task = taskOf(me, row);
    const std::vector<ItemInfo>& items = row.tasks[task.level].items;
    if (size_t(task.level + 1) < row.tasks.size())
        ++task.level;
    else
        task.taken = 1;
    recount(me, row);
    return items;
}

// Sends by mail the rewards that the player hasn't taken by the end of the week.
void sendRest(Account& me) {
    std::vector<Goods> rest;
    eachTask([&](const SevenDayVecInfo& row) {
        recount(me, row);
        while (taskOf(me, row).isClaimable())
            for (const ItemInfo& item : nextReward(me, row))
                rest.push_back({.type = RewardItem, .id = item.id, .amount = item.count});
    });
    sendParcels(me, "You earned this in your first week, and forgot to take it. — The Mayor", rest);
}

// Moves on to the current day, one day after the other if the player was away.
void passDays(Account& me) {
    SevenDays& week = me.get<SevenDays>();
    if (!week.nextDay) week.nextDay = midnight();
    for (; now() >= week.nextDay; week.nextDay += ms(Day)) {
        ++week.day;
        const bool isToday = now() < week.nextDay + ms(Day);
        if (startedNew(me)) surprise(me, week.day, isToday);
        if (week.day == LastDay + 1) sendRest(me);
    }
}

void sendWeek(Account& me) {
    SevenDays& week = me.get<SevenDays>();
    passDays(me);
    eachTask([&](const SevenDayVecInfo& row) { recount(me, row); });
    MSG_RESP_TARGETTASKINFO m{};
    for (const auto& [id, task] : week.tasks) m.tasks[m.count++] = task;
    m.day = week.day;
    m.secondsToNext = uint32_t(secondsUntil(week.nextDay));
    m.open = week.day <= LastDay;
    me.send(m, m.tasks, m.count);
}

void takeReward(Account& me, const MSG_REQUEST_VALUE& m) {
    const SevenDayVecInfo* row = tables().GetSevenDayInfo(m.value);
    const uint32_t day = me.get<SevenDays>().day;
    if (!row || row->Days > day || day > LastDay || !taskOf(me, *row).isClaimable()) return;
    for (const ItemInfo& item : nextReward(me, *row)) put(me, item.id, item.count);
    tell(me, *row);
    me.send(MSG_RESP_GAINTARGETTASKAWARD{.task = uint32_t(m.value)});
}

}  // namespace

void InstallSevenDays() {
    atLogin(sendWeek);
    on(1947, takeReward);
    eachStep([](Account& me) {
        if (me.get<SevenDays>().nextDay && now() >= me.get<SevenDays>().nextDay) sendWeek(me);
        eachTask([&](const SevenDayVecInfo& row) {
            if (recount(me, row)) tell(me, row);
        });
    });
}

}  // namespace sample
