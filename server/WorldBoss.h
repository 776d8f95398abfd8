// The world boss of today, and what each player has done against him.
#pragma once

#include <array>

#include "Classes/Net/NetCenter/WorldBossMessages.h"
#include "server/TownField.h"

struct T_WB_Leader;

namespace sample {

struct WorldBoss {  // in World::sharedData()
    int64_t day = 0;
    double seen = 0;  // the time of day by which the neighbours' share is counted
    std::array<double, WBActivities> done{};
    std::array<double, WBActivities> counted{};  // until when; 0: it isn't over
    auto fields() { return std::tie(day, seen, done, counted); }
};

struct BossShare {
    int64_t day = 0, lastLegion = 0, legion = 0, leader = 0;
    uint32_t lastScore = 0, score = 0, donation = 0;
    uint16_t kills = 0, collected = 0;
    std::array<uint32_t, 4> donated{};
    std::array<uint8_t, WBActivities> challenges{};
    auto fields() {
        return std::tie(day, lastLegion, legion, leader, lastScore, score, donation, kills, collected,
                        donated, challenges);
    }
};

// A good town does about as much in a day as the best of the neighbours.
inline constexpr int64_t ActivityTotals[WBActivities] = {2'400'000, 9'000, 60'000, 800'000};

// What the best of the neighbours does of all that.
inline constexpr int64_t BestOnesPart = 40;

WorldBoss& bossOf(World& world);
BossShare& shareOf(Account& me);
bool isOver(const WorldBoss& boss, int activity);
void addDamage(WorldBoss& boss, int activity, double amount);
const T_WB_Leader& leaderOn(int64_t day);

// Why a challenge isn't to be had now; 0: it is, and one is gone.
uint8_t challenge(Account& me, int activity);
void tellBoss(Account& me);  // everybody's part

// The town that he has laid out against the legion. Nothing when he can't have it.
std::optional<OwnTown> laidTown(Account& me);

}  // namespace sample
