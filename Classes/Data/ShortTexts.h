// Words that are shorter than their number, as the player's language writes them.
#pragma once

#include <cstdint>
#include <string>

std::string levelText(int64_t level);         // "Lv5"
std::string levelTextApart(int64_t level);    // "Lv 5", where there is room
std::string timesText(int64_t count);         // "x3"
std::string mostText(const std::string& sum);  // "Max:5,000"
std::string secondsText(int64_t seconds);     // "30s"
