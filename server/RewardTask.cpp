// The Notice Board: a handful of tasks for some hours, then a pause.
#include "server/RewardTask.h"

#include <algorithm>
#include <utility>

#include "Classes/Data/StaticDB.h"
#include "Classes/Net/NetCenter/RewardTaskMessages.h"
#include "Classes/Net/NetCenter/TownMessages.h"
#include "server/Barracks.h"
#include "server/Deeds.h"
#include "server/Feature.h"

namespace sample {

namespace {

constexpr int16_t Running = 1, Pausing = 2;
constexpr double BoardHours = 8, PauseHours = 2, Hour = 3600;
constexpr uint16_t BoardsOwnTask = 20101;
constexpr uint16_t pinned[] = {10101, 11001, 10701, 10301, 11802, 10801, 11101, 10102, 11002, 10302};
constexpr int steps[] = {3, 6, 10};                   // collected tasks that the board itself pays for
constexpr int donations[] = {5'000, 20'000, 50'000};  // by the task's stars

using Task = ExtBattleTask;

struct Board {
    int16_t state = 0, quickFinishes = 0, refreshes = 0;
    double until = 0;
    std::vector<Task> tasks;
    uint8_t slips = 0;
    double nextDay = 0;  // when these three are counted anew
    uint8_t stamps = 0;  // on this board
    auto fields() { return std::tie(state, quickFinishes, refreshes, until, tasks, nextDay, slips, stamps); }
    Task* find(uint16_t id) {
        for (Task& task : tasks)
            if (task.id == id) return &task;
        return nullptr;
    }
};

// As many as the player's battle power has opened places for.
size_t placesOf(Account& me) {
    constexpr size_t always = 3;
    size_t places = always;
    while (places < std::size(pinned) &&
           int64_t(me.get<Profile>().battlePower()) >= tables().GetRTOpenPower(uint8_t(places)))
        ++places;
    return places;
}

void pinUp(Account& me) {
    Board& board = me.get<Board>();
    board.state = Running;
    board.until = now() + seconds(BoardHours * Hour);
    board.stamps = 0;
    board.tasks.clear();
    for (size_t i = 0; i < placesOf(me); ++i) board.tasks.push_back({0, pinned[i]});
    board.tasks[0] = {1, pinned[0], 1, 0};  // one to begin with
    board.tasks.push_back({0, BoardsOwnTask});
}

void sendBoard(Account& me) {
    MSG_RESP_EXTBATTLETASKINFO m{};
    Board& board = me.get<Board>();
    m.state = board.state;
    m.count = int16_t(std::min(board.tasks.size(), std::size(m.tasks)));
    m.user = me.userId;
    m.quickFinishes = board.quickFinishes;
    m.refreshes = board.refreshes;
    m.seconds = secondsUntil(board.until);
    m.scale = me.get<Profile>().level;
    std::copy_n(board.tasks.begin(), m.count, m.tasks);
    me.send(m, m.tasks, m.count);
}

void sendTask(Account& me, const Task& task) { me.send(MSG_RESP_UPDATEBATTLETASKINFO{{}, task}); }

void advance(Account& me, Task& task, uint32_t by) {
    const T_RewardTaskInfo* row = tables().GetRewardTaskInfo(task.id);
    if (!row || task.done || !by) return;
    task.progress = std::min<uint32_t>(task.progress + by, row->Condition_Num);
    task.done = task.progress >= row->Condition_Num;
    sendTask(me, task);
}

void finish(Account& me, uint16_t id) {
    Task* task = me.get<Board>().find(id);
    if (!task || task->done) return;
    task->done = 1;
    sendTask(me, *task);
}

void collect(Account& me, const MSG_REQUEST_VALUE& m) {
    Board& board = me.get<Board>();
    Task* task = board.find(uint16_t(m.value));
    if (!task || task->done <= task->collected) return;
    if (task->id == BoardsOwnTask) {
        for (int step = task->collected; step < task->done; ++step) {
            if (step == 0) earn(me, Ribbons, 300);
            if (step == 1) put(me, 51);
            if (step == 2) put(me, 52, 3);
        }
    } else {
        const T_RewardTaskInfo* row = tables().GetRewardTaskInfo(task->id);
        if (!row) return;
        earn(me, Coins, std::atoi(row->Gold.c_str()));
        earn(me, Dew, std::atoi(row->Crystal.c_str()));
        earn(me, Ribbons, std::atoi(row->Honor.c_str()));
        if (row->ItemID) put(me, row->ItemID, row->ItemNum);
        did(me, Deed::BoardTask);
    }
    task->collected = task->done;
    sendTask(me, *task);
    // The board counts what was collected.
    Task* own = board.find(BoardsOwnTask);
    const auto collected = std::count_if(board.tasks.begin(), board.tasks.end(),
                                         [](const Task& t) { return t.id != BoardsOwnTask && t.collected; });
    const auto reached =
        std::count_if(std::begin(steps), std::end(steps), [=](int needed) { return collected >= needed; });
    if (!own || reached == own->done) return;
    own->done = uint8_t(reached);
    sendTask(me, *own);
}

void finishAtOnce(Account& me, const MSG_REQUEST_VALUE& m) {
    Board& board = me.get<Board>();
    const Task* task = board.find(uint16_t(m.value));
    if (!task || task->done || !pay(me, Sparks, 10 * (board.quickFinishes + 1))) return;
    ++board.quickFinishes;
    finish(me, uint16_t(m.value));
    sendBoard(me);
}

void donate(Account& me, const MSG_REQUEST_VALUE& m) {
    const int stars = m.value % 100;
    if (stars < 1 || stars > 3 || !payWithHelp(me, Coins, donations[stars - 1], true)) return;
    finish(me, uint16_t(m.value));
}

// They leave their yards for good.
void sendSoldiers(Account& me, const MSG_REQUEST_DONATESOLDIERTASK& request) {
    Task* task = me.get<Board>().find(request.task);
    if (!task || task->done) return;
    MSG_RESP_DONATESOLDIERTASK m{};
    int worth = 0;
    for (auto [zero, soldier, count] : Message::entries(request.soldiers, request.count)) {
        int wanted = count;
        const T_SoldierInfo* row = tables().GetSoldierInfo(soldier);
        Barracks& barracks = me.get<Barracks>();
        for (auto& [yard, soldiers] : barracks.soldiers) {
            const int go = std::min<int>(wanted, soldiers[soldier]);
            if (!row || go < 1 || size_t(m.count) >= std::size(m.given)) continue;
            wanted -= go;
            soldiers[soldier] = uint16_t(soldiers[soldier] - go);
            worth +=
                go *
                row->levels[std::min<size_t>(barracks.levels[soldier], row->levels.size() - 1)].donate_Value;
            m.given[m.count++] = {uint16_t(yard), soldier, uint16_t(go)};
        }
    }
    me.send(m, m.given, m.count);
    advance(me, *task, uint32_t(worth));
}

void pinUpNew(Account& me) {
    Board& board = me.get<Board>();
    if (board.state == Pausing && !pay(me, Sparks, 10 * ++board.refreshes)) return;
    pinUp(me);
    sendBoard(me);
}

}  // namespace

void helpTasks(Account& me, int kind, int count) {
    for (Task& task : me.get<Board>().tasks)
        if (task.id / 100 == kind) advance(me, task, uint32_t(count));
}

bool stampTask(Account& me, int id) {
    constexpr int once = 1;
    Board& board = me.get<Board>();
    const Task* task = board.find(uint16_t(id));
    const T_RewardTaskInfo* row = tables().GetRewardTaskInfo(uint16_t(id));
    if (board.state != Running || !task || task->done || !row || !row->UseCash || board.stamps >= once)
        return false;
    ++board.stamps;
    finish(me, uint16_t(id));
    return true;
}

bool endPause(Account& me) {
    constexpr int aDay = 3;
    Board& board = me.get<Board>();
    if (board.state != Pausing || board.slips >= aDay) return false;
    ++board.slips;
    pinUp(me);
    sendBoard(me);
    return true;
}

void InstallRewardTask() {
    inRoleInfo([](Account& me, MSG_RESP_ROLEINFO& m) {
        m.itemUseLimit = me.get<Board>().stamps;
        m.itemUseTimes = me.get<Board>().slips;
    });
    atLogin([](Account& me) {
        Board& board = me.get<Board>();
        if (!board.state && me.userId != Newcomer) pinUp(me);
        sendBoard(me);
        if (board.state) return;
        // A newcomer sees it go up on his second morning, and is told what it is for.
        if (!board.nextDay) board.nextDay = midnight();
        if (now() < board.nextDay) return;
        pinUp(me);
        sendBoard(me);
    });
    eachStep([](Account& me) {
        Board& board = me.get<Board>();
        if (board.state && now() >= board.nextDay) {
            board.nextDay = midnight();
            board.slips = 0;
            if (std::exchange(board.quickFinishes, int16_t(0)) + std::exchange(board.refreshes, int16_t(0)))
                sendBoard(me);
        }
        if (!board.state || now() < board.until) return;
        if (board.state == Running) {
            board.state = Pausing;
            board.until += seconds(PauseHours * Hour);
        }
        // Whoever was away has missed the pause, too.
        if (now() >= board.until) pinUp(me);
        sendBoard(me);
    });
    on(1917, collect);
    on(1920, finishAtOnce);
    on(1921, pinUpNew);
    on(1923, donate);
    on(sendSoldiers);
    on(1926, pinUpNew);
    on(1927, sendBoard);
}

}  // namespace sample
