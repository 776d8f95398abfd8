// Begin reading at `Filling`, which goes through a text and fills its placeholders.
#include "engine/base/FormatText.h"

#include <algorithm>
#include <cmath>
#include <cstdint>
#include <cstdio>
#include <optional>
#include <vector>

#include "engine/base/Thousands.h"
#include "engine/base/Utf8.h"

namespace engine {

namespace {

constexpr int LargestNumber = 255;  // larger numbers in placeholders, such as widths, are lowered to it
constexpr int UsualPrecision = 6;

struct Placeholder {
    bool zeros = false, left = false, plus = false;
    int width = 0;
    int precision = -1;  // -1: not given
    int argument = 0;    // number of the argument, from 1, if the text gives it as in "%2$s"; else 0
    char letter = 0;     // last letter of the placeholder, such as "d"; 0: the placeholder isn't supported
};

// Reads the digits at `at`, and moves `at` behind them. 0 if there are none.
int readNumber(std::string_view format, size_t& at) {
    int value = 0;
    for (; at < format.size() && format[at] >= '0' && format[at] <= '9'; ++at)
        value = std::min(value * 10 + format[at] - '0', LargestNumber);
    return value;
}

// Reads a placeholder whose "%" is before `at`, and moves `at` behind it.
Placeholder parse(std::string_view format, size_t& at) {
    const auto isNext = [&](std::string_view letters) {
        return at < format.size() && letters.find(format[at]) != letters.npos;
    };
    Placeholder p;
    size_t behind = at;
    if (int argument = readNumber(format, behind); argument > 0 && format.substr(behind, 1) == "$") {
        p.argument = argument;
        at = behind + 1;
    }
    for (; isNext("0-+"); ++at) {
        p.zeros |= format[at] == '0';
        p.left |= format[at] == '-';
        p.plus |= format[at] == '+';
    }
    p.width = readNumber(format, at);
    if (isNext(".")) p.precision = readNumber(format, ++at);
    while (isNext("lh")) ++at;
    if (isNext("diuxXfgsc%")) p.letter = format[at++];
    return p;
}

std::string printed(const char* format, int precision, double value) {
    char text[512];
    std::snprintf(text, sizeof text, format, precision, value);
    return text;
}

// Returns the argument as the placeholder asks for it, but not yet filled up to its width.
std::string written(const Placeholder& p, const FormatArg& arg) {
    if (arg.kind == FormatArg::Text) {
        const bool isCut = p.letter == 's' && p.precision >= 0;
        return std::string(isCut ? cutText(arg.text, size_t(p.precision)) : arg.text);
    }
    const bool isReal = arg.kind == FormatArg::Real;
    if (p.letter == 'f')
        return printed("%.*f", p.precision < 0 ? UsualPrecision : p.precision,
                       isReal ? arg.real : double(arg.whole));
    if (isReal) {
        // A number without a fraction is written with all its digits: not as 1e+06.
        const bool isWhole = std::abs(arg.real) < 1e15 && arg.real == std::trunc(arg.real);
        return printed("%.*g", isWhole ? 15 : UsualPrecision, arg.real);
    }
    const long long whole = arg.whole;
    if (p.letter == 'c' && whole > 0 && whole < 128) return {char(whole)};
    if (p.letter == 'x' || p.letter == 'X') {
        char text[24];
        std::snprintf(text, sizeof text, p.letter == 'x' ? "%llx" : "%llX", (unsigned long long)(whole));
        return text;
    }
    return (p.plus && whole >= 0 ? "+" : "") + std::to_string(whole);
}

// Fills a text up to the placeholder's width: with spaces, or a number with zeros if that is asked for.
std::string padded(std::string text, const Placeholder& p, bool isNumber) {
    if (text.size() >= size_t(p.width)) return text;
    const size_t missing = size_t(p.width) - text.size();
    const bool hasSign = text[0] == '-' || text[0] == '+';
    if (p.left)
        text.append(missing, ' ');
    else if (p.zeros && isNumber)
        text.insert(hasSign ? 1 : 0, missing, '0');
    else
        text.insert(0, missing, ' ');
    return text;
}

int oneOrMore(long long count) { return count == 1 ? 0 : 1; }
WordForm wordForm = oneOrMore;
std::string thousandsSign;

// Returns the number that a text consists of, as "12 575", so that it can choose word forms like other
// numbers.
std::optional<long long> countIn(std::string_view text) {
    constexpr size_t mostDigits = 18;
    std::string digits;
    for (char c : text)
        if (c >= '0' && c <= '9') digits += c;
    if (digits.empty() || digits.size() > mostDigits) return {};
    for (const std::string_view sign : std::initializer_list<std::string_view>{"", " ", ",", thousandsSign})
        if (inThousands(digits, sign) == text) return std::stoll(digits);
    return {};
}

// Whether the placeholder from `start` to `end` is beside a space, or beside a letter outside ASCII, since
// Chinese has no spaces.
bool isAmongWords(std::string_view format, size_t start, size_t end) {
    const auto isWord = [&](size_t at) {
        return at < format.size() && (format[at] == ' ' || uint8_t(format[at]) >= 0x80);
    };
    return (start > 0 && isWord(start - 1)) || isWord(end);
}

// Fills in one text. Remembers how many arguments have been used, and the last number, which chooses the form
// of the words behind it.
class Filling {
public:
    explicit Filling(std::span<const FormatArg> args) : m_args(args) {}

