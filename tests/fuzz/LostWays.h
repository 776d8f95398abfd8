// Screens and requests that LostAnswersTest.cpp treats in a special way, and what it can't find by itself.
#pragma once

#include <cstdint>
#include <functional>
#include <set>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

#include "server/Account.h"
#include "tools/sheet/Samples.h"

namespace lost {

// --- Windows, by the name of their screen

// Windows that may open unexpectedly. Most show what the player has received, which he has to learn even if
// the answer is late. The last ones belong to other windows.
extern const std::set<std::string> mayOpenUnasked;
// Windows that are always open in the town. They are tried only when it is their own turn.
extern const std::set<std::string> alwaysOpen;
// Windows that need the hero or question for which they open. The test doesn't open them by themselves.
extern const std::set<std::string> needSubject;

// --- Requests

// Accepted invitations: a late answer opens the team's room, as the player is now a member.
extern const std::set<uint16_t> mayOpenLate;
// Requests that the game counts as done before an answer arrives: line-ups, answers to a guild's invitation,
// invitations to a race, new and former friends. If one is lost, the next login shows the old state.
// `AskForContacts` loads the names of players, for which no screen waits.
extern const std::set<uint16_t> doneWithoutAnswer;
// Requests of the notice board: the sample servers may replace its tasks after a few seconds, so that a
// tapped task doesn't exist any more.
extern const std::set<uint16_t> taskMayBeGone;
// The result of a battle: it is tried in each mode, since each handles the answer differently.
extern const std::set<uint16_t> triedInEachMode;
// Requests that the test's taps can't cause, by what they need. With LOST_ONLY=all, the test prints which of
// them were never sent.
extern const std::vector<std::pair<std::string, std::vector<uint16_t>>> outOfReach;

// --- Ways to requests

// States of screens to which no button leads, such as a selected building in the town. Their buttons are
// tried, too.
const Pages& moments();
// Paths in which a state from `moments` isn't the first step. Each entry is a screen and a path as in
// TapWalk.h. The test doesn't find them by itself, since it opens these states only as the first step.
extern const std::vector<std::pair<std::string, std::string>> longWays;

// How to bring the game to send a request that the test doesn't find by tapping the buttons of a screen.
struct Chance {
    uint16_t request;
    std::string screen, taps;                            // in the form that TapWalk.h describes
    std::function<void(sample::Account&)> prepare = {};  // changes the account on the servers, once
    std::function<void()> open = {};                     // instead of just opening `screen`
    bool asksAgain = true;                               // sent again if the first one was lost
    // The game gets the changes of `prepare` only at a login.
    bool needsLogin = false;
};
// Most of `chancesAtHome` need only the town, the others a map or other players.
std::vector<Chance> chancesAtHome();
std::vector<Chance> chancesOnMaps();
std::vector<Chance> chancesWithOthers();

// --- For the functions of these chances

// A value for `taps` if `open` has done everything: no control has this path, so that only the OK of a
// question is tapped.
constexpr const char* Nothing = "-";
// Waits until the condition is true. False if that takes too long.
bool soon(const std::function<bool()>& condition);
// Enters a mode of modes::all() from the town, as a player does. `openMode` first opens the town's own
// display, which is closed when `open` is called.
void enterMode(std::string_view name);
void openMode(std::string_view name);

}  // namespace lost
