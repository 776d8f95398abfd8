// The world boss of today, and what each player has done against him.
#pragma once

#include <array>
#include <optional>

#include "Classes/Net/NetCenter/WorldBossMessages.h"
#include "server/TownField.h"

struct T_WB_Leader;

namespace sample {

// What all players have done together. It is stored in `World::sharedData()`.
struct WorldBoss {
    int64_t day = 0;  // the day of all these values, as `today` returns it
    double seen = 0;  // second of the day up to which simulated players have fought
    std::array<double, WBActivities> done{};
    std::array<double, WBActivities> counted{};  // when prizes can be collected, by `now()`; 0: it still runs
    auto fields() { return std::tie(day, seen, done, counted); }
};

// What one player has done against the boss.
struct BossShare {
    int64_t day = 0;         // the day of all these values, as `today` returns it
    int64_t lastLegion = 0;  // the player's damage to the legion in his last finished battle
    int64_t legion = 0;      // his damage to the legion in his best battle
    int64_t leader = 0;      // his damage to the leader in his best battle
    uint32_t lastScore = 0;  // points of his last series of small games
    uint32_t score = 0;      // points of all his small games
    uint32_t donation = 0;   // points of his donations
    uint16_t kills = 0;      // how often the leader died in the player's best battle against him
    uint16_t collected = 0;  // a bit for each activity whose prize he has collected
    std::array<uint32_t, WBResources> donated{};     // amounts, in the order of `WB_Resource`
    std::array<uint8_t, WBActivities> challenges{};  // challenges left today, by activity
    auto fields() {
        return std::tie(day, lastLegion, legion, leader, lastScore, score, donation, kills, collected,
                        donated, challenges);
    }
};

// The total that all players together have to reach in each activity.
inline constexpr int64_t ActivityTotals[] = {2'400'000, 9'000, 60'000, 800'000};  // by `WB_ActivityType`
static_assert(std::size(ActivityTotals) == WBActivities);

// The total divided by this is what the best simulated player does.
inline constexpr int64_t BestOnesPart = 40;

// If a new day has begun, both functions first reset the values.
WorldBoss& bossOf(World& world);
BossShare& shareOf(Account& me);
// `activity`: a `WB_ActivityType`. It is over once all players together have reached its total.
bool isOver(const WorldBoss& boss, int activity);
void addToTotal(WorldBoss& boss, int activity, double amount);
const T_WB_Leader& leaderOn(int64_t day);  // each day has another leader

// Uses one of the player's challenges, or returns the reason why he can't have one now.
WB_Challenge::Result useChallenge(Account& me, int activity);
void sendTotals(Account& me);  // sends what all players have done together

// Takes the layout that the player has sent for his defence against the legion; none if it isn't valid, or
// was already taken.
std::optional<OwnTown> laidTown(Account& me);

}  // namespace sample
