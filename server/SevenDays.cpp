// The goals of a player's first week, with a reward for each level. Accounts that begin at a higher level
// start with the third day.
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

constexpr uint32_t Days = 7;

struct SevenDays {
    explicit SevenDays(Account& owner) : day(owner.begins.level > 1 ? 3 : 1) {}
    uint32_t day;
    double nextDay = 0;
    std::map<uint8_t, AchievementTask> tasks;
    auto fields() { return std::tie(day, nextDay, tasks); }
};

// How many of the two stores have reached this level.
int storesAt(Account& me, int level) {
    return (highestLevel(me, Houses::CoinCellar) >= level) + (highestLevel(me, Houses::DewCistern) >= level);
}

int progress(Account& me, uint16_t kind, const SevenDayInfo& step) {
    // For accounts that begin above level 1, some deeds count as already done.
    const auto times = [&](Deed deed) { return done(me, deed) + (me.begins.level > 1 ? kind % 5 : 0); };
    switch (SevenDayGoal(kind)) {
        case GoalLamp:
        case GoalHigherLamp: return highestLevel(me, Houses::GreatLamp);
        case GoalStores: return storesAt(me, step.BuildLevel);
        case GoalHeroes:
        case GoalCalledHeroes: return fighters(me);
        case GoalRoadStars: return roadStars(me);
        case GoalBestHero:
        case GoalHeroLevel: return bestHero(me);
        case GoalHardRoadStars: return roadStars(me, 1);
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
    AchievementTask& task = me.get<SevenDays>().tasks[uint8_t(row.KindID)];
    const AchievementTask before = task;
    task.id = uint8_t(row.KindID);
    if (task.isDone()) return false;
    // Heroes count even if the player has used them up for lessons since.
    const auto reached = uint32_t(progress(me, row.KindID, row.tasks[task.level]));
    const bool counts = row.KindID == GoalHeroes || row.KindID == GoalCalledHeroes;
    task.progress = counts ? std::max(task.progress, reached) : reached;
    task.finished = task.progress >= row.tasks[task.level].Num;
    return std::memcmp(&before, &task, sizeof task) != 0;
}

template <class Visit>
void eachTask(Visit visit) {
    for (const auto& [day, tasks] : tables().sevenDays())
        for (const SevenDayVecInfo& task : tasks) visit(task);
}

void tell(Account& me, const SevenDayVecInfo& row) {
    me.send(
        MSG_RESP_UPDATETARGETTASK{.task = me.get<SevenDays>().tasks[uint8_t(row.KindID)], .day = row.Days});
}

// Sends a new player gifts on his first days, and unlocks his next mode on the fifth. If he plays on the
// fourth day and is still too weak for the nights on the hedge, they open then.
void sendLetter(Account& newcomer, uint32_t day, bool isToday) {
    struct Letter {
        uint32_t day;
        const char* comment;
        ItemInfo item;
    };
    const Letter letters[] = {{2, "You left before the tea was ready. — Granny Thistle", {TalentTea, 1}},
                              {3, "Found in my hat. It runs, and I don't. — The Mayor", {Hourglass60, 1}}};
    constexpr uint32_t longEnough = 5;  // day on which the next mode opens
    const bool needsIt = isToday && day == longEnough - 1 && isBelowFirstMode(newcomer);
    if (day == longEnough || needsIt) unlockNextMode(newcomer);
    if (day == 4) put(newcomer, HerosTrunk);  // the game opens a guide about it
    for (const Letter& letter : letters)
        if (letter.day == day)
            sendParcels(newcomer, letter.comment, {{RewardItem, letter.item.id, letter.item.count}});
}

// Returns the reward of the level that the player has reached, and moves the goal on to the next level.
const std::vector<ItemInfo>& nextReward(Account& me, const SevenDayVecInfo& row) {
    AchievementTask& task = me.get<SevenDays>().tasks[uint8_t(row.KindID)];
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
        while (me.get<SevenDays>().tasks[uint8_t(row.KindID)].isClaimable())
            for (const ItemInfo& item : nextReward(me, row))
                rest.push_back({RewardItem, item.id, item.count});
    });
    sendParcels(me, "You earned this in your first week, and forgot to take it. — The Mayor", rest);
}

void sendWeek(Account& me) {
    SevenDays& week = me.get<SevenDays>();
    if (!week.nextDay) week.nextDay = midnight();
    for (; now() >= week.nextDay; week.nextDay += ms(Day)) {
        ++week.day;
        if (me.begins.level == 1) sendLetter(me, week.day, now() < week.nextDay + ms(Day));
        if (week.day == Days + 1) sendRest(me);
    }
    eachTask([&](const SevenDayVecInfo& row) { recount(me, row); });
    MSG_RESP_TARGETTASKINFO m{};
    for (const auto& [id, task] : week.tasks) m.tasks[m.count++] = task;
    m.day = week.day;
    m.secondsToNext = uint32_t(secondsUntil(week.nextDay));
    m.open = week.day <= Days;
    me.send(m, m.tasks, m.count);
}

void takeReward(Account& me, const MSG_REQUEST_VALUE& m) {  // message 1947
    const SevenDayVecInfo* row = tables().GetSevenDayInfo(m.value);
    const uint32_t day = me.get<SevenDays>().day;
    if (!row || row->Days > day || day > Days) return;
    if (!me.get<SevenDays>().tasks[uint8_t(row->KindID)].isClaimable()) return;
    for (const ItemInfo& item : nextReward(me, *row)) put(me, item.id, item.count);
    tell(me, *row);
    me.send(MSG_RESP_GAINTARGETTASKAWARD{{}, uint32_t(m.value)});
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
