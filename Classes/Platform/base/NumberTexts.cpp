#include "Classes/Platform/base/NumberTexts.h"

#include <algorithm>
#include <iterator>
#include <utility>
#include <vector>

#include "Classes/Platform/base/Globals.h"
#include "Classes/Platform/base/TimeUnits.h"
#include "engine/base/Thousands.h"

namespace {

constexpr int64_t Minute = 60, Hour = 3600, Day = 86400;  // seconds

// Writes a number with at least two digits.
std::string padded(int64_t number) {
    std::string digits = std::to_string(number);
    return digits.size() < 2 ? "0" + digits : digits;
}

// A part that is 0 has two digits.
TimePart part(int64_t number, E_FormateTimeType unit) {
    return {unit, number ? std::to_string(number) : "00"};
}

}  // namespace

std::string FormateTime(int64_t seconds, E_FormateTimeType finest, bool roundUp) {
    if (seconds <= 0) return {};
    constexpr int64_t units[] = {Day, Hour, Minute, 1};  // by E_FormateTimeType
    static_assert(std::size(units) == FormateSeconds + 1);
    if (roundUp) seconds += units[finest] - 1;

    // After a larger unit, a smaller one is shown even if it is 0.
    std::vector<TimePart> parts;
    if (int64_t days = seconds / Day) parts.push_back(part(days, FormateDays));
    int64_t hours = seconds % Day / Hour, minutes = seconds % Hour / Minute;
    if (finest >= FormateHours && (hours || seconds > Hour)) parts.push_back(part(hours, FormateHours));
    if (finest >= FormateMinutes && (minutes || seconds > Minute))
        parts.push_back(part(minutes, FormateMinutes));
    // Two digits behind larger units, so that a running clock doesn't jump.
    if (finest >= FormateSeconds)
        parts.push_back(parts.empty() ? part(seconds, FormateSeconds)
                                      : TimePart{FormateSeconds, padded(seconds % Minute)});
    return timeText(parts);
}

std::string FormateTimeTrim(int64_t seconds, int units) {
    if (seconds <= 0) return timeText({part(0, FormateSeconds)});
    if (seconds == Minute) return timeText({part(60, FormateSeconds)});
    if (seconds == Hour) return timeText({part(60, FormateMinutes)});
    if (seconds == Day) return timeText({part(24, FormateHours)});

    std::vector<std::pair<int64_t, E_FormateTimeType>> parts;
    if (int64_t days = seconds / Day) parts.emplace_back(days, FormateDays);
    if (seconds > Hour) parts.emplace_back(seconds % Day / Hour, FormateHours);
    if (seconds > Minute) parts.emplace_back(seconds % Hour / Minute, FormateMinutes);
    parts.emplace_back(seconds % Minute, FormateSeconds);
    if (units == 1) return timeUnitAlone(parts[0].second, parts[0].first);
    if (units > 0 && parts.size() > size_t(units)) parts.resize(units);
    std::vector<TimePart> shown;
    for (const auto& [number, unit] : parts) shown.push_back(part(number, unit));
    return timeText(shown);
}

std::string FormateDateTime(int64_t seconds, bool withDays) {
    seconds = std::max<int64_t>(seconds, 0);
    int64_t hours = withDays ? seconds / Hour : seconds % Day / Hour;
    return padded(hours) + ':' + padded(seconds % Hour / Minute) + ':' + padded(seconds % Minute);
}

std::string FormatThousandsSeparator(int64_t value, char separator) {
    if (IsArial()) separator = ',';
    return engine::inThousands(std::to_string(value), {&separator, 1});
}

std::string amountText(int64_t value) { return FormatThousandsSeparator(value, thousandsSign()); }
