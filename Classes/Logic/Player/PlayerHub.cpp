/*
 * Passes the events of a player's data on to the features that registered for them: clearing,
 * ticks, a new day, a role snapshot, changed values and screen updates. The first four have fixed
 * rows, one function each, which run in the order of their enum, followed by the listeners without
 * a row. The last two have just listeners. All registrations share one Rows object, and a function
 * must be registered before an event to receive it.
 */
#include "Classes/Logic/Player/PlayerHub.h"

#include <array>
#include <span>
#include <vector>

#include "Classes/Platform/base/Signal.h"
#include "engine/base/Log.h"

namespace {

// One function for each row, empty if the feature isn't installed; and functions without a row.
template <class Step, class... Args>
class Steps {
public:
    using Function = std::function<void(Args...)>;
    // Each row has only one function. A second one replaces it, which is logged as a mistake.
    void set(Step step, Function function) {
        // The mistake is only logged: the later function wins, and the earlier one is no longer
        // called.
        if (m_functions[size_t(step)]) engine::log("player hub: step %d has two owners", int(step));
        m_functions[size_t(step)] = std::move(function);
    }
    void listMissing(const char* kind, std::span<const char* const> names,
                     std::vector<std::string>& rows) const {
        // The index of a name serves as its step, so the names must be in the order of the enum
        // and no more than Step::Count.
        for (size_t i = 0; i < names.size(); ++i)
            if (!m_functions[i]) rows.push_back(std::string(kind) + " " + names[i]);
    }
    void add(Function function) { m_others.listen(std::move(function)); }
    // The arguments are passed on without std::move, since each function must get the same values.
    void run(Args... args) const {
        for (const Function& f : m_functions)
            if (f) f(args...);
        m_others(args...);
    }

private:
    std::array<Function, size_t(Step::Count)> m_functions;
    Signal<Args...> m_others;
};

// The names of the rows in PlayerRows.inc, with which `missing` lists rows without a function.
constexpr const char* clearNames[] = {
#define CLEAR(row) #row,
#include "Classes/Logic/Player/PlayerRows.inc"
};
constexpr const char* tickNames[] = {
#define TICK(row) #row,
#include "Classes/Logic/Player/PlayerRows.inc"
};
constexpr const char* dailyNames[] = {
#define DAILY(row) #row,
#include "Classes/Logic/Player/PlayerRows.inc"
};
constexpr const char* snapshotNames[] = {
#define SNAPSHOT(row) #row,
#include "Classes/Logic/Player/PlayerRows.inc"
};

int64_t lastUser = 0;
bool newUser = true;

struct Rows {
    Steps<PlayerHub::Clear> clear;
    Steps<PlayerHub::Tick, float> tick;
    Steps<PlayerHub::Daily> daily;
    Steps<PlayerHub::Snapshot, const MSG_RESP_ROLEINFO&> snapshot;
    Signal<int> values;
    Signal<float> screens;
};

// The object is made at the first call, so features can register during static initialisation,
// whatever the order of the source files.
Rows& rows() {
    static Rows all;
    return all;
}

}  // namespace

namespace PlayerHub {

void on(Clear step, std::function<void()> clear) { rows().clear.set(step, std::move(clear)); }
void on(Tick step, std::function<void(float)> update) { rows().tick.set(step, std::move(update)); }
void on(Daily step, std::function<void()> refresh) { rows().daily.set(step, std::move(refresh)); }
void on(Snapshot step, std::function<void(const MSG_RESP_ROLEINFO&)> fill) {
    rows().snapshot.set(step, std::move(fill));
}
void onClear(std::function<void()> clear) { rows().clear.add(std::move(clear)); }
void onTick(std::function<void(float)> update) { rows().tick.add(std::move(update)); }
void onNewDay(std::function<void()> refresh) { rows().daily.add(std::move(refresh)); }
void onValue(std::function<void(int)> refresh) { rows().values.listen(std::move(refresh)); }
void onRefreshUI(std::function<void(float)> update) { rows().screens.listen(std::move(update)); }

void clear(int64_t user) {
    // Set before the functions run, so that they can ask isNewUser what to keep. Clearing for
    // users 7, 7 and 9 gives true, false and true.
    newUser = user != lastUser;
    lastUser = user;
    rows().clear.run();
}
bool isNewUser() { return newUser; }
void tick(float seconds) { rows().tick.run(seconds); }
void daily() { rows().daily.run(); }
void fill(const MSG_RESP_ROLEINFO& role) { rows().snapshot.run(role); }
void valueChanged(int type) { rows().values(type); }
void refreshUI(float seconds) { rows().screens(seconds); }

// Lists rows such as "clear" plus the row's name; an empty result means that each row has a
// function. Listeners added through onClear, onTick or onNewDay don't fill a row.
std::vector<std::string> missing() {
    std::vector<std::string> all;
    rows().clear.listMissing("clear", clearNames, all);
    rows().tick.listMissing("tick", tickNames, all);
    rows().daily.listMissing("daily", dailyNames, all);
    rows().snapshot.listMissing("snapshot", snapshotNames, all);
    return all;
}

}  // namespace PlayerHub
