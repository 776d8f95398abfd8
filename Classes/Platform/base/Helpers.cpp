#include "Classes/Platform/base/Helpers.h"

#include <json/json.h>

#include <charconv>
#include <ctime>

#include "Classes/Platform/base/Globals.h"
#include "Classes/Platform/base/TimeUnits.h"
#include "engine/base/Random.h"
#include "engine/base/Thousands.h"
#include "engine/base/Time.h"
#include "engine/files/Files.h"

namespace {

constexpr int64_t Minute = 60, Hour = 3600, Day = 86400;

std::string padded(int64_t number) {
    std::string digits = std::to_string(number);
    return digits.size() < 2 ? "0" + digits : digits;
}

// A part that is 0 has two digits, since it is between others.
TimePart part(int64_t number, E_FormateTimeType unit) {
    return {unit, number ? std::to_string(number) : "00"};
}

template <class T>
void appendNumbers(std::vector<T>& values, std::string_view list) {
    while (!list.empty() && list[0] != ',') {
        std::string_view item = list.substr(0, list.find(','));
        list.remove_prefix(std::min(item.size() + 1, list.size()));
        if (CPublic::IsNumeric(item))
            values.push_back(T(std::strtoll(std::string(item).c_str(), nullptr, 10)));
    }
}

}  // namespace

std::string FormateTime(int64_t seconds, E_FormateTimeType finest, bool roundUp) {
    if (seconds <= 0) return {};
    constexpr int64_t units[] = {Day, Hour, Minute, 1};
    if (roundUp) seconds += units[finest] - 1;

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

int Version_StrToInt(std::string_view version) {
    int parts[3] = {};
    for (int& part : parts) {
        std::string_view digits = version.substr(0, version.find('.'));
        std::from_chars(digits.data(), digits.data() + digits.size(), part);
        version.remove_prefix(std::min(digits.size() + 1, version.size()));
    }
    // ".3" is meant as ".300", so that 2.3 is newer than 2.25.
    auto scaled = [](int part) { return part < 10 ? part * 100 : part < 100 ? part * 10 : part; };
    return parts[0] * 1'000'000 + scaled(parts[1]) * 1'000 + scaled(parts[2]);
}

int randomBetweenInt(int a, int b) { return a == b ? b : int(b + engine::randomInt() % (int64_t(a) - b)); }

void SplitStdString(const std::string& text, const char* separator, std::vector<std::string>& pieces) {
    pieces.clear();
    if (!separator) return;
    size_t start = 0;
    if (*separator)
        for (size_t end; (end = text.find(separator, start)) != std::string::npos;
             start = end + strlen(separator))
            pieces.push_back(text.substr(start, end - start));
    pieces.push_back(text.substr(start));
}

std::string Replace_all(std::string text, std::string_view from, std::string_view to) {
    if (from.empty()) return text;
    for (size_t at = 0; (at = text.find(from, at)) != std::string::npos; at += to.size())
        text.replace(at, from.size(), to);
    return text;
}

std::string UrlAddQueryParam(std::string url, const std::string& key, const std::string& value) {
    const std::string open = key + "=%s", set = key + "=";
    bool there = false;
    for (size_t at = url.find('?'); at != std::string::npos; at = url.find('&', at + 1)) {
        if (url.compare(at + 1, set.size(), set) != 0) continue;
        there = true;
        if (url.compare(at + 1, open.size(), open) == 0) url.replace(at + 1, open.size(), set + value);
    }
    if (there) return url;
    if (url.find('?') == std::string::npos)
        url += '?';
    else if (url.back() != '&' && url.back() != '?')
        url += '&';
    return url + set + value;
}

int Get_GmtOffset() {
    time_t now = engine::Time::calendar();
    tm local{};
    localtime_r(&now, &local);
    return int(local.tm_gmtoff);
}

int API_StringToTimeEX(const std::string& text, int64_t& time) {
    tm date{};
    if (std::sscanf(text.c_str(), "%d-%d-%d %d:%d:%d", &date.tm_year, &date.tm_mon, &date.tm_mday,
                    &date.tm_hour, &date.tm_min, &date.tm_sec) < 3) {
        std::printf("strDateStr[%s] err \n", text.c_str());
        return -1;
    }
    date.tm_year -= 1900;
    date.tm_mon -= 1;
    time = timegm(&date);
    return 0;
}

bool CreateJsonValue(std::string_view bytes, Json::Value& value) {
    if (bytes.empty()) return false;
    std::unique_ptr<Json::CharReader> reader(Json::CharReaderBuilder().newCharReader());
    try {
        return reader->parse(bytes.data(), bytes.data() + bytes.size(), &value, nullptr);
    } catch (const std::exception&) {  // nested too deeply
        return false;
    }
}

int64_t jsonInt(const Json::Value& object, const char* key, int64_t otherwise) {
    if (!object.isObject()) return otherwise;
    const Json::Value& value = object[key];
    return value.isInt64() ? value.asInt64() : otherwise;
}

std::string jsonText(const Json::Value& object, const char* key, const std::string& otherwise) {
    if (!object.isObject()) return otherwise;
    const Json::Value& value = object[key];
    return value.isString() ? value.asString() : otherwise;
}

int64_t jsonAnyInt(const Json::Value& object, const char* key, int64_t otherwise) {
    if (!object.isObject()) return otherwise;
    const Json::Value& value = object[key];
    if (value.isInt64()) return value.asInt64();
    if (value.isDouble()) return int64_t(std::clamp(value.asDouble(), -1e18, 1e18));
    return value.isString() ? std::strtoll(value.asCString(), nullptr, 10) : otherwise;
}

double jsonAnyFloat(const Json::Value& object, const char* key, double otherwise) {
    if (!object.isObject()) return otherwise;
    const Json::Value& value = object[key];
    if (value.isNumeric()) return value.asDouble();
    return value.isString() ? std::strtod(value.asCString(), nullptr) : otherwise;
}

std::string jsonAnyText(const Json::Value& object, const char* key) {
    if (!object.isObject()) return {};
    const Json::Value& value = object[key];
    return value.isString() || value.isNumeric() ? value.asString() : std::string();
}

void QZ_Memcpy(void* destination, const void* source, size_t size, size_t n) {
    if (n == 0 || !source) return;
    n = std::min(n, size);
    std::memcpy(destination, source, n);
    std::memset(static_cast<char*>(destination) + n, 0, size - n);
}

std::string GetWritablePath() { return engine::writablePath(); }
bool CreateFolder(const std::string& name) { return engine::makeFolder(engine::writablePath() + name); }
void DelFile(const std::string& path) { engine::removeFile(path); }

void CPublic::GetIntValue(std::vector<int32_t>& values, std::string_view list) {
    appendNumbers(values, list);
}
void CPublic::GetShortValue(std::vector<int16_t>& values, std::string_view list) {
    appendNumbers(values, list);
}

bool CPublic::IsNumeric(std::string_view text) {
    if (!text.empty() && (text[0] == '+' || text[0] == '-')) text.remove_prefix(1);
    return std::all_of(text.begin(), text.end(), [](char c) { return c >= '0' && c <= '9'; });
}
