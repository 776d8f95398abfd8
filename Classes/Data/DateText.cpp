#include "Classes/Data/DateText.h"

#include "Classes/Data/TextTables.h"
#include "engine/base/FormatText.h"

std::string dateText(time_t time) {
    constexpr uint32_t TextDate = 994330;
    std::tm local{};
    localtime_r(&time, &local);
    return engine::formatText(GetTextInfo(TextDate), std::to_string(local.tm_year + 1900),
                              std::to_string(local.tm_mon + 1), std::to_string(local.tm_mday),
                              engine::formatText("%02d:%02d", local.tm_hour, local.tm_min));
}
