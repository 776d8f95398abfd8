#include "Classes/Platform/base/Helpers.h"

#include <algorithm>
#include <charconv>
#include <cstdio>
#include <cstdlib>
#include <ctime>

#include "engine/base/Random.h"
#include "engine/base/Time.h"
#include "engine/files/Files.h"

namespace {

// For `GetIntValue` and `GetShortValue`.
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

int Version_StrToInt(std::string_view version) {
    int parts[3] = {};
    for (int& part : parts) {
        std::string_view digits = version.substr(0, version.find('.'));
        std::from_chars(digits.data(), digits.data() + digits.size(), part);
        version.remove_prefix(std::min(digits.size() + 1, version.size()));
    }
    // Each part has three digits, and ".3" is meant as ".300", so that 2.3 is newer than 2.25.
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
    const std::string assignment = key + "=", placeholder = assignment + "%s";
    bool isThere = false;
    for (size_t at = url.find('?'); at != std::string::npos; at = url.find('&', at + 1)) {
        if (url.compare(at + 1, assignment.size(), assignment) != 0) continue;
        isThere = true;
        if (url.compare(at + 1, placeholder.size(), placeholder) == 0)
            url.replace(at + 1, placeholder.size(), assignment + value);
    }
    if (isThere) return url;
    if (url.find('?') == std::string::npos)
        url += '?';
    else if (url.back() != '&' && url.back() != '?')
        url += '&';
    return url + assignment + value;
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
