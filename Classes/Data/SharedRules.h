// What the game shows and the servers keep has to be the same: sums that both make, out of plain numbers.
#pragma once

#include <algorithm>
#include <cstdint>

// Seconds for one soldier, of those in his table: the yard saves some percent.
inline int32_t trainingSeconds(int32_t inTable, float saved) {
    // The little that is added keeps whole seconds whole.
    return int32_t(float(inTable) * ((1 - saved / 100) + 0.0000001f));
}

// Seconds that a hero rests who has fallen; the Calling Bell saves some percent.
inline float reviveSeconds(int level, int saved = 0) {
    constexpr int grown = 39;
    return float(level * (level > grown ? 15 : 10)) * float(100 - std::min(saved, 100)) / 100;
}

// Coins for a look at another town than the one that was found.
inline int32_t nextRivalPrice(int64_t battlePower) {
    return int32_t(std::min<int64_t>(battlePower / 100 + 50, 500));
}

// Seconds that a hero needs to another club's flame, by his row's Move_Speed. Whoever has no row is as quick as most.
inline int32_t secondsToFlame(int32_t speed) {
    constexpr int32_t way = 90'000, usual = 1'000;
    return way / (speed > 0 ? speed : usual);
}

// How much lies in ruins for each star of an attack, in percent. After the first one the Great Lamp is worth another.
constexpr int PercentForStar[] = {50, 90, 100};
constexpr int starsFor(int percent, bool lampFell) {
    const auto& [won, nearlyAll, all] = PercentForStar;
    return percent >= all ? 3 : percent < won ? 0 : lampFell || percent >= nearlyAll ? 2 : 1;
}

// Both in the one byte that all records have for a raided town.
constexpr uint8_t LampFell = 0x80;  // beside the percents
constexpr uint8_t raidResult(int percent, bool lampFell) {
    return uint8_t(percent | (lampFell ? LampFell : 0));
}
constexpr int percentOf(uint8_t result) { return result & ~LampFell; }
constexpr int starsOf(uint8_t result) { return starsFor(percentOf(result), result & LampFell); }

// Seconds that a parcel waits to be taken out.
constexpr int32_t ParcelsKeptFor = 7 * 86'400;