    std::string fill(std::string_view format) {
        std::string result;
        for (size_t at = 0; at < format.size();) {
            if (format[at] == '{') {
                const size_t end = format.find('}', at);
                const std::string_view forms = format.substr(at + 1, end - at - 1);
                if (end != format.npos && forms.find('|') != forms.npos) {
                    result += choose(forms);
                    at = end + 1;
                    continue;
                }
            }
            if (format[at] != '%') {
                result += format[at++];
                continue;
            }
            const size_t start = at++;
            const Placeholder p = parse(format, at);
            if (p.letter == 0) at = start + 1;  // a lone percent sign
            result += p.letter == 0 || p.letter == '%' ? "%" : argument(p, isAmongWords(format, start, at));
        }
        return result;
    }

    std::string letters;  // for each argument, the letter of its placeholder; a space: it has no placeholder

private:
    // Fills in the placeholder's argument, and remembers its number.
    std::string argument(const Placeholder& p, bool amongWords) {
        const size_t index = p.argument ? size_t(p.argument) - 1 : m_next++;
        letters.resize(std::max(letters.size(), index + 1), ' ');
        letters[index] = p.letter == 'i' || p.letter == 'u' ? 'd' : p.letter;
        if (index >= m_args.size()) return {};
        const FormatArg& arg = m_args[index];
        std::string text = written(p, arg);
        if (arg.kind == FormatArg::Whole) {
            m_count = arg.whole;
            if (amongWords && p.letter == 'd' && !p.width) text = inThousands(text, thousandsSign);
        } else if (arg.kind == FormatArg::Text) {
            m_count = countIn(arg.text).value_or(m_count);
        }
        return padded(std::move(text), p, arg.kind != FormatArg::Text);
    }

    // Fills in all forms, so that the next argument is the same whichever form is chosen.
    std::string choose(std::string_view forms) {
        std::vector<std::string> filled;
        const size_t first = m_next;
        size_t last = first;
        while (true) {
            const size_t end = std::min(forms.find('|'), forms.size());
            m_next = first;
            filled.push_back(fill(forms.substr(0, end)));
            last = std::max(last, m_next);
            if (end == forms.size()) break;
            forms.remove_prefix(end + 1);
        }
        m_next = last;
        return filled[std::min(size_t(wordForm(m_count)), filled.size() - 1)];
    }

    std::span<const FormatArg> m_args;
    size_t m_next = 0;      // index of the next argument
    long long m_count = 0;  // the last number
};

}  // namespace

std::string formatArgs(std::string_view format, std::span<const FormatArg> args) {
    return Filling(args).fill(format);
}

std::string placeholdersOf(std::string_view format) {
    Filling filling{std::span<const FormatArg>()};
    filling.fill(format);
    return filling.letters;
}

void setWordForm(WordForm rule) { wordForm = rule ? rule : oneOrMore; }

void setThousandsSign(std::string_view sign) { thousandsSign = sign; }

}  // namespace engine
