// Calculations and limits that the game and the servers share, since both must get the same results.
#pragma once

#include <algorithm>
#include <cstdint>

// Returns the seconds to train a soldier. `inTable` is the time in his table; `saved` is the percentage that
// the barracks save.
inline int32_t trainingSeconds(int32_t inTable, float saved) {
    // The small number makes up for rounding errors, which would turn whole seconds into one less.
    return int32_t(float(inTable) * ((1 - saved / 100) + 0.0000001f));
}

// Returns the seconds until a dead hero is revived. `saved` is the percentage that the altar saves.
inline float reviveSeconds(int level, int saved = 0) {
    constexpr int grownFrom = 40, perLevel = 10, perLevelOfGrown = 15;
    const int whole = level * (level < grownFrom ? perLevel : perLevelOfGrown);
    return float(whole) * float(100 - std::min(saved, 100)) / 100;
}

// Returns the price in coins to search for another opponent.
inline int32_t nextRivalPrice(int64_t battlePower) {
    constexpr int64_t least = 50, most = 500, powerPerCoin = 100;
    return int32_t(std::min(least + battlePower / powerPerCoin, most));
}

// Returns the seconds that a hero needs to bring fire home from another guild's flame. `speed` is
// `Move_Speed` in his table, or 0 if he isn't in the table.
inline int32_t secondsToFlame(int32_t speed) {
    constexpr int32_t distance = 90'000, usualSpeed = 1'000;
    return distance / (speed > 0 ? speed : usualSpeed);
}

// Seconds of a raid: first the raider may look around, then he has to fight.
constexpr int LookAroundSeconds = 30, RaidSeconds = 180;

// The percentage that has to be destroyed for one, two and three stars. If the Great Lamp was destroyed, an
// attack with one star gets two.
constexpr int PercentForStar[] = {50, 90, 100};
constexpr int starsFor(int percent, bool lampFell) {
    const auto& [one, two, three] = PercentForStar;
    if (percent >= three) return 3;
    if (percent < one) return 0;
    return percent >= two || lampFell ? 2 : 1;
}

// Messages about raids contain the percentage, and whether the Great Lamp was destroyed, in one byte.
constexpr uint8_t LampFell = 0x80;  // the bit above the percentage
constexpr uint8_t raidResult(int percent, bool lampFell) {
    return uint8_t(percent | (lampFell ? LampFell : 0));
}
constexpr int percentOf(uint8_t result) { return result & ~LampFell; }
constexpr int starsOf(uint8_t result) { return starsFor(percentOf(result), result & LampFell); }

constexpr int MostBuilders = 5;  // how many builders a player can have

// Returns what a guild pays from its wealth to finish the work on a building at once. `seconds`: what is
// left.
constexpr int guildFinishPrice(int seconds) { return (seconds + 1) / 2; }

// How often a player may exchange his opponent in the league for another one of the same stage. He gets these
// searches anew each day, and when he begins the league again.
constexpr uint8_t LeagueSearchesADay = 5;

// How many Done Stamps can be used on each Notice Board, and how many New Task Slips a day.
constexpr uint8_t StampsPerBoard = 1, SlipsPerDay = 3;

constexpr int LinesForBetterOne = 4;  // equal lines of verse that become one of the next level

// How many races on the Contest Green a player can have left. Until then he gets another one each hour.
constexpr int MostRaces = 5;

// After this many seconds an unopened parcel is deleted.
constexpr int32_t ParcelsKeptFor = 7 * 86'400;
