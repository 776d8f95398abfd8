// The activities against the world boss, which the tables, the messages and the game share.
#pragma once

#include <cstdint>

// Lists with `WBActivities` entries are in this order.
enum WB_ActivityType : int {
    WBLegion = 0,    // waves of the boss's legion attack a town that the player lays out
    WBTrick = 1,     // a quiz
    WBDonation = 2,  // players give resources
    WBLeader = 3     // the player attacks the legion's leader
};
constexpr int WBActivities = 4;
// The id of an activity's rewards in `WorldTables`.
constexpr uint8_t rewardTableOf(int activity) { return uint8_t(activity + 1); }
