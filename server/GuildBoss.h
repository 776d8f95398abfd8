// The boss whom a guild fights, a Grumble, and the damage that each member has done to him.
#pragma once

#include <algorithm>
#include <map>
#include <vector>

#include "Classes/Data/StaticDB.h"
#include "server/Feature.h"
#include "server/Guild.h"

namespace sample {

// Times are in milliseconds, as `now()` returns them.
struct ClubBoss {
    uint8_t boss = 0;                    // id of the boss who is being fought, or was last; 0: none yet
    bool isHere = false;                 // whether members can fight him now
    double ends = 0;                     // when the boss leaves, even if he isn't beaten
    double nextHelp = 0;                 // when a simulated member may fight him next
    std::vector<int32_t> hp;             // HP that the boss has left; two numbers for a pair
    std::map<int64_t, uint32_t> damage;  // damage that each member has done
    std::map<int64_t, int32_t> paid;     // what members have been paid for their ranks so far
    uint8_t restingType = 0;             // a `GuildBoss::Type` that can't be woken until `restEnds`; 0: none
    double restEnds = 0;
    // For each `GuildBoss::Type`, first for `Single`:
    int64_t doneOn[2] = {};   // on this day no more boss of this type can be woken
    uint8_t planned[2] = {};  // the boss who will wake up by himself; 0: none is planned
    uint8_t slot[2] = {};     // when he wakes up, in half hours since midnight
    auto fields() {
        return std::tie(boss, isHere, ends, nextHelp, restEnds, restingType, hp, damage, doneOn, planned,
                        slot, paid);
    }

    // The boss's row in the tables; null if there is none.
    const T_ConsortiaBoss* row() const { return tables().GetConsortiaBossInfo(boss); }
    int64_t health() const {  // the HP that are left, of both bosses of a pair
        int64_t sum = 0;
        for (int32_t each : hp) sum += each;
        return sum;
    }
    // Returns the members who have damaged him, with their damage. The most damage comes first.
    std::vector<std::pair<int64_t, uint32_t>> ranks() const {
        std::vector<std::pair<int64_t, uint32_t>> all(damage.begin(), damage.end());
        std::stable_sort(all.begin(), all.end(), [](auto& a, auto& b) { return a.second > b.second; });
        return all;
    }
};

// `hasBoss` and `markFoughtBosses` are declared in Guild.h.
ClubBoss& bossOf(World& world, const Club& club);

}  // namespace sample
