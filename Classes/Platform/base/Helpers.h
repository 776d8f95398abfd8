// Small functions for all modules: versions, lists, addresses, dates and files.
#pragma once

#include <cstdint>
#include <cstring>
#include <string>
#include <string_view>
#include <vector>

// "2.3.5" as 2300500, so that versions compare as numbers: 2.3 is newer than 2.25. 0 for an empty text.
int Version_StrToInt(std::string_view version);

// Returns a random number from `b` to `a` - 1, or `b` if they are equal. `a` should be the larger one:
// otherwise the result is `b` or above, by less than their difference. Not for battles, which have their own
// generator.
int randomBetweenInt(int a, int b);

// Replaces `pieces` by the parts of a text between separators. The piece after the last one is always added,
// even if it is empty. With an empty separator the text stays one piece.
void SplitStdString(const std::string& text, const char* separator, std::vector<std::string>& pieces);
std::string Replace_all(std::string text, std::string_view from, std::string_view to);

// Sets a parameter of an address: fills "key=%s" if the address has it, else adds "key=value". An address
// that has a value for the key already stays as it is.
std::string UrlAddQueryParam(std::string url, const std::string& key, const std::string& value);

// Seconds that local time is ahead of UTC now.
int Get_GmtOffset();
// Reads a date such as "2024-05-01 12:30:00" as UTC; the time is optional. Returns 0 and sets `time` to the
// seconds since 1970, or returns -1 if it is no date.
int API_StringToTimeEX(const std::string& text, int64_t& time);

// Copies `n` bytes, at most `size`, and fills the rest of `size` bytes with zeros. Without `n`, copies `size`
// bytes. Does nothing if `n` is 0 or the source is null.
void QZ_Memcpy(void* destination, const void* source, size_t size, size_t n = ~size_t(0));

// The writable folder; ends in "/".
std::string GetWritablePath();
// Makes a folder inside the writable one.
bool CreateFolder(const std::string& name);
void DelFile(const std::string& path);

class CPublic {
public:
    // Append the numbers of a list with commas. Items that are no numbers are skipped; an empty item ends the
    // list.
    static void GetIntValue(std::vector<int32_t>& values, std::string_view list);
    static void GetShortValue(std::vector<int16_t>& values, std::string_view list);
    static bool IsNumeric(std::string_view text);
};
