#include "Classes/Data/DateText.h"

#include "Classes/Data/TextTables.h"
#include "engine/base/FormatText.h"

std::string dateText(time_t time) {
    constexpr uint32_t TextDate = 994330;
    std::tm local{};
    localtime_r(&time, &local);
    auto twoDigits = [](int number) { return engine::formatText("%02d", number); };
    return engine::formatText(GetTextInfo(TextDate), std::to_string(local.tm_year + 1900),
                              twoDigits(local.tm_mon + 1), twoDigits(local.tm_mday),
                              twoDigits(local.tm_hour) + ":" + twoDigits(local.tm_min));
}
