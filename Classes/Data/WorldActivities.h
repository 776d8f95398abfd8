// The activities against the world boss, which the tables, the messages and the game share.
#pragma once

#include <cstdint>

// Lists with `WBActivities` entries are in this order.
enum WB_ActivityType : int { WBLegion = 0, WBTrick = 1, WBDonation = 2, WBLeader = 3 };
constexpr int WBActivities = 4;
// The id of an activity's rewards in `WorldTables`.
constexpr uint8_t rewardTableOf(int activity) { return uint8_t(activity + 1); }
