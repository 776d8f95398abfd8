// Raids, there and back.
#pragma once

#include "server/Account.h"

namespace sample {

struct Grudges {
    std::vector<int64_t> against;  // whom the player has robbed since they last came
    int64_t lastMinute = 0;        // that he was seen
    auto fields() { return std::tie(against, lastMinute); }
};

struct Fight {
    int percent = 0;  // destroyed
    bool lampFell = false;
    int32_t money = 0, crystal = 0;  // robbed
    std::string units;               // whom both sides have lost, as reports write it
    std::string video;
};
// The attacker's whole army against the defender's town, played by the game's own rules from this seed.
Fight fight(Account& attacker, Account& defender, uint32_t seed);

// "id,count#id,count"; for heroes their level.
std::string listOf(const std::map<int32_t, int>& units);

}  // namespace sample
