// Small functions that every room shares: times and numbers as texts, versions, lists, addresses.
#pragma once

#include <cstdint>
#include <cstring>
#include <string>
#include <string_view>
#include <vector>

namespace Json {
class Value;
}

// How fine a duration is told.
enum E_FormateTimeType { FormateDays, FormateHours, FormateMinutes, FormateSeconds };

// 90,000 s down to hours: "1d1h". Rounding up raises the duration to the next whole unit first. Empty for 0.
std::string FormateTime(int64_t seconds, E_FormateTimeType finest, bool roundUp = false);
// The first `units` parts of a duration (0: all of them): 3,661 s in two: "1h1m".
std::string FormateTimeTrim(int64_t seconds, int units = 0);
// "hh:mm:ss"; whole days are left out, or counted as hours.
std::string FormateDateTime(int64_t seconds, bool withDays = false);
std::string FormatThousandsSeparator(int64_t value, char separator = ',');
// Grouped as the player's language does it: "10 000".
std::string amountText(int64_t value);

// "2.3.5" as 2300500, so that versions compare as numbers; 0 for an empty text.
int Version_StrToInt(std::string_view version);

// From b up to a, without a; b when they are equal. For show only: battles have their own generator.
int randomBetweenInt(int a, int b);

// Always gives the piece after the last separator, empty or not. Without a separator the text stays one
// piece.
void SplitStdString(const std::string& text, const char* separator, std::vector<std::string>& pieces);
std::string Replace_all(std::string text, std::string_view from, std::string_view to);

// Fills "key=%s" where the address has it, else adds the parameter, unless the address sets it already.
std::string UrlAddQueryParam(std::string url, const std::string& key, const std::string& value);

// Seconds that local time is ahead of UTC now.
int Get_GmtOffset();
// "2024-05-01 12:30:00" as UTC, the time part optional: 0, and the seconds since 1970; -1 when it is no date.
int API_StringToTimeEX(const std::string& text, int64_t& time);

// False for an empty text or anything but one JSON document.
bool CreateJsonValue(std::string_view bytes, Json::Value& value);
// Values of a document that somebody else wrote: the default where the key is absent or of another type.
int64_t jsonInt(const Json::Value& object, const char* key, int64_t otherwise = 0);
std::string jsonText(const Json::Value& object, const char* key, const std::string& otherwise = {});
// Of services that write numbers as texts, or the other way round.
int64_t jsonAnyInt(const Json::Value& object, const char* key, int64_t otherwise = 0);
double jsonAnyFloat(const Json::Value& object, const char* key, double otherwise = 0);
std::string jsonAnyText(const Json::Value& object, const char* key);

// Copies n of size bytes and zeroes the rest; the whole size without n. Nothing for n = 0 or a null source.
void QZ_Memcpy(void* destination, const void* source, size_t size, size_t n = ~size_t(0));

// The writable folder; ends in "/".
std::string GetWritablePath();
// Inside the writable folder.
bool CreateFolder(const std::string& name);
void DelFile(const std::string& path);

class CPublic {
public:
    // Append the numbers of a comma list. Items that are no numbers are passed over, an empty one ends the
    // list.
    static void GetIntValue(std::vector<int32_t>& values, std::string_view list);
    static void GetShortValue(std::vector<int16_t>& values, std::string_view list);
    static bool IsNumeric(std::string_view text);
};
