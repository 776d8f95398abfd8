#include "engine/base/Utf8.h"

#include <cstdint>

namespace engine {

namespace {
constexpr char32_t Unreadable = 0xFFFD;
// UTF-8 writes a character as a first byte, which gives the length, and up to three following bytes.
bool isFollowing(char byte) { return (uint8_t(byte) & 0xC0) == 0x80; }
size_t lengthFrom(uint8_t first) { return first >= 0xF0 ? 4 : first >= 0xE0 ? 3 : first >= 0xC0 ? 2 : 1; }

// UTF-16 writes characters from 0x10000 on as two halves.
bool isHighHalf(char32_t c) { return c >= 0xD800 && c < 0xDC00; }
bool isLowHalf(char32_t c) { return c >= 0xDC00 && c < 0xE000; }
}  // namespace

char32_t nextCharacter(std::string_view text, size_t& at) {
    const auto first = uint8_t(text[at++]);
    if (first < 0x80) return first;
    if (first < 0xC2 || first > 0xF4) return Unreadable;
    const size_t following = lengthFrom(first) - 1;
    char32_t character = first & (0x3F >> following);
    for (size_t i = 0; i < following; ++i, ++at) {
        if (at == text.size() || !isFollowing(text[at])) return Unreadable;
        character = character << 6 | (uint8_t(text[at]) & 0x3F);
    }
    // A character that is written longer than necessary is invalid.
    constexpr char32_t smallest[] = {0, 0x80, 0x800, 0x10000};
    const bool isValid = character >= smallest[following] && character < 0x110000 && !isHighHalf(character) &&
                         !isLowHalf(character);
    return isValid ? character : Unreadable;
}

std::string_view cutText(std::string_view text, size_t bytes) {
    if (text.size() <= bytes) return text;
    while (bytes > 0 && isFollowing(text[bytes])) --bytes;
    return text.substr(0, bytes);
}

std::string_view wholeText(std::string_view text) {
    size_t last = text.size();  // will be the place of the last character
    while (last > 0 && text.size() - last < 4 && isFollowing(text[last - 1])) --last;
    if (last == 0) return text;
    --last;
    return text.size() - last < lengthFrom(uint8_t(text[last])) ? text.substr(0, last) : text;
}

void appendCharacter(std::string& text, char32_t c) {
    if (c < 0x80)
        text += char(c);
    else if (c < 0x800)
        text += {char(0xC0 | c >> 6), char(0x80 | (c & 0x3F))};
    else if (c < 0x10000)
        text += {char(0xE0 | c >> 12), char(0x80 | (c >> 6 & 0x3F)), char(0x80 | (c & 0x3F))};
    else
        text += {char(0xF0 | c >> 18), char(0x80 | (c >> 12 & 0x3F)), char(0x80 | (c >> 6 & 0x3F)),
                 char(0x80 | (c & 0x3F))};
}

std::u32string toUtf32(std::string_view text) {
    std::u32string result;
    for (size_t at = 0; at < text.size();) result += nextCharacter(text, at);
    return result;
}

std::u16string toUtf16(std::string_view text) {
    std::u16string result;
    for (size_t at = 0; at < text.size();) {
        char32_t c = nextCharacter(text, at);
        if (c < 0x10000)
            result += char16_t(c);
        else  // two halves of 10 bits each, for the character minus 0x10000
            result += {char16_t(0xD7C0 + (c >> 10)), char16_t(0xDC00 | (c & 0x3FF))};
    }
    return result;
}

std::string fromUtf16(std::u16string_view text) {
    std::string result;
    for (size_t at = 0; at < text.size(); ++at) {
        char32_t c = text[at];
        if (isHighHalf(c) && at + 1 < text.size() && isLowHalf(text[at + 1]))
            c = 0x10000 + ((c & 0x3FF) << 10) + (text[++at] & 0x3FF);
        else if (isHighHalf(c) || isLowHalf(c))
            c = Unreadable;
        appendCharacter(result, c);
    }
    return result;
}

}  // namespace engine
