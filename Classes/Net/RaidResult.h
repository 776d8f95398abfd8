// What has fallen of a raided town, in the one byte that all records have for it.
#pragma once

#include <cstdint>

constexpr uint8_t LampFell = 0x80;  // beside the percents

constexpr uint8_t raidResult(int percent, bool lampFell) {
    return uint8_t(percent | (lampFell ? LampFell : 0));
}
constexpr int percentOf(uint8_t result) { return result & ~LampFell; }
constexpr int starsOf(uint8_t result) {
    const int percent = percentOf(result);
    return percent == 100 ? 3 : percent >= 90 ? 2 : percent < 50 ? 0 : result & LampFell ? 2 : 1;
}
