// The Notice Board: a handful of tasks for some hours, then a pause.
#include <algorithm>

#include "server/Feature.h"

namespace sample {

namespace {

constexpr int16_t Running = 1, Pausing = 2;
constexpr double BoardHours = 8, PauseHours = 2, Hour = 3600;
constexpr uint16_t BoardsOwnTask = 20101;
constexpr uint16_t pinned[] = {10101, 10301, 10602, 10701, 10801, 11001, 11002};
constexpr int steps[] = {3, 6, 10};                   // collected tasks that the board itself pays for
constexpr int donations[] = {5'000, 20'000, 50'000};  // by the task's stars

struct Task {  // as it is sent
    uint32_t progress = 0;
    uint16_t id = 0;
    uint8_t done = 0, collected = 0;
};

struct Board {
    int16_t state = 0, quickFinishes = 0, refreshes = 0;
    double until = 0;
    std::vector<Task> tasks;
    auto fields() { return std::tie(state, quickFinishes, refreshes, until, tasks); }
    Task* find(uint16_t id) {
        for (Task& task : tasks)
            if (task.id == id) return &task;
        return nullptr;
    }
};

void pinUp(Board& board) {
    board.state = Running;
    board.until = now() + seconds(BoardHours * Hour);
    board.tasks.clear();
    for (uint16_t id : pinned) board.tasks.push_back({0, id});
    board.tasks[0] = {1, pinned[0], 1, 0};  // one to begin with
    board.tasks.push_back({0, BoardsOwnTask});
}

void sendBoard(Account& me) {
    struct MSG_RESP_EXTBATTLETASKINFO {  // 1914
        MsgHead head;
        int16_t state, count;
        int64_t user;
        int16_t quickFinishes, refreshes;
        int32_t seconds;
        uint32_t scale;
        Task tasks[16];
    } m{};
    Board& board = me.get<Board>();
    m.head = {sizeof m, 1914};
    m.state = board.state;
    m.count = int16_t(std::min(board.tasks.size(), std::size(m.tasks)));
    m.user = me.userId;
    m.quickFinishes = board.quickFinishes;
    m.refreshes = board.refreshes;
    m.seconds = secondsUntil(board.until);
    m.scale = me.get<Profile>().level;
    std::copy_n(board.tasks.begin(), m.count, m.tasks);
    me.send(m);
}

void sendTask(Account& me, const Task& task) {
    struct MSG_RESP_UPDATEBATTLETASKINFO {  // 1916
        MsgHead head;
        Task task;
    };
    me.send(MSG_RESP_UPDATEBATTLETASKINFO{{sizeof(MSG_RESP_UPDATEBATTLETASKINFO), 1916}, task});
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
        const int stars = task->id % 100;
        earn(me, Coins, 3'000 * stars * stars);
        if (stars == 2) earn(me, Dew, 5'000);
        if (stars == 3) earn(me, Ribbons, 300), put(me, 201);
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
    if (!pay(me, Sparks, 10 * (board.quickFinishes + 1))) return;
    ++board.quickFinishes;
    finish(me, uint16_t(m.value));
    sendBoard(me);
}

void donate(Account& me, const MSG_REQUEST_VALUE& m) {
    const int stars = m.value % 100;
    if (stars < 1 || stars > 3 || !pay(me, Coins, donations[stars - 1])) return;
    finish(me, uint16_t(m.value));
}

void pinUpNew(Account& me, const MSG_REQUEST_PLAIN&) {
    Board& board = me.get<Board>();
    if (board.state == Pausing && !pay(me, Sparks, 10 * ++board.refreshes)) return;
    pinUp(board);
    sendBoard(me);
}

}  // namespace

void InstallRewardTask() {
    atLogin([](Account& me) {
        if (Board& board = me.get<Board>(); !board.state) pinUp(board);
        sendBoard(me);
    });
    eachStep([](Account& me) {
        Board& board = me.get<Board>();
        if (!board.state || now() < board.until) return;
        if (board.state == Running) {
            board.state = Pausing;
            board.until = now() + seconds(PauseHours * Hour);
        } else {
            pinUp(board);
        }
        sendBoard(me);
    });
    on(1917, collect);
    on(1920, finishAtOnce);
    on(1921, pinUpNew);
    on(1923, donate);
    on(1926, pinUpNew);
    on(1927, [](Account& me, const Message&) { sendBoard(me); });
}

}  // namespace sample
