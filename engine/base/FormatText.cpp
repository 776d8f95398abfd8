#include "engine/base/FormatText.h"

#include <algorithm>
#include <cmath>
#include <cstdio>

#include "engine/base/Utf8.h"

namespace engine {

namespace {

constexpr int MaxWidth = 255;

struct Placeholder {
    bool zeros = false, left = false, plus = false;
    int width = 0, precision = -1;
    char kind = 0;
};

int number(std::string_view format, size_t& at) {
    int value = 0;
    for (; at < format.size() && format[at] >= '0' && format[at] <= '9'; ++at)
        value = std::min(value * 10 + format[at] - '0', MaxWidth);
    return value;
}

// What stands behind a "%"; kind 0 when it is no placeholder that we know.
Placeholder parse(std::string_view format, size_t& at) {
    Placeholder p;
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
    if (auto text = std::get_if<std::string_view>(&arg.m_value))
        return std::string(p.kind == 's' && p.precision >= 0 ? cutText(*text, size_t(p.precision)) : *text);
    if (auto real = std::get_if<double>(&arg.m_value)) {
        if (p.kind == 'f') return printed("%.*f", p.precision < 0 ? 6 : p.precision, *real);
        return printed("%.*g", std::abs(*real) < 1e15 && *real == std::trunc(*real) ? 15 : 6, *real);
    }
    long long whole = std::get<long long>(arg.m_value);
    if (p.kind == 'f') return printed("%.*f", p.precision < 0 ? 6 : p.precision, double(whole));
    if (p.kind == 'c' && whole > 0 && whole < 128) return {char(whole)};
    if (p.kind == 'x' || p.kind == 'X') {
        char text[24];
        std::snprintf(text, sizeof text, p.kind == 'x' ? "%llx" : "%llX", (unsigned long long)(whole));
        return text;
    }
    return (p.plus && whole >= 0 ? "+" : "") + std::to_string(whole);
}

}  // namespace

std::string formatArgs(std::string_view format, std::span<const FormatArg> args) {
    std::string result;
    size_t next = 0;
    for (size_t at = 0; at < format.size();) {
        if (format[at] != '%') {
            result += format[at++];
            continue;
        }
        const size_t start = at++;
        Placeholder p = parse(format, at);
        if (p.kind == '%') {
            result += '%';
        } else if (p.kind == 0) {
            at = start + 1;  // a lone percent sign
            result += '%';
        } else if (next < args.size()) {
            const FormatArg& arg = args[next++];
            std::string text = written(p, arg);
            size_t missing = size_t(p.width) > text.size() ? size_t(p.width) - text.size() : 0;
            bool isNumber = !std::holds_alternative<std::string_view>(arg.m_value);
            if (p.left)
                text.append(missing, ' ');
            else if (p.zeros && isNumber)
                text.insert(text[0] == '-' || text[0] == '+' ? 1 : 0, missing, '0');
            else
                text.insert(0, missing, ' ');
            result += text;
        }
    }
    return result;
}

}  // namespace engine
