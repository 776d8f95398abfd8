#include "Classes/Data/ShortTexts.h"

#include <cstdlib>
#include <string_view>

#include "Classes/Data/TextTables.h"
#include "Classes/Platform/base/Texts.h"
#include "Classes/Platform/base/TimeUnits.h"
#include "engine/base/FormatText.h"

using engine::formatText;

namespace {

enum : uint32_t {
    TextLevelApart = 994301,
    TextTimes = 994302,
    TextMost = 994303,
    TextUnits = 994304,  // the first of four ids, one for each `E_FormateTimeType`
    TextNameAndLevel = 994308,
    TextNameAndLevels = 994309,
    TextNameAndCount = 994310,
    TextNameAndCountOf = 994311,
    TextNameAndGain = 994312,
    TextLevelOf = 994313,
    TextPlace = 994331,
    TextDecimalSign = 994332,
    TextPercentSign = 994333,
    TextUnitsAlone = 994334,  // the first of four ids, one for each `E_FormateTimeType`
    TextNameAndStep = 994338,
    TextMinutesAndSeconds = 994339,
    TextPrice = 994340,
    TextTimeAndTime = 994342,
    TextBesideClock = 994344,
};

// Returns a text of the player's language, or `usual` if the language lacks it.
std::string_view textOr(uint32_t id, std::string_view usual) {
    const std::string& text = GetTextInfo(id);
    return text.empty() ? usual : std::string_view(text);
}

}  // namespace

std::string levelText(int64_t level) { return formatText(GetTextInfo(Texts::ShortLevel), level); }
std::string levelTextApart(int64_t level) { return formatText(GetTextInfo(TextLevelApart), level); }
std::string levelOfText(int64_t level, int64_t highest) {
    return formatText(GetTextInfo(TextLevelOf), level, highest);
}
std::string timesText(int64_t count) { return formatText(GetTextInfo(TextTimes), count); }
std::string mostText(const std::string& sum) { return formatText(GetTextInfo(TextMost), sum); }
std::string placeText(int64_t place) { return formatText(GetTextInfo(TextPlace), place); }

std::string decimalText(std::string number) {
    if (const size_t sign = number.find('.'); sign != number.npos)
        number.replace(sign, 1, GetTextInfo(TextDecimalSign));
    return number;
}
std::string percentText(std::string number) {
    return decimalText(std::move(number)) + formatText(GetTextInfo(TextPercentSign));
}
std::string priceText(const std::string& sign, const std::string& number) {
    return formatText(GetTextInfo(TextPrice), sign, number);
}

// --- Durations

std::string secondsText(int64_t seconds) { return timeUnitText(FormateSeconds, std::to_string(seconds)); }
std::string attackSpeedText(int64_t milliseconds) {
    return timeUnitText(FormateSeconds, decimalText(formatText("%g", double(milliseconds) / 1000)));
}
std::string battleClockText(int64_t seconds) {
    if (seconds <= 60) return secondsText(seconds);
    return formatText(textOr(TextMinutesAndSeconds, "%s %s"), FormateTime(seconds, FormateMinutes),
                      secondsText(seconds % 60));
}
std::string timeLeftText(int64_t seconds, bool roundUp) {
    constexpr int64_t day = 86'400;
    return FormateTime(seconds, seconds < day ? FormateSeconds : FormateMinutes, roundUp);
}
std::string besideClock(const std::string& time) { return formatText(GetTextInfo(TextBesideClock), time); }

// --- A name with a value after it

std::string nameAndLevel(const std::string& name, int64_t level) {
    return formatText(GetTextInfo(TextNameAndLevel), name, level);
}
std::string nameAndLevels(const std::string& name, int64_t now, int64_t next) {
    return formatText(GetTextInfo(TextNameAndLevels), name, now, next);
}
std::string nameAndCount(const std::string& name, int64_t count) {
    return formatText(GetTextInfo(TextNameAndCount), name, amountText(count));
}
std::string nameAndCount(const std::string& name, int64_t count, int64_t most) {
    return formatText(GetTextInfo(TextNameAndCountOf), name, amountText(count), amountText(most));
}
std::string nameAndGain(const std::string& name, const std::string& gain) {
    return formatText(GetTextInfo(TextNameAndGain), name, gain);
}
std::string nameAndStep(const std::string& name, int64_t step) {
    return formatText(textOr(TextNameAndStep, "%s-%d"), name, step);
}

// --- Units of time: the functions of Classes/Platform/base/TimeUnits.h

std::string timeUnitText(E_FormateTimeType unit, const std::string& number) {
    constexpr std::string_view usual[] = {"%sd", "%sh", "%sm", "%ss"};  // by E_FormateTimeType
    const std::string_view text = textOr(TextUnits + uint32_t(unit), usual[unit]);
    // The form of the unit depends on the number. Texts such as "05" are inserted unchanged, so that their
    // zeros stay.
    const int64_t count = std::strtoll(number.c_str(), nullptr, 10);
    return number == std::to_string(count) ? formatText(text, count) : formatText(text, number);
}

std::string timeText(const std::vector<TimePart>& parts) {
    const std::string& both = GetTextInfo(TextTimeAndTime);
    std::string text;
    if (both.empty()) {  // the language lacks this text
        for (const TimePart& part : parts) text += timeUnitText(part.unit, part.digits);
        return text;
    }
    for (const TimePart& part : parts) {
        const bool isBehindMinutes = part.unit == FormateSeconds && !text.empty();
        const bool needsZero = isBehindMinutes && part.digits.size() < 2;
        const std::string next = timeUnitText(part.unit, needsZero ? "0" + part.digits : part.digits);
        // A language can leave out a unit that is 0.
        text = text.empty() || next.empty() ? text + next : formatText(both, text, next);
    }
    return text;
}

std::string timeUnitAlone(E_FormateTimeType unit, int64_t number) {
    const std::string& text = GetTextInfo(TextUnitsAlone + uint32_t(unit));
    return text.empty() ? timeUnitText(unit, std::to_string(number)) : formatText(text, number);
}
