// The boss whom a guild fights, a Grumble, and the damage that each member has done to him.
#pragma once

#include "Classes/Data/StaticDB.h"
#include "server/Feature.h"
#include "server/Guild.h"

namespace sample {

struct ClubBoss {
    uint8_t boss = 0;  // the boss who is being fought, or was last
    bool isHere = false;
    double ends = 0,                     // when the boss leaves, even if he isn't beaten
        nextHelp = 0,                    // when a simulated member may fight him next
        restEnds = 0;                    // until then members can't wake a boss of `restingType`
    uint8_t restingType = 0;             // `GuildBoss::Type`; 0: none
    std::vector<int32_t> hp;             // HP that the boss has left; two numbers for a pair
    std::map<int64_t, uint32_t> damage;  // damage that each member has done
    // For each type of boss, first for `GuildBoss::Single`:
    int64_t doneOn[2] = {};           // on this day no more boss of this type can be woken
    uint8_t planned[2] = {},          // the boss who will wake up by himself; 0: none is planned
        slot[2] = {};                 // when he wakes up, in half hours since midnight
    std::map<int64_t, int32_t> paid;  // what members have been paid for their ranks so far
    auto fields() {
        return std::tie(boss, isHere, ends, nextHelp, restEnds, restingType, hp, damage, doneOn, planned,
                        slot, paid);
    }

    const T_ConsortiaBoss* row() const { return tables().GetConsortiaBossInfo(boss); }
    int64_t health() const {
        int64_t sum = 0;
        for (int32_t each : hp) sum += each;
        return sum;
    }
    // Returns the members who have damaged him. The most damage comes first.
    std::vector<std::pair<int64_t, uint32_t>> ranks() const {
        std::vector<std::pair<int64_t, uint32_t>> all(damage.begin(), damage.end());
        std::stable_sort(all.begin(), all.end(), [](auto& a, auto& b) { return a.second > b.second; });
        return all;
    }
};

ClubBoss& bossOf(World& world, const Club& club);

}  // namespace sample
