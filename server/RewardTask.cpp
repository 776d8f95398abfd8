// The Notice Board: a handful of tasks for some hours, then a pause.
#include "server/RewardTask.h"

#include <algorithm>
#include <cstdlib>
#include <string>
#include <utility>

#include "Classes/Data/ItemKinds.h"
#include "Classes/Data/SharedRules.h"
#include "Classes/Data/StaticDB.h"
#include "Classes/Logic/RewardTask/RewardTasks.h"
#include "Classes/Net/NetCenter/BagMessages.h"
#include "Classes/Net/NetCenter/RewardTaskMessages.h"
#include "Classes/Net/NetCenter/TownMessages.h"
#include "server/Barracks.h"
#include "server/Deeds.h"
#include "server/EggLoft.h"
#include "server/Feature.h"
#include "server/Rewards.h"

namespace sample {

namespace {

constexpr int BoardHangs = 8 * Hour, PauseLasts = 2 * Hour;
constexpr bool SparksHelp = true;          // sparks pay for what is missing of other prices
constexpr uint16_t BoardsOwnTask = 20101;  // the board's own task: to collect the rewards of its other tasks
constexpr uint16_t TimeLeftAward = 20001;  // the id of the reward that `TimeAward` describes

// The id of a task is its kind, followed by two digits for its stars.
constexpr int kindOf(uint16_t task) { return task / 100; }
// The tasks that a board can have. Each board has the first few of them (`placesOf`).
constexpr uint16_t possibleTasks[] = {
    10101,  // a victory on the Fog Road
    11001,  // some coins
    10701,  // a spell
    10301,  // a raid
    11802,  // new heroes
    10801,  // a night on the hedge
    11101,  // soldiers
    10102,  // victories on the Fog Road
    11002,  // many coins
    10302,  // raids
};

using Task = ExtBattleTask;

struct Board {
    int16_t state = RewardTasks::NoBoard;      // a `RewardTasks::State`
    int16_t quickFinishes = 0, refreshes = 0;  // paid for today: tasks finished at once, and new boards
    double until = 0;                          // end of `state`
    std::vector<Task> tasks;                   // the last one is `BoardsOwnTask`
    uint8_t slips = 0;                         // New Task Slips used today
    double nextDay = 0;                        // when `quickFinishes`, `refreshes` and `slips` are reset
    uint8_t stamps = 0;                        // Done Stamps used on this board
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
    uint32_t seconds = 0;  // how much of the board's time is left
    int32_t ribbons = 0;   // the reward; 0: there is none, or it is paid
    double told = 0;       // when the game was last told about the reward
};

const T_RewardTaskInfo* rowOf(const Task& task) { return tables().GetRewardTaskInfo(task.id); }

void payTimeAward(Account& me) {
    if (const int32_t won = std::exchange(me.get<TimeAward>().ribbons, 0)) earn(me, Ribbons, won);
}

// How many tasks the board has: the player's battle power adds some.
size_t placesOf(Account& me) {
    constexpr size_t always = 3;
    size_t places = always;
    while (places < std::size(possibleTasks) &&
           int64_t(me.get<Profile>().battlePower()) >= tables().GetRTOpenPower(uint8_t(places)))
        ++places;
    return places;
}

void startBoard(Account& me) {
    Board& board = me.get<Board>();
    payTimeAward(me);
    board.state = RewardTasks::Running;
    board.until = now() + seconds(BoardHangs);
    board.stamps = 0;
    board.tasks.clear();
    for (size_t i = 0; i < placesOf(me); ++i) board.tasks.push_back({.id = possibleTasks[i]});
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

// Tells the game that the player can take this reward: at most every 5 seconds, as his request for it may
// still be on its way.
void tellTimeAward(Account& me) {
    constexpr double pause = ms(5);
    TimeAward& award = me.get<TimeAward>();
    if (!award.ribbons || now() - award.told < pause) return;
    award.told = now();
    me.send(MSG_RESP_REMAINTIMETASKAWARD{.task = TimeLeftAward, .remaining = award.seconds});
}

void sendTask(Account& me, const Task& task) { me.send(MSG_RESP_UPDATEBATTLETASKINFO{.task = task}); }

void advance(Account& me, Task& task, uint32_t by) {
    const T_RewardTaskInfo* row = rowOf(task);
    if (!row || task.done || !by) return;
    task.progress = std::min<uint32_t>(task.progress + by, row->Condition_Num);
    task.done = task.progress >= row->Condition_Num;
    sendTask(me, task);
}

// Returns the task with this id; null if it is done, not on the current board, or missing in the tables.
Task* openTask(Account& me, int32_t id) {
    Board& board = me.get<Board>();
    Task* task = board.state == RewardTasks::Running ? board.find(uint16_t(id)) : nullptr;
    return task && !task->done && rowOf(*task) ? task : nullptr;
}

void finish(Account& me, Task& task) {
    task.done = 1;
    sendTask(me, task);
}

// If the player has collected everything before the board's time is over, offers him the reward for that.
void offerTimeAward(Account& me) {
    const Board& board = me.get<Board>();
    const T_RewardTaskCompleteInfo* row = tables().GetRewardTaskCompleteInfo(TimeLeftAward);
    const auto left = uint32_t(secondsUntil(board.until));
    // The board's own task has several rewards. Those that the player hasn't reached yet don't count.
    const auto hasRewardLeft = [](const Task& task) {
        return task.id == BoardsOwnTask ? task.collected < task.done : !task.collected;
    };
    if (!row || !left || std::ranges::any_of(board.tasks, hasRewardLeft)) return;
    RewardTasks tasks = seenBy(me);
    tasks.RemainTimeTaskAward({.task = TimeLeftAward, .remaining = left});
    const TaskFactors factors{.perTask = row->QuestNum == 1, .forRemainingTime = true};
    me.get<TimeAward>() = {.seconds = left, .ribbons = tasks.amount(row->Honor, factors)};
    tellTimeAward(me);
}

// --- Rewards

void payForTask(Account& me, const T_RewardTaskInfo& row) {
    earn(me, Coins, std::atoi(row.Gold.c_str()));
    earn(me, Dew, std::atoi(row.Crystal.c_str()));
    earn(me, Ribbons, std::atoi(row.Honor.c_str()));
    if (row.ItemID) put(me, row.ItemID, row.ItemNum);
    did(me, Deed::BoardTask);
    countTaskForDraws(me);
}

// Pays the rewards of the board's own task that the player has reached and not yet collected.
void payForSteps(Account& me, const Task& own) {
    const T_RewardTaskCompleteInfo* row = tables().GetRewardTaskCompleteInfo(own.id);
    const std::vector<Goods> rewards = row ? seenBy(me).milestoneRewards(*row) : std::vector<Goods>();
    for (size_t step = own.collected; step < std::min<size_t>(own.done, rewards.size()); ++step)
        give(me, rewards[step]);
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

void updateSteps(Account& me) {
    Board& board = me.get<Board>();
    Task* own = board.find(BoardsOwnTask);
    const auto reached = stepsReached(board);
    if (!own || reached == own->done) return;
    own->done = uint8_t(reached);
    sendTask(me, *own);
}

void collect(Account& me, const MSG_REQUEST_VALUE& m) {
    if (m.value == TimeLeftAward) return payTimeAward(me);
    Task* task = me.get<Board>().find(uint16_t(m.value));
    if (!task || task->done <= task->collected) return;
    if (task->id == BoardsOwnTask)
        payForSteps(me, *task);
    else if (const T_RewardTaskInfo* row = rowOf(*task))
        payForTask(me, *row);
    else
        return;
    task->collected = task->done;
    sendTask(me, *task);
    updateSteps(me);
    offerTimeAward(me);
}

// --- Paying and donating

// Pays for finishing a task at once, or for a new board: `uses` counts how often the player has done so
// today. Both have the same limit and the same prices, which rise with each use. False if it isn't possible.
bool payForUse(Account& me, int16_t& uses) {
    if (uses >= tables().rewardTaskUsesMax(RewardTaskTables::QuickFinish) ||
        !pay(me, Sparks, tables().GetRTQuickFinishCost(uses + 1)))
        return false;
    ++uses;
    return true;
}

void finishAtOnce(Account& me, const MSG_REQUEST_VALUE& m) {
    Task* task = openTask(me, m.value);
    if (task && rowOf(*task)->UseCash && payForUse(me, me.get<Board>().quickFinishes)) finish(me, *task);
    sendBoard(me);
}

void donateResources(Account& me, const MSG_REQUEST_VALUE& m) {
    Task* task = openTask(me, m.value);
    const T_RewardTaskInfo* row = task ? rowOf(*task) : nullptr;
    if (!row || row->MakeId != RewardTasks::TakesResources) return sendBoard(me);
    const int needed = seenBy(me).needed(*row);
    const Money kind = row->TaskType == RewardTasks::TakesCoins ? Coins : Dew;
    if (needed > 0 && payWithSparks(me, kind, needed, SparksHelp)) finish(me, *task);
}

// Removes up to `wanted` soldiers of a kind from the barracks, and adds them to `taken`. Returns how much
// progress they bring to the task.
int takeSoldiers(Account& me, uint16_t soldier, int wanted, MSG_RESP_DONATESOLDIERTASK& taken) {
    const T_SoldierInfo* row = tables().GetSoldierInfo(soldier);
    if (!row) return 0;
    int progress = 0;
    Barracks& barracks = me.get<Barracks>();
    for (auto& [yard, soldiers] : barracks.soldiers) {
        const int count = std::min<int>(wanted, soldiers[soldier]);
        if (count < 1 || size_t(taken.count) >= std::size(taken.given)) continue;
        wanted -= count;
        soldiers[soldier] = uint16_t(soldiers[soldier] - count);
        const size_t level = std::min<size_t>(barracks.levels[soldier], row->levels.size() - 1);
        progress += count * row->levels[level].donate_Value;
        taken.given[taken.count++] = {
            .barracks = uint16_t(yard), .soldier = soldier, .count = uint16_t(count)};
    }
    return progress;
}

bool takesKind(const T_RewardTaskInfo& task, uint16_t soldier) {
    const std::string kinds = "," + task.soilderId + ",";
    return kinds.find("," + std::to_string(soldier) + ",") != std::string::npos;
}

void donateSoldiers(Account& me, const MSG_REQUEST_DONATESOLDIERTASK& request) {
    Task* task = openTask(me, request.task);
    if (!task || rowOf(*task)->MakeId != RewardTasks::TakesSoldiers) return;
    MSG_RESP_DONATESOLDIERTASK m{};
    int progress = 0;
    for (const DonateSoldier& offer : Message::entries(request.soldiers, request.count))
        if (takesKind(*rowOf(*task), offer.soldier))
            progress += takeSoldiers(me, offer.soldier, offer.count, m);
    me.send(m, m.given, m.count);
    advance(me, *task, uint32_t(progress));
}

// Sells the player his first board for coins.
void buyFirstBoard(Account& me) {
    if (me.get<Board>().state != RewardTasks::NoBoard) return sendBoard(me);
    if (payWithSparks(me, Coins, RewardTasks::FirstBoardPrice, SparksHelp)) renewBoard(me);
}

// If the player has no board because of the pause between two boards, sells him the next one for sparks.
void buyNextBoard(Account& me) {
    Board& board = me.get<Board>();
    if (board.state == RewardTasks::Pausing && payForUse(me, board.refreshes)) startBoard(me);
    sendBoard(me);
}

// --- Items from the bag

// Uses a Done Stamp, which completes a task that sparks could complete, too.
void stampTask(Account& me, const MSG_REQUEST_USEITEM& m) {
    Board& board = me.get<Board>();
    Task* task = openTask(me, m.target);
    if (!task || !rowOf(*task)->UseCash || board.stamps >= StampsPerBoard || !countOf(me, DoneStamp)) return;
    ++board.stamps;
    finish(me, *task);
    useUp(me, {DoneStamp, 1});
}

// Uses a New Task Slip.
void endPause(Account& me, const MSG_REQUEST_USEITEM&) {
    Board& board = me.get<Board>();
    if (board.state != RewardTasks::Pausing || board.slips >= SlipsPerDay || !countOf(me, NewTaskSlip))
        return;
    ++board.slips;
    renewBoard(me);
    useUp(me, {NewTaskSlip, 1});
}

// --- Time

// A newcomer has no board at first: he buys one, or gets one at a login after the first day.
void logIn(Account& me) {
    Board& board = me.get<Board>();
    if (board.state == RewardTasks::NoBoard && me.userId != Newcomer) startBoard(me);
    sendBoard(me);
    if (board.state != RewardTasks::NoBoard) return;
    if (!board.nextDay) board.nextDay = midnight();
    if (now() >= board.nextDay) renewBoard(me);
}

void beginDay(Account& me) {
    Board& board = me.get<Board>();
    board.nextDay = midnight();
    board.slips = 0;
    const bool hasPaid = board.quickFinishes || board.refreshes;
    board.quickFinishes = board.refreshes = 0;
    if (hasPaid) sendBoard(me);
}

void checkTime(Account& me) {
    Board& board = me.get<Board>();
    if (board.state == RewardTasks::NoBoard) return;
    if (now() >= board.nextDay) beginDay(me);
    if (now() < board.until) return;
    if (board.state == RewardTasks::Running) {
        board.state = RewardTasks::Pausing;
        board.until += seconds(PauseLasts);
    }
    // If the player was away during the pause, too, the next board begins at once.
    if (now() >= board.until) startBoard(me);
    sendBoard(me);
}

}  // namespace

void advanceTasks(Account& me, int kind, int count) {
    for (Task& task : me.get<Board>().tasks)
        if (kindOf(task.id) == kind) advance(me, task, uint32_t(count));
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
    atLogin(logIn);
    eachStep(checkTime);
    on(1917, collect);
    on(1920, finishAtOnce);
    on(1921, buyNextBoard);
    on(1923, donateResources);
    on(donateSoldiers);
    on(1926, buyFirstBoard);
    on(1927, [](Account& me) {
        sendBoard(me);
        tellTimeAward(me);
    });
}

}  // namespace sample
