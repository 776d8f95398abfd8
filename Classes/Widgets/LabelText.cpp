#include "Classes/Widgets/LabelText.h"

#include <algorithm>
#include <cctype>
#include <string_view>
#include <utility>

#include "Classes/Data/TextTables.h"
#include "Classes/Platform/base/Globals.h"
#include "Classes/Widgets/D_Label.h"
#include "engine/base/FormatText.h"
#include "engine/base/Thousands.h"

using namespace engine;

namespace {

// Whether a label shows names, ids or the like, judged by its own name in the layout. Digits in them stay as
// they are: a player may be called 12345.
bool saysWho(const std::string& label) {
    // LayoutsTest.cpp reads this array.
    constexpr std::string_view words[] = {"Name", "Id", "Title", "Content", "Consortia", "Proclaim"};
    return std::any_of(std::begin(words), std::end(words),
                       [&](std::string_view word) { return label.find(word) != std::string::npos; });
}

bool isDigit(char c) { return c >= '0' && c <= '9'; }

// Whether a text contains words. Digits among them may be a name, and stay as they are.
bool hasWords(const std::string& text) {
    return std::any_of(text.begin(), text.end(),
                       [](char c) { return std::isalpha(uint8_t(c)) || uint8_t(c) >= 0x80; });
}

// Dates have the same separator twice: 24.12.2030, 24/12/2030 or 2030-12-24.
bool isDate(const std::string& text) {
    return std::ranges::any_of(std::string_view("./-"),
                               [&](char separator) { return std::ranges::count(text, separator) > 1; });
}

// Separates the thousands of the numbers in a text, except in dates.
std::string grouped(const std::string& text) {
    if (isDate(text)) return text;
    const std::string sign(1, thousandsSign());
    std::string result, number;
    for (char c : text)
        if (isDigit(c))
            number += c;
        else
            result += inThousands(std::exchange(number, {}), sign) + c;
    return result + inThousands(number, sign);
}

// Writes percent signs as the language does: German and French have a small space before them.
std::string withPercentSigns(std::string text) {
    constexpr uint32_t TextPercentSign = 994333;  // a format, in which "%%" is the sign itself
    for (size_t at = text.size(); at-- > 1;)
        if (text[at] == '%' && isDigit(text[at - 1]))
            text.replace(at, 1, formatText(GetTextInfo(TextPercentSign)));
    return text;
}

}  // namespace

std::string drawnText(const D_Label& label) {
    const std::string& text = label.GetText();
    const bool asWritten = label.IsVerbatim() || saysWho(label.GetName()) || hasWords(text);
    return asWritten ? text : withPercentSigns(grouped(text));
}
