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

constexpr int MaxWidth = 255;

struct Placeholder {
    bool zeros = false, left = false, plus = false;
    int width = 0, precision = -1;
    int argument = 0;  // number of the argument, from 1, if the text gives it as in "%2$s"; else 0
    char kind = 0;
};

int number(std::string_view format, size_t& at) {
    int value = 0;
    for (; at < format.size() && format[at] >= '0' && format[at] <= '9'; ++at)
        value = std::min(value * 10 + format[at] - '0', MaxWidth);
    return value;
}

// Reads the placeholder behind a "%". Its `kind` is 0 if it isn't a supported one.
Placeholder parse(std::string_view format, size_t& at) {
    Placeholder p;
    size_t behind = at;
    if (int argument = number(format, behind); argument > 0 && format.substr(behind, 1) == "$") {
        p.argument = argument;
        at = behind + 1;
    }
    for (; at < format.size() && std::string_view("0-+").find(format[at]) != std::string_view::npos; ++at) {
        p.zeros |= format[at] == '0';
        p.left |= format[at] == '-';
        p.plus |= format[at] == '+';
    }
    p.width = number(format, at);
    if (at < format.size() && format[at] == '.') p.precision = number(format, ++at);
    while (at < format.size() && (format[at] == 'l' || format[at] == 'h')) ++at;
    if (at < format.size() && std::string_view("diuxXfgsc%").find(format[at]) != std::string_view::npos)
        p.kind = format[at++];
    return p;
}

std::string printed(const char* format, int precision, double value) {
    char text[512];
    std::snprintf(text, sizeof text, format, precision, value);
    return text;
}

std::string written(const Placeholder& p, const FormatArg& arg) {
    if (arg.kind == FormatArg::Text)
        return std::string(p.kind == 's' && p.precision >= 0 ? cutText(arg.text, size_t(p.precision))
                                                             : arg.text);
    if (arg.kind == FormatArg::Real) {
        if (p.kind == 'f') return printed("%.*f", p.precision < 0 ? 6 : p.precision, arg.real);
        const bool isWhole = std::abs(arg.real) < 1e15 && arg.real == std::trunc(arg.real);
        return printed("%.*g", isWhole ? 15 : 6, arg.real);
    }
    const long long whole = arg.whole;
    if (p.kind == 'f') return printed("%.*f", p.precision < 0 ? 6 : p.precision, double(whole));
    if (p.kind == 'c' && whole > 0 && whole < 128) return {char(whole)};
    if (p.kind == 'x' || p.kind == 'X') {
        char text[24];
        std::snprintf(text, sizeof text, p.kind == 'x' ? "%llx" : "%llX", (unsigned long long)(whole));
        return text;
    }
    return (p.plus && whole >= 0 ? "+" : "") + std::to_string(whole);
}

int oneOrMore(long long count) { return count == 1 ? 0 : 1; }
WordForm wordForm = oneOrMore;
std::string thousandsSign;

// Returns the number that a text consists of, as "12 575", so that it can choose word forms like other
// numbers.
std::optional<long long> countIn(std::string_view text) {
    constexpr size_t mostDigits = 18;
    std::string digits;
    for (char letter : text)
        if (letter >= '0' && letter <= '9') digits += letter;
    if (digits.empty() || digits.size() > mostDigits) return {};
    for (std::string_view sign :
         {std::string_view(), std::string_view(" "), std::string_view(","), std::string_view(thousandsSign)})
        if (inThousands(digits, sign) == text) return std::stoll(digits);
    return {};
}

bool isAmongWords(std::string_view format, size_t start, size_t end) {
    const auto isWord = [&](size_t at) {
        return at < format.size() && (format[at] == ' ' || uint8_t(format[at]) >= 0x80);
    };
    return isWord(start - 1) || isWord(end);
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
            if (p.kind == 0) at = start + 1;  // a lone percent sign
            result += p.kind == 0 || p.kind == '%' ? "%" : argument(p, isAmongWords(format, start, at));
        }
        return result;
    }

    std::string kinds;  // the kind of placeholder for each argument

private:
    std::string argument(const Placeholder& p, bool amongWords) {
        const size_t index = p.argument ? size_t(p.argument) - 1 : m_next++;
        kinds.resize(std::max(kinds.size(), index + 1), ' ');
        kinds[index] = p.kind == 'i' || p.kind == 'u' ? 'd' : p.kind;
        if (index >= m_args.size()) return {};
        const FormatArg& arg = m_args[index];
        std::string text = written(p, arg);
        if (arg.kind == FormatArg::Whole) {
            m_count = arg.whole;
            if (amongWords && p.kind == 'd' && !p.width) text = inThousands(text, thousandsSign);
        } else if (arg.kind == FormatArg::Text) {
            m_count = countIn(arg.text).value_or(m_count);
        }
        const size_t missing = size_t(p.width) > text.size() ? size_t(p.width) - text.size() : 0;
        const bool isNumber = arg.kind != FormatArg::Text;
        if (p.left)
            text.append(missing, ' ');
        else if (p.zeros && isNumber)
            text.insert(text[0] == '-' || text[0] == '+' ? 1 : 0, missing, '0');
        else
            text.insert(0, missing, ' ');
        return text;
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
    size_t m_next = 0;
    long long m_count = 0;
};

}  // namespace

std::string formatArgs(std::string_view format, std::span<const FormatArg> args) {
    return Filling(args).fill(format);
}

std::string placeholdersOf(std::string_view format) {
    Filling filling{std::span<const FormatArg>()};
    filling.fill(format);
    return filling.kinds;
}

void setWordForm(WordForm rule) { wordForm = rule ? rule : oneOrMore; }

void setThousandsSign(std::string_view sign) { thousandsSign = sign; }

}  // namespace engine
