// The Notice Board: a handful of tasks for some hours, then a pause.
#include "server/RewardTask.h"

#include <algorithm>
#include <utility>

#include "Classes/Data/ItemKinds.h"
#include "Classes/Data/StaticDB.h"
#include "Classes/Logic/RewardTask/RewardTasks.h"
#include "Classes/Net/NetCenter/BagMessages.h"
#include "Classes/Net/NetCenter/RewardTaskMessages.h"
#include "Classes/Net/NetCenter/TownMessages.h"
#include "server/Barracks.h"
#include "server/Deeds.h"
#include "server/Feature.h"
#include "server/Rewards.h"

namespace sample {

namespace {

constexpr int BoardHangs = 8 * Hour, PauseLasts = 2 * Hour;
constexpr bool SparksHelp = true;  // sparks pay for what is missing of other prices
constexpr uint16_t BoardsOwnTask = 20101, TimeLeftAward = 20001;
// The tasks that a board can have, in this order. Their ids are their kind and two digits.
constexpr uint16_t pinned[] = {10101, 11001, 10701, 10301, 11802, 10801, 11101, 10102, 11002, 10302};

using Task = ExtBattleTask;

struct Board {
    int16_t state = RewardTasks::NoBoard, quickFinishes = 0, refreshes = 0;
    double until = 0;  // end of `state`
    std::vector<Task> tasks;
    uint8_t slips = 0;   // New Task Slips used
    double nextDay = 0;  // when `quickFinishes`, `refreshes` and `slips` are reset
    uint8_t stamps = 0;  // used on this board
    auto fields() { return std::tie(state, quickFinishes, refreshes, until, tasks, nextDay, slips, stamps); }
    Task* find(uint16_t id) {
        for (Task& task : tasks)
            if (task.id == id) return &task;
        return nullptr;
    }
};

// The reward for collecting everything before the board's time is over. It is paid when the player
// takes it, or else with the next board.
struct TimeAward {
    uint32_t seconds = 0;
    int32_t ribbons = 0;
    double told = 0;  // when the reward was last sent to the game
};

void payForTimeLeft(Account& me) {
    if (const int32_t won = std::exchange(me.get<TimeAward>().ribbons, 0)) earn(me, Ribbons, won);
}

// How many tasks the board has: the player's battle power adds some.
size_t placesOf(Account& me) {
    constexpr size_t always = 3;
    size_t places = always;
    while (places < std::size(pinned) &&
           int64_t(me.get<Profile>().battlePower()) >= tables().GetRTOpenPower(uint8_t(places)))
        ++places;
    return places;
}

void startBoard(Account& me) {
    Board& board = me.get<Board>();
    payForTimeLeft(me);
    board.state = RewardTasks::Running;
    board.until = now() + seconds(BoardHangs);
    board.stamps = 0;
    board.tasks.clear();
    for (size_t i = 0; i < placesOf(me); ++i) board.tasks.push_back({.id = pinned[i]});
    board.tasks[0].progress = board.tasks[0].done = 1;  // one task is already done
    board.tasks.push_back({.id = BoardsOwnTask});
}

MSG_RESP_EXTBATTLETASKINFO boardOf(Account& me) {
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
    return m;
}

void sendBoard(Account& me) {
    MSG_RESP_EXTBATTLETASKINFO m = boardOf(me);
    me.send(m, m.tasks, m.count);
}

// The board in the game's own class, which computes amounts.
RewardTasks seenBy(Account& me) {
    RewardTasks tasks;
    tasks.SetExtBattletaskInfo(boardOf(me));
    return tasks;
}

// Sends the reward, at most every 5 seconds: the player's tap may still be on its way.
void tellTimeAward(Account& me) {
    constexpr double pause = 5'000;
    TimeAward& award = me.get<TimeAward>();
    if (!award.ribbons || now() - award.told < pause) return;
    award.told = now();
    me.send(MSG_RESP_REMAINTIMETASKAWARD{.task = TimeLeftAward, .remaining = award.seconds});
}

void sendTask(Account& me, const Task& task) { me.send(MSG_RESP_UPDATEBATTLETASKINFO{{}, task}); }

void advance(Account& me, Task& task, uint32_t by) {
    const T_RewardTaskInfo* row = tables().GetRewardTaskInfo(task.id);
    if (!row || task.done || !by) return;
    task.progress = std::min<uint32_t>(task.progress + by, row->Condition_Num);
    task.done = task.progress >= row->Condition_Num;
    sendTask(me, task);
}

// The task with this id; null if it is done, or not on the current board.
Task* openTask(Account& me, int32_t id) {
    Board& board = me.get<Board>();
    Task* task = board.state == RewardTasks::Running ? board.find(uint16_t(id)) : nullptr;
    return task && !task->done && tables().GetRewardTaskInfo(task->id) ? task : nullptr;
}

void finish(Account& me, Task& task) {
    task.done = 1;
    sendTask(me, task);
}

void payForFullBoard(Account& me) {
    const Board& board = me.get<Board>();
    const T_RewardTaskCompleteInfo* row = tables().GetRewardTaskCompleteInfo(TimeLeftAward);
    const int left = secondsUntil(board.until);
    const auto hasRewards = [](const Task& task) {
        return task.id == BoardsOwnTask ? task.collected < task.done : !task.collected;
    };
    if (!row || left <= 0 || std::ranges::any_of(board.tasks, hasRewards)) return;
    RewardTasks tasks = seenBy(me);
    tasks.RemainTimeTaskAward({{}, TimeLeftAward, 0, uint32_t(left)});
    const TaskFactors factors{.perTask = row->QuestNum == 1, .forRemainingTime = true};
    me.get<TimeAward>() = {uint32_t(left), tasks.amount(row->Honor, factors)};
    tellTimeAward(me);
}

// How many rewards of the board itself are reached. They are for certain numbers of collected tasks.
int64_t stepsReached(const Board& board) {
    const T_RewardTaskCompleteInfo* row = tables().GetRewardTaskCompleteInfo(BoardsOwnTask);
    if (!row) return 0;
    const auto collected = std::ranges::count_if(
        board.tasks, [](const Task& task) { return task.id != BoardsOwnTask && task.collected; });
    return std::ranges::count_if(RewardTasks::milestoneSteps(*row),
                                 [=](int needed) { return needed && collected >= needed; });
}

void payForSteps(Account& me, const Task& own) {
    const T_RewardTaskCompleteInfo* row = tables().GetRewardTaskCompleteInfo(own.id);
    const std::vector<Goods> rewards = row ? seenBy(me).milestoneRewards(*row) : std::vector<Goods>();
    for (size_t step = own.collected; step < std::min<size_t>(own.done, rewards.size()); ++step)
        give(me, rewards[step]);
}

void collect(Account& me, const MSG_REQUEST_VALUE& m) {
    Board& board = me.get<Board>();
    if (m.value == TimeLeftAward) return payForTimeLeft(me);
    Task* task = board.find(uint16_t(m.value));
    if (!task || task->done <= task->collected) return;
    if (task->id == BoardsOwnTask) {
        payForSteps(me, *task);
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
    Task* own = board.find(BoardsOwnTask);
    const auto reached = stepsReached(board);
    if (own && reached != own->done) {
        own->done = uint8_t(reached);
        sendTask(me, *own);
    }
    payForFullBoard(me);
}

// Pays for something that is limited for each day, and costs more each time. False if it isn't possible.
bool mayPay(Account& me, int16_t& uses) {
    if (uses >= tables().rewardTaskUsesMax(RewardTaskTables::QuickFinish) ||
        !pay(me, Sparks, tables().GetRTQuickFinishCost(uses + 1)))
        return false;
    ++uses;
    return true;
}

void finishAtOnce(Account& me, const MSG_REQUEST_VALUE& m) {
    Board& board = me.get<Board>();
    Task* task = openTask(me, m.value);
    if (task && tables().GetRewardTaskInfo(task->id)->UseCash && mayPay(me, board.quickFinishes))
        finish(me, *task);
    sendBoard(me);
}

void donate(Account& me, const MSG_REQUEST_VALUE& m) {
    Task* task = openTask(me, m.value);
    const T_RewardTaskInfo* row = task ? tables().GetRewardTaskInfo(task->id) : nullptr;
    if (!row || row->MakeId != RewardTasks::TakesResources) return sendBoard(me);
    const int needed = seenBy(me).needed(*row);
    if (needed > 0 &&
        payWithSparks(me, row->TaskType == RewardTasks::TakesCoins ? Coins : Dew, needed, SparksHelp))
        finish(me, *task);
}

// Donates soldiers for a task. They are removed from the barracks.
void sendSoldiers(Account& me, const MSG_REQUEST_DONATESOLDIERTASK& request) {
    Task* task = openTask(me, request.task);
    if (!task || tables().GetRewardTaskInfo(task->id)->MakeId != RewardTasks::TakesSoldiers) return;
    MSG_RESP_DONATESOLDIERTASK m{};
    int worth = 0;
    for (auto [zero, soldier, count] : Message::entries(request.soldiers, request.count)) {
        int wanted = count;
        const T_SoldierInfo* row = tables().GetSoldierInfo(soldier);
        if (!row) continue;
        Barracks& barracks = me.get<Barracks>();
        for (auto& [yard, soldiers] : barracks.soldiers) {
            const int go = std::min<int>(wanted, soldiers[soldier]);
            if (go < 1 || size_t(m.count) >= std::size(m.given)) continue;
            wanted -= go;
            soldiers[soldier] = uint16_t(soldiers[soldier] - go);
            const size_t level = std::min<size_t>(barracks.levels[soldier], row->levels.size() - 1);
            worth += go * row->levels[level].donate_Value;
            m.given[m.count++] = {uint16_t(yard), soldier, uint16_t(go)};
        }
    }
    me.send(m, m.given, m.count);
    advance(me, *task, uint32_t(worth));
}

void renewNow(Account& me) {  // message 1926
    if (me.get<Board>().state != RewardTasks::NoBoard) return sendBoard(me);
    if (payWithSparks(me, Coins, RewardTasks::FirstBoardPrice, SparksHelp)) renewBoard(me);
}

void payForNewBoard(Account& me) {  // message 1921
    Board& board = me.get<Board>();
    if (board.state == RewardTasks::Pausing && mayPay(me, board.refreshes)) startBoard(me);
    sendBoard(me);
}

// --- Items from the bag

// Uses a stamp, which completes a task that sparks could complete, too. It works once for each board.
void stampTask(Account& me, const MSG_REQUEST_USEITEM& m) {
    constexpr int once = 1;
    Board& board = me.get<Board>();
    Task* task = openTask(me, m.target);
    if (!task || !tables().GetRewardTaskInfo(task->id)->UseCash || board.stamps >= once) return;
    if (!countOf(me, DoneStamp)) return;
    ++board.stamps;
    finish(me, *task);
    useUp(me, {DoneStamp, 1});
}

void endPause(Account& me, const MSG_REQUEST_USEITEM&) {
    constexpr int aDay = 3;
    Board& board = me.get<Board>();
    if (board.state != RewardTasks::Pausing || board.slips >= aDay || !countOf(me, NewTaskSlip)) return;
    ++board.slips;
    renewBoard(me);
    useUp(me, {NewTaskSlip, 1});
}

}  // namespace

void advanceTasks(Account& me, int kind, int count) {
    for (Task& task : me.get<Board>().tasks)
        if (task.id / 100 == kind) advance(me, task, uint32_t(count));
}

void renewBoard(Account& me) {
    startBoard(me);
    sendBoard(me);
}

void InstallRewardTask() {
    whenUseRequested(DoneStamp, stampTask);
    whenUseRequested(NewTaskSlip, endPause);
    inRoleInfo([](Account& me, MSG_RESP_ROLEINFO& m) {
        m.itemUseLimit = me.get<Board>().stamps;
        m.itemUseTimes = me.get<Board>().slips;
    });
    atLogin([](Account& me) {
        Board& board = me.get<Board>();
        if (board.state == RewardTasks::NoBoard && me.userId != Newcomer) startBoard(me);
        sendBoard(me);
        if (board.state != RewardTasks::NoBoard) return;
        // A newcomer who hasn't bought a board gets his first one at a login after the first day.
        if (!board.nextDay) board.nextDay = midnight();
        if (now() >= board.nextDay) renewBoard(me);
    });
    eachStep([](Account& me) {
        Board& board = me.get<Board>();
        if (board.state != RewardTasks::NoBoard && now() >= board.nextDay) {
            board.nextDay = midnight();
            board.slips = 0;
            if (std::exchange(board.quickFinishes, int16_t(0)) + std::exchange(board.refreshes, int16_t(0)))
                sendBoard(me);
        }
        if (board.state == RewardTasks::NoBoard || now() < board.until) return;
        if (board.state == RewardTasks::Running) {
            board.state = RewardTasks::Pausing;
            board.until += seconds(PauseLasts);
        }
        // If the player was away during the pause, too, the next board begins at once.
        if (now() >= board.until) startBoard(me);
        sendBoard(me);
    });
    on(1917, collect);
    on(1920, finishAtOnce);
    on(1921, payForNewBoard);
    on(1923, donate);
    on(sendSoldiers);
    on(1926, renewNow);
    on(1927, [](Account& me) {
        sendBoard(me);
        tellTimeAward(me);
    });
}

}  // namespace sample
