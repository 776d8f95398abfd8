// The main player's life, to which every feature adds its part: emptied before a login, filled by the role
// snapshot, advanced once a second, refreshed every day. The steps run in the order of PlayerRows.inc, and after
// them those of whoever has no row there: only who depends on others needs one.
#pragma once

#include <cstdint>
#include <functional>
#include <string>
#include <vector>

struct MSG_RESP_ROLEINFO;

namespace PlayerHub {

// What a login starts without.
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

enum class Daily {
#define DAILY(row) row,
#include "Classes/Logic/Player/PlayerRows.inc"
    Count
};

// Fields of the player's own snapshot.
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
// Screens that show a value of the player: an E_UpdatePlayerType.
void onValue(std::function<void(int)> refresh);
// Screens with moving countdowns: once a second, every frame in fast battles.
void onRefreshUI(std::function<void(float)> update);

// Steps that no feature has taken yet.
std::vector<std::string> missing();

// The player's side.
void clear(int64_t user);
// While clear runs: whether somebody else signs in, not the same player again after a cut link.
bool isNewUser();
void tick(float seconds);
void daily();
void fill(const MSG_RESP_ROLEINFO& role);
void valueChanged(int type);
void refreshUI(float seconds);

}  // namespace PlayerHub
