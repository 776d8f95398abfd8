// The tasks of the day, which begin anew at midnight.
#include "Classes/Logic/Tasks/Achievements.h"
#include "Classes/Net/NetCenter/TasksMessages.h"
#include "server/Achievements.h"
#include "server/Feature.h"
#include "server/Gifts.h"

namespace sample {

namespace {

// Ids of tasks, besides those in `E_NoticedTask`.
constexpr uint8_t GreetAunt = 1, GoodWeek = 40;

struct Chore {
    uint8_t id;
    const char* text;
    int32_t sparks = 0, keepsakes = 0, ribbons = 0;
    uint8_t kind = 0;    // an `E_ActiveTaskKind`, or 0
    uint32_t power = 0;  // battle power that the task needs
};
const Chore chores[] = {
    {.id = TaskToSeeRanks, .text = "Look at your rank.", .sparks = 1},
    {.id = TaskToOpenHelp, .text = "Have a look at Help.", .keepsakes = 2},
    {.id = TaskToVisitSandTable, .text = "Visit the sand table.", .ribbons = 50, .power = 12'000},
    {.id = GreetAunt, .text = "Say good morning to your aunt.", .sparks = 1, .kind = TaskReportedByClient},
    {.id = GoodWeek, .text = "A Good Week: something for this morning.", .sparks = 60}};

struct Chores {
    double nextDay = 0;                        // when the next tasks begin; 0: the player hasn't got any yet
    std::map<uint8_t, AchievementTask> tasks;  // today's tasks, by id
    auto fields() { return std::tie(nextDay, tasks); }
};

// If a new day has begun, replaces the tasks.
void renewChores(Account& me) {
    Chores& today = me.get<Chores>();
    if (now() < today.nextDay) return;
    today.nextDay = midnight();
    today.tasks.clear();
    for (const Chore& chore : chores)
        if (chore.id != GoodWeek && me.get<Profile>().battlePower() >= chore.power)
            today.tasks[chore.id] = {.id = chore.id};
    // The daily reward of a weekly pack can be taken at once.
    if (hasWeeklyPack(me)) today.tasks[GoodWeek] = {.progress = 1, .id = GoodWeek, .finished = 1};
}

void sendChores(Account& me) {
    renewChores(me);
    const auto& tasks = me.get<Chores>().tasks;
    MSG_RESP_ACTIVETASKCOMMENT about{};
    for (const Chore& chore : chores) {
        if (!tasks.contains(chore.id)) continue;
        MSG_RESP_ACTIVETASKCOMMENT_TEMP& task = about.tasks[about.count];
        setText(task.text, chore.text);
        task.target = 1;
        task.credits = chore.sparks;
        task.heroChips = chore.keepsakes;
        task.honor = chore.ribbons;
        task.order = uint8_t(about.count);
        task.id = chore.id;
        task.kind = chore.kind;
        ++about.count;
    }
    me.send(about);
    sendTasks(me, 1907, tasks);
}

void tellChore(Account& me, const AchievementTask& task) {
    me.send(MSG_RESP_UPDATEACHIEVEMENT{{1909}, task});
}

void finishTask(Account& me, const MSG_REQUEST_VALUE& m) {  // message 1911
    auto& tasks = me.get<Chores>().tasks;
    const auto found = tasks.find(uint8_t(m.value));
    if (found == tasks.end() || found->second.finished) return;
    found->second.progress = found->second.finished = 1;
    tellChore(me, found->second);
}

void payChore(Account& me, const MSG_REQUEST_VALUE& m) {  // message 1908
    auto& tasks = me.get<Chores>().tasks;
    for (const Chore& chore : chores) {
        if (chore.id != m.value || !tasks.contains(chore.id) || !tasks[chore.id].isClaimable()) continue;
        if (chore.id == GoodWeek)
            giveWeeklyReward(me);
        else
            earn(me, Sparks, chore.sparks);
        earn(me, Keepsakes, chore.keepsakes);
        earn(me, Ribbons, chore.ribbons);
        tasks[chore.id].taken = 1;
        tellChore(me, tasks[chore.id]);
    }
}

}  // namespace

void InstallTasks() {
    atLogin(sendChores);
    on(1908, payChore);
    on(1911, finishTask);
    eachStep([](Account& me) {
        const double nextDay = me.get<Chores>().nextDay;
        if (nextDay && now() >= nextDay) sendChores(me);
    });
}

}  // namespace sample
