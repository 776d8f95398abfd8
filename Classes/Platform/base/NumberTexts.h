// Durations (in seconds) and amounts as players see them, in their language.
#pragma once

#include <cstdint>
#include <string>

// The units of durations.
enum E_FormateTimeType { FormateDays, FormateHours, FormateMinutes, FormateSeconds };

// Writes a duration down to the unit `finest`: 90,000 s down to hours are "1d1h". `roundUp` first raises the
// duration to the next whole unit. Empty if that leaves nothing, as for 0.
std::string FormateTime(int64_t seconds, E_FormateTimeType finest, bool roundUp = false);
// Writes the first `units` parts of a duration: 3,661 s in two parts are "1h1m". 0: all parts. Exactly one
// minute, hour or day is written in the next smaller unit: "60s".
std::string FormateTimeTrim(int64_t seconds, int units = 0);
// "hh:mm:ss". Whole days are left out, or with `withDays` counted as hours.
std::string FormateDateTime(int64_t seconds, bool withDays = false);

// Groups the digits by this sign; in Arabic always by a comma.
std::string FormatThousandsSeparator(int64_t value, char separator = ',');
// Grouped as the player's language does it: "10 000".
std::string amountText(int64_t value);
