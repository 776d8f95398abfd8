#include "Classes/Data/ShortTexts.h"

#include <cstdlib>

#include "Classes/Data/TextTables.h"
#include "Classes/Platform/base/Texts.h"
#include "Classes/Platform/base/TimeUnits.h"
#include "engine/base/FormatText.h"

namespace {

enum : uint32_t { TextLevelApart = 994301, TextTimes, TextMost, TextDays };
enum : uint32_t {
    TextNameAndLevel = 994308,
    TextNameAndLevels,
    TextNameAndCount,
    TextNameAndCountOf,
    TextNameAndGain
};
constexpr uint32_t TextLevelOf = 994313, TextPlace = 994331, TextDecimalSign = 994332,
                   TextPercentSign = 994333, TextDaysAlone = 994334, TextNameAndStep = 994338,
                   TextMinutesAndSeconds = 994339, TextPrice = 994340, TextTimeAndTime = 994342,
                   TextBesideClock = 994344;

}  // namespace

std::string levelText(int64_t level) { return engine::formatText(GetTextInfo(Texts::ShortLevel), level); }
std::string levelTextApart(int64_t level) { return engine::formatText(GetTextInfo(TextLevelApart), level); }
std::string timesText(int64_t count) { return engine::formatText(GetTextInfo(TextTimes), count); }
std::string mostText(const std::string& sum) { return engine::formatText(GetTextInfo(TextMost), sum); }
std::string secondsText(int64_t seconds) { return timeUnitText(FormateSeconds, std::to_string(seconds)); }
std::string attackSpeedText(int64_t milliseconds) {
    return timeUnitText(FormateSeconds, decimalText(engine::formatText("%g", double(milliseconds) / 1000)));
}
std::string timeLeftText(int64_t seconds, bool roundUp) {
    constexpr int64_t day = 86'400;
    return FormateTime(seconds, seconds < day ? FormateSeconds : FormateMinutes, roundUp);
}

std::string battleClockText(int64_t seconds) {
    if (seconds <= 60) return secondsText(seconds);
    const std::string minutes = FormateTime(seconds, FormateMinutes), rest = secondsText(seconds % 60);
    const std::string& text = GetTextInfo(TextMinutesAndSeconds);
    return text.empty() ? minutes + ' ' + rest : engine::formatText(text, minutes, rest);
}
std::string besideClock(const std::string& time) {
    return engine::formatText(GetTextInfo(TextBesideClock), time);
}
std::string placeText(int64_t place) { return engine::formatText(GetTextInfo(TextPlace), place); }
std::string decimalText(std::string number) {
    if (const size_t sign = number.find('.'); sign != number.npos)
        number.replace(sign, 1, GetTextInfo(TextDecimalSign));
    return number;
}
std::string percentText(std::string number) {
    return decimalText(std::move(number)) + engine::formatText(GetTextInfo(TextPercentSign));
}
std::string priceText(const std::string& sign, const std::string& number) {
    return engine::formatText(GetTextInfo(TextPrice), sign, number);
}
std::string levelOfText(int64_t level, int64_t highest) {
    return engine::formatText(GetTextInfo(TextLevelOf), level, highest);
}

std::string nameAndLevel(const std::string& name, int64_t level) {
    return engine::formatText(GetTextInfo(TextNameAndLevel), name, level);
}
std::string nameAndLevels(const std::string& name, int64_t now, int64_t next) {
    return engine::formatText(GetTextInfo(TextNameAndLevels), name, now, next);
}
std::string nameAndCount(const std::string& name, int64_t count) {
    return engine::formatText(GetTextInfo(TextNameAndCount), name, amountText(count));
}
std::string nameAndCount(const std::string& name, int64_t count, int64_t most) {
    return engine::formatText(GetTextInfo(TextNameAndCountOf), name, amountText(count), amountText(most));
}
std::string nameAndGain(const std::string& name, const std::string& gain) {
    return engine::formatText(GetTextInfo(TextNameAndGain), name, gain);
}
std::string nameAndStep(const std::string& name, int64_t step) {
    const std::string& text = GetTextInfo(TextNameAndStep);
    return engine::formatText(text.empty() ? "%s-%d" : text, name, step);
}

std::string timeUnitText(E_FormateTimeType unit, const std::string& number) {
    const std::string& text = GetTextInfo(TextDays + uint32_t(unit));
    if (text.empty()) return number + "dhms"[unit];
    // The form of the unit depends on the number. Texts such as "05" are inserted unchanged, so that their
    // zeros stay.
    const int64_t count = std::strtoll(number.c_str(), nullptr, 10);
    return number == std::to_string(count) ? engine::formatText(text, count)
                                           : engine::formatText(text, number);
}

std::string timeText(const std::vector<TimePart>& parts) {
    const std::string& both = GetTextInfo(TextTimeAndTime);
    std::string text;
    for (const TimePart& part : parts) {
        const bool follows = part.unit == FormateSeconds && !text.empty() && part.digits.size() < 2;
        const std::string next =
            timeUnitText(part.unit, !both.empty() && follows ? "0" + part.digits : part.digits);
        const bool joins = !both.empty() && !text.empty() && !next.empty();
        text = joins ? engine::formatText(both, text, next) : text + next;
    }
    return text;
}

std::string timeUnitAlone(E_FormateTimeType unit, int64_t number) {
    const std::string& text = GetTextInfo(TextDaysAlone + uint32_t(unit));
    return text.empty() ? timeUnitText(unit, std::to_string(number)) : engine::formatText(text, number);
}
