#include "Classes/Data/ShortTexts.h"

#include "Classes/Data/TextTables.h"
#include "Classes/Platform/base/TimeUnits.h"
#include "engine/base/FormatText.h"

namespace {

enum : uint32_t { TextLevel = 994300, TextLevelApart, TextTimes, TextMost, TextDays };

}  // namespace

std::string levelText(int64_t level) { return engine::formatText(GetTextInfo(TextLevel), level); }
std::string levelTextApart(int64_t level) { return engine::formatText(GetTextInfo(TextLevelApart), level); }
std::string timesText(int64_t count) { return engine::formatText(GetTextInfo(TextTimes), count); }
std::string mostText(const std::string& sum) { return engine::formatText(GetTextInfo(TextMost), sum); }
std::string secondsText(int64_t seconds) { return timeUnitText(FormateSeconds, std::to_string(seconds)); }

std::string timeUnitText(E_FormateTimeType unit, const std::string& number) {
    const std::string& text = GetTextInfo(TextDays + uint32_t(unit));
    return text.empty() ? number + "dhms"[unit] : engine::formatText(text, number);
}
