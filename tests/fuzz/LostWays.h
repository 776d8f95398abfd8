// Where the test of lost answers goes, and what it knows of single requests.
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

extern const std::set<std::string> comeByThemselves, alwaysThere, opensForSomething;
extern const std::set<uint16_t> opensLate, countAtOnce, comeAndGo, eachModeWaits;

// What screens have no button for, by their names.
const std::multimap<std::string, Page>& moments();
// What takes more than one new button after the other: the screen, and the taps.
extern const std::vector<std::pair<std::string, std::string>> longWays;
// What no tap brings about, by what it is wanting.
extern const std::vector<std::pair<std::string, std::vector<uint16_t>>> outOfReach;

// What can only be asked for once the account is ready for it.
struct Chance {
    uint16_t request;
    std::string screen, taps;                          // as TapWalk.h has them
    std::function<void(sample::Account&)> first = {};  // once, in the town, the servers' part of it
    std::function<void()> open = {};                   // when the screen doesn't open by itself
    bool asksAgain = true;                             // if nobody has heard of it
    bool comesHome = false;                            // his game hears of it with the next login
};
// In his town, and out on the maps.
std::vector<Chance> chancesAtHome();
std::vector<Chance> chancesOutside();

}  // namespace lost
