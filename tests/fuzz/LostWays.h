// Screens and requests that LostAnswersTest.cpp treats in a special way.
#pragma once

#include <cstdint>
#include <functional>
#include <map>
#include <set>
#include <string>
#include <utility>
#include <vector>

#include "server/Account.h"
#include "tools/sheet/Samples.h"

namespace lost {

// Windows and requests that are exceptions: LostWays.cpp explains each list.
extern const std::set<std::string> mayOpenUnasked, alwaysOpen, needSubject;
extern const std::set<uint16_t> mayOpenLate, doneWithoutAnswer, taskMayBeGone, triedInEachMode;

// Pages and selections that the test opens by a function instead of a tap, by the name of their screen.
const std::multimap<std::string, Page>& moments();
// Taps that the test doesn't find by itself: the screen, and the path.
extern const std::vector<std::pair<std::string, std::string>> longWays;
// Requests that the test's taps can't cause, by what they need.
extern const std::vector<std::pair<std::string, std::vector<uint16_t>>> outOfReach;

// How to bring the game to send a request that the test doesn't find by tapping the buttons of a screen.
struct Chance {
    uint16_t request;
    std::string screen, taps;                          // in the form that TapWalk.h describes
    std::function<void(sample::Account&)> first = {};  // prepares the account on the servers, once
    std::function<void()> open = {};                   // instead of just opening `screen`
    bool asksAgain = true;                             // sent again if the first one was lost
    bool needsLogin = false;                           // the changes of `first` reach the game at a login
};
// Most of `chancesAtHome` need only the town; most of `chancesOutside` need another map or other players.
std::vector<Chance> chancesAtHome();
std::vector<Chance> chancesOutside();

}  // namespace lost
