// The first week: the servers count, and pay for each level. Who has lived here for years has most of it
// behind him.
#include "Classes/Data/StaticDB.h"
#include "Classes/Net/TaskRecords.h"
#include "server/Deeds.h"
#include "server/DungeonTowns.h"
#include "server/Feature.h"
#include "server/Heroes.h"
#include "server/Nobility.h"
#include "server/Town.h"

namespace sample {

namespace {

constexpr double Day = 86'400;
constexpr uint32_t Days = 7;

struct SevenDays {
    explicit SevenDays(Account& owner) : day(owner.begins.level > 1 ? 3 : 1) {}
    uint32_t day;
    double nextDay = 0;
    std::map<uint8_t, AchievementTask> tasks;
    auto fields() { return std::tie(day, nextDay, tasks); }
};

int64_t done(Account& me, uint16_t kind) {
    constexpr uint8_t lamp = 1;
    const Deeds& deeds = me.get<Deeds>();
    switch (kind) {
        case 1:
        case 13: return highestLevel(me, lamp);
        case 2: return int64_t(me.get<Heroes>().crew.size());
        case 3: return roadStars(me);
        case 4: return deeds.eggs;
        case 5: return deeds.boardTasks;
        case 6: return highestLevel(me);
        case 7: return hardRoadStars(me);
        case 8: return deeds.races;
        case 9: return deeds.raids;
        case 10: return deeds.nights;
        case 12: return deeds.lessons;
        case 17: return deeds.talents;
        case 18: return deeds.heroBattles;
        case 19: return deeds.leagueWins;
        case 23: return nobleRank(me);
        case 24: return deeds.bossFights;
        default: return 0;
    }
}

// Who has lived here for years has begun everything.
uint32_t progress(Account& me, uint16_t kind) {
    return uint32_t(std::max<int64_t>(done(me, kind), me.begins.level > 1 ? kind % 5 : 0));
}

// Whether there is something new to tell.
bool recount(Account& me, const SevenDayVecInfo& row) {
    AchievementTask& task = me.get<SevenDays>().tasks[uint8_t(row.KindID)];
    const AchievementTask before = task;
    task.id = uint8_t(row.KindID);
    if (task.isDone()) return false;
    task.progress = progress(me, row.KindID);
    task.finished = task.progress >= row.tasks[task.level].Num;
    return std::memcmp(&before, &task, sizeof task) != 0;
}

template <class Visit>
void eachTask(Visit visit) {
    for (const auto& [day, tasks] : StaticDB::Instance()->sevenDays())
        for (const SevenDayVecInfo& task : tasks) visit(task);
}

void tell(Account& me, const SevenDayVecInfo& row) {
    me.send(MSG_RESP_UPDATETARGETTASK{
        {sizeof(MSG_RESP_UPDATETARGETTASK), 1946}, me.get<SevenDays>().tasks[uint8_t(row.KindID)], row.Days});
}

void sendWeek(Account& me) {
    SevenDays& week = me.get<SevenDays>();
    if (!week.nextDay) week.nextDay = now() + Day * 1000;
    for (; now() >= week.nextDay; week.nextDay += Day * 1000) ++week.day;
    eachTask([&](const SevenDayVecInfo& row) { recount(me, row); });
    MSG_RESP_TARGETTASKINFO m{};
    for (const auto& [id, task] : week.tasks) m.tasks[m.count++] = task;
    m.head = {uint16_t(offsetof(MSG_RESP_TARGETTASKINFO, tasks) + m.count * sizeof(AchievementTask)), 1945};
    m.day = week.day;
    m.secondsToNext = uint32_t(secondsUntil(week.nextDay));
    m.open = week.day <= Days;
    me.send(m);
}

void takeReward(Account& me, const MSG_REQUEST_VALUE& m) {  // 1947
    const SevenDayVecInfo* row = StaticDB::Instance()->GetSevenDayInfo(m.value);
    if (!row) return;
    AchievementTask& task = me.get<SevenDays>().tasks[uint8_t(row->KindID)];
    if (!task.isClaimable()) return;
    for (const ItemInfo& item : row->tasks[task.level].items) put(me, item.id, item.count);
    if (size_t(task.level + 1) < row->tasks.size())
        ++task.level;
    else
        task.taken = 1;
    recount(me, *row);
    tell(me, *row);
    me.send(MSG_RESP_GAINTARGETTASKAWARD{{sizeof(MSG_RESP_GAINTARGETTASKAWARD), 1948}, uint32_t(m.value)});
}

}  // namespace

void InstallSevenDays() {
    atLogin(sendWeek);
    on(1947, takeReward);
    eachStep([](Account& me) {
        eachTask([&](const SevenDayVecInfo& row) {
            if (recount(me, row)) tell(me, row);
        });
    });
}

}  // namespace sample
