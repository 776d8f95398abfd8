// Short texts with numbers, in the format of the player's language.
#pragma once

#include <cstdint>
#include <string>

std::string levelText(int64_t level);                     // "Lv5"
std::string levelTextApart(int64_t level);                // "Lv 5", for places with more space
std::string levelOfText(int64_t level, int64_t highest);  // "Lv3/5"
std::string timesText(int64_t count);                     // "x3"
std::string mostText(const std::string& sum);             // "Max: 5 000"
std::string placeText(int64_t place);                     // "1.", a place in a ranking

// `number` is written with a point: "66.66".
std::string decimalText(std::string number);                                // "66.66" or "66,66"
std::string percentText(std::string number);                                // "66.66%"
std::string priceText(const std::string& sign, const std::string& number);  // "$ 4.99", a price in real money

// --- Durations. Classes/Platform/base/NumberTexts.h has further ones.
std::string secondsText(int64_t seconds);           // "30s"
std::string attackSpeedText(int64_t milliseconds);  // "1.2s"
std::string battleClockText(int64_t seconds);       // "2m 30s"
// "23h59m30s"; from a day on without seconds. There, `roundUp` counts a started minute as a whole one.
std::string timeLeftText(int64_t seconds, bool roundUp = false);
std::string besideClock(const std::string& time);  // remaining time beside a picture of a clock

// --- A name with a value after it
std::string nameAndLevel(const std::string& name, int64_t level);                // "Panhead Lv 5"
std::string nameAndLevels(const std::string& name, int64_t now, int64_t next);   // "Panhead (Lv5 - 6)"
std::string nameAndCount(const std::string& name, int64_t count);                // "Club (3)"
std::string nameAndCount(const std::string& name, int64_t count, int64_t most);  // "Choose heroes (3/5)"
std::string nameAndGain(const std::string& name, const std::string& gain);       // "Damage +5"
std::string nameAndStep(const std::string& name, int64_t step);                  // "Guardians' Steps-4"
