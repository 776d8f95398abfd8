// Fills texts, such as translations and address templates, without trusting their placeholders.
#pragma once

#include <array>
#include <concepts>
#include <span>
#include <string>
#include <string_view>

namespace engine {

// An argument of `formatText`. Texts aren't copied.
struct FormatArg {
    FormatArg(std::integral auto number) : kind(Whole), whole((long long)(number)) {}
    FormatArg(std::floating_point auto number) : kind(Real), real(double(number)) {}
    FormatArg(std::string_view text) : text(text) {}
    FormatArg(const std::string& text) : text(text) {}
    FormatArg(const char* text) : text(text ? text : "") {}

    enum { Text, Whole, Real } kind = Text;
    std::string_view text;
    long long whole = 0;
    double real = 0;
};

// Like `formatText`, for arguments that are in a list already.
std::string formatArgs(std::string_view format, std::span<const FormatArg> args);

// Supports %d %i %u %x %X %f %g %s %c and %%, with l or h, the flags 0, - and +, a width, and a precision for
// %f and %s. A placeholder whose argument is missing writes nothing; an argument of another type is written
// all the same; surplus arguments are ignored. "%2$s" is the second argument, wherever it is. "%d {day|days}"
// and "{one day|%d days}" choose the form that fits the number.
template <class... Args>
std::string formatText(std::string_view format, const Args&... args) {
    const std::array<FormatArg, sizeof...(Args)> list{FormatArg(args)...};
    return formatArgs(format, list);
}

// The kinds of arguments that a text expects, a letter for each: "sd" for "%s has %d".
std::string placeholdersOf(std::string_view format);

// Returns which form of a word the language uses with a number, from 0. If the rule is null, form 0 is used
// for 1, and form 1 for all other numbers.
using WordForm = int (*)(long long count);
void setWordForm(WordForm rule);

// Sets the separator of thousands for numbers among words, as in "You need %d coins"; at first there is none.
// Numbers in file names and addresses, which have no spaces, are written without it.
void setThousandsSign(std::string_view sign);

}  // namespace engine
