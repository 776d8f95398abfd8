// Fills texts that come from outside, such as translations and address templates, without trusting their
// placeholders.
#pragma once

#include <array>
#include <concepts>
#include <span>
#include <string>
#include <string_view>
#include <variant>

namespace engine {

class FormatArg {
public:
    FormatArg(std::integral auto number) : m_value((long long)(number)) {}
    FormatArg(std::floating_point auto number) : m_value(double(number)) {}
    FormatArg(std::string_view text) : m_value(text) {}
    FormatArg(const std::string& text) : m_value(std::string_view(text)) {}
    FormatArg(const char* text) : m_value(std::string_view(text ? text : "")) {}

    std::variant<long long, double, std::string_view> m_value;
};

std::string formatArgs(std::string_view format, std::span<const FormatArg> args);

// Knows %d %i %u %x %f %g %s %c and %%, with l, ll, zero flag, width and precision. A placeholder whose
// argument is missing writes nothing, one of another type writes the argument its own way, and arguments left
// over are ignored. "%2$s" is the second argument, wherever it stands. "%d {day|days}" and "{one day|%d
// days}" take the form that goes with the number.
template <class... Args>
std::string formatText(std::string_view format, const Args&... args) {
    const std::array<FormatArg, sizeof...(Args)> list{FormatArg(args)...};
    return formatArgs(format, list);
}

// What a text expects, a letter for each argument: "sd" for "%s has %d".
std::string placeholdersOf(std::string_view format);

// Which of a word's forms goes with a number, from 0; as the language has it. Null: one, and all others.
using WordForm = int (*)(long long count);
void setWordForm(WordForm rule);

// What stands between the thousands of a number among words, as in "You need %d coins"; at first nothing.
// File names and addresses have no spaces, and keep their numbers as they are.
void setThousandsSign(std::string_view sign);

}  // namespace engine
