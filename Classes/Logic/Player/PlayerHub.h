// Calls functions of all features at the main player's events: at a login they clear their data, and then
// read the role snapshot; and they are called once a second and on each new day. Functions with a row in
// PlayerRows.inc run first, in the order of the rows. Only features that depend on others need a row.
#pragma once

#include <cstdint>
#include <functional>
#include <string>
#include <vector>

struct MSG_RESP_ROLEINFO;

namespace PlayerHub {

// At a login, before its data arrive: clears a feature's data.
enum class Clear : int {
#define CLEAR(row) row,
#include "Classes/Logic/Player/PlayerRows.inc"
    Count
};

// Once a second, with the seconds that have passed.
enum class Tick {
#define TICK(row) row,
#include "Classes/Logic/Player/PlayerRows.inc"
    Count
};

// On each new day: refreshes what a feature counts by day.
enum class Daily {
#define DAILY(row) row,
#include "Classes/Logic/Player/PlayerRows.inc"
    Count
};

// After a login: reads a feature's fields from the player's role snapshot.
enum class Snapshot {
#define SNAPSHOT(row) row,
#include "Classes/Logic/Player/PlayerRows.inc"
    Count
};

void on(Clear step, std::function<void()> clear);
void on(Tick step, std::function<void(float)> update);
void on(Daily step, std::function<void()> refresh);
void on(Snapshot step, std::function<void(const MSG_RESP_ROLEINFO&)> fill);
void onClear(std::function<void()> clear);
void onTick(std::function<void(float)> update);
void onNewDay(std::function<void()> refresh);
// For screens that show a value of the player. The argument is an E_UpdatePlayerType.
void onValue(std::function<void(int)> refresh);
// For screens with countdowns: called once a second, in accelerated battles in each frame.
void onRefreshUI(std::function<void(float)> update);

// Rows for which no feature has set a function.
std::vector<std::string> missing();

// Called by `Player`.
void clear(int64_t user);
// For functions that `clear` calls: whether the user is another one than at the call before.
bool isNewUser();
void tick(float seconds);
void daily();
void fill(const MSG_RESP_ROLEINFO& role);
void valueChanged(int type);
void refreshUI(float seconds);

}  // namespace PlayerHub
