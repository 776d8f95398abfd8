#include "engine/base/Utf8.h"

#include <cstdint>

namespace engine {

namespace {
constexpr char32_t Unreadable = 0xFFFD;
bool isHighHalf(char32_t c) { return c >= 0xD800 && c < 0xDC00; }
bool isLowHalf(char32_t c) { return c >= 0xDC00 && c < 0xE000; }
}  // namespace

char32_t nextCharacter(std::string_view text, size_t& at) {
    const auto first = static_cast<unsigned char>(text[at++]);
    if (first < 0x80) return first;
    const int more = first >= 0xF0 ? 3 : first >= 0xE0 ? 2 : 1;
    if (first < 0xC2 || first > 0xF4) return Unreadable;
    char32_t character = first & (0x3F >> more);
    for (int i = 0; i < more; ++i, ++at) {
        if (at == text.size() || (static_cast<unsigned char>(text[at]) & 0xC0) != 0x80) return Unreadable;
        character = character << 6 | (static_cast<unsigned char>(text[at]) & 0x3F);
    }
    constexpr char32_t smallest[] = {0, 0x80, 0x800, 0x10000};
    bool good = character >= smallest[more] && character < 0x110000 && !isHighHalf(character) &&
                !isLowHalf(character);
    return good ? character : Unreadable;
}

std::string_view cutText(std::string_view text, size_t bytes) {
    if (text.size() <= bytes) return text;
    while (bytes > 0 && (static_cast<unsigned char>(text[bytes]) & 0xC0) == 0x80) --bytes;
    return text.substr(0, bytes);
}

std::string_view wholeText(std::string_view text) {
    size_t last = text.size();
    while (last > 0 && text.size() - last < 4 && (uint8_t(text[last - 1]) & 0xC0) == 0x80) --last;
    if (last == 0) return text;
    const auto lead = uint8_t(text[--last]);
    const size_t length = lead >= 0xF0 ? 4 : lead >= 0xE0 ? 3 : lead >= 0xC0 ? 2 : 1;
    return text.size() - last < length ? text.substr(0, last) : text;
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
