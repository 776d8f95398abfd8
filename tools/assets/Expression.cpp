#include "tools/assets/Expression.h"

#include <algorithm>
#include <cmath>
#include <cstdint>
#include <cstdio>
#include <cstdlib>
#include <numbers>
#include <vector>

namespace {

constexpr const char* light = "#FFF1C4";
constexpr const char* shadow = "#2E2A55";
constexpr double tileWidth = 96, tileHeight = 48;

struct Colour {
    double part[3];
};

Colour toColour(const Value& value) {
    const std::string text = toText(value);
    if (text.size() != 7 || text[0] != '#' || !std::all_of(text.begin() + 1, text.end(), ::isxdigit))
        throw Mistake("\"" + text + "\" is no colour like #8DBA5C");
    Colour colour{};
    for (int i = 0; i < 3; ++i) colour.part[i] = std::stoi(text.substr(size_t(1 + 2 * i), 2), nullptr, 16);
    return colour;
}

Value mix(const Value& first, const Value& second, double k) {
    const Colour a = toColour(first), b = toColour(second);
    char text[8];
    auto part = [&](int i) {
        return unsigned(std::clamp(std::lround(a.part[i] * (1 - k) + b.part[i] * k), 0L, 255L));
    };
    std::snprintf(text, sizeof text, "#%02X%02X%02X", part(0), part(1), part(2));
    return std::string(text);
}

double chance(double seed) {
    auto n = uint32_t(int64_t(seed * 16)) * 2654435761u;
    n ^= n >> 15, n *= 2246822519u, n ^= n >> 13;
    return double(n % 100'000) / 100'000;
}

// Groups the digits in threes, as screens do with amounts. The narrow spaces keep the number on one line.
std::string spaced(double number) {
    std::string text = toText(number);
    for (size_t at = text.size(); at > 3;) text.insert(at -= 3, "\u202F");
    return text;
}

class Parser {
public:
    Parser(std::string_view text, const Scope& scope) : m_text(text), m_scope(scope) {}

    Value whole() {
        Value value = choice();
        if (!atEnd()) throw Mistake("can't read \"" + std::string(m_text.substr(m_at)) + "\"");
        return value;
    }

private:
    bool atEnd() {
        while (m_at < m_text.size() && std::isspace(uint8_t(m_text[m_at]))) ++m_at;
        return m_at == m_text.size();
    }
    bool take(std::string_view sign) {
        if (atEnd() || !m_text.substr(m_at).starts_with(sign)) return false;
        m_at += sign.size();
        return true;
    }
    void expect(std::string_view sign) {
        if (!take(sign)) throw Mistake("\"" + std::string(sign) + "\" is missing");
    }

    Value choice() {
        Value value = either();
        if (!take("?")) return value;
        Value yes = choice();
        expect(":");
        Value no = choice();
        return toNumber(value) != 0 ? yes : no;
    }
    Value either() {
        Value value = both();
        while (take("||")) {
            const Value next = both();
            value = double(toNumber(value) != 0 || toNumber(next) != 0);
        }
        return value;
    }
    Value both() {
        Value value = comparison();
        while (take("&&")) {
            const Value next = comparison();
            value = double(toNumber(value) != 0 && toNumber(next) != 0);
        }
        return value;
    }
    Value comparison() {
        Value value = sum();
        if (take("==")) return double(toText(value) == toText(sum()));
        if (take("!=")) return double(toText(value) != toText(sum()));
        if (take("<=")) return double(toNumber(value) <= toNumber(sum()));
        if (take(">=")) return double(toNumber(value) >= toNumber(sum()));
        if (take("<")) return double(toNumber(value) < toNumber(sum()));
        if (take(">")) return double(toNumber(value) > toNumber(sum()));
        return value;
    }
    Value sum() {
        Value value = product();
        for (;;) {
            if (take("+"))
                value = toNumber(value) + toNumber(product());
            else if (take("-"))
                value = toNumber(value) - toNumber(product());
            else
                return value;
        }
    }
    Value product() {
        Value value = single();
        for (;;) {
            if (take("*"))
                value = toNumber(value) * toNumber(single());
            else if (take("/"))
                value = toNumber(value) / toNumber(single());
            else if (take("%"))
                value = std::fmod(toNumber(value), toNumber(single()));
            else
                return value;
        }
    }
    Value single() {
        if (take("-")) return -toNumber(single());
        if (take("!")) return double(toNumber(single()) == 0);
        if (take("(")) {
            Value value = choice();
            expect(")");
            return value;
        }
        if (take("'")) {
            const size_t end = std::min(m_text.find('\'', m_at), m_text.size());
            std::string text(m_text.substr(m_at, end - m_at));
            m_at = std::min(end + 1, m_text.size());
            return text;
        }
        if (atEnd()) throw Mistake("something is missing at the end of \"" + std::string(m_text) + "\"");
        if (std::isdigit(uint8_t(m_text[m_at])) || m_text[m_at] == '.') {
            const std::string rest(m_text.substr(m_at));
            char* end = nullptr;
            const double number = std::strtod(rest.c_str(), &end);
            m_at += size_t(end - rest.c_str());
            return number;
        }
        const size_t start = m_at;
        while (m_at < m_text.size() && (std::isalnum(uint8_t(m_text[m_at])) || m_text[m_at] == '_')) ++m_at;
        const std::string name(m_text.substr(start, m_at - start));
        if (name.empty()) throw Mistake("can't read \"" + std::string(m_text.substr(m_at)) + "\"");
        if (take("(")) {
            std::vector<Value> arguments;
            while (!take(")")) {
                if (!arguments.empty()) expect(",");
                arguments.push_back(choice());
            }
            return call(name, arguments);
        }
        const Value* value = m_scope.find(name);
        if (!value) throw Mistake("nobody has set \"" + name + "\"");
        return *value;
    }

    Value call(const std::string& name, const std::vector<Value>& a) {
        auto n = [&](size_t i) {
            if (i >= a.size()) throw Mistake(name + "() wants more values");
            return toNumber(a[i]);
        };
        const double degree = std::numbers::pi / 180;
        if (name == "sin") return std::sin(n(0) * degree);
        if (name == "cos") return std::cos(n(0) * degree);
        if (name == "abs") return std::abs(n(0));
        if (name == "min") return std::min(n(0), n(1));
        if (name == "max") return std::max(n(0), n(1));
        if (name == "floor") return std::floor(n(0));
        if (name == "round") return std::nearbyint(n(0));
        if (name == "pow") return std::pow(n(0), n(1));
        if (name == "sqrt") return std::sqrt(n(0));
        if (name == "chance") return chance(n(0));
        if (name == "spaced") return spaced(n(0));
        if (name == "pick") {
            const size_t i = size_t(n(0)) + 1;
            if (i >= a.size()) throw Mistake("pick() has no value number " + toText(a[0]));
            return a[i];
        }
        if (name == "mix") return n(2), mix(a[0], a[1], n(2));
        if (name == "lit" && !a.empty()) return mix(a[0], std::string(light), 0.25);
        if (name == "dark" && !a.empty()) return mix(a[0], std::string(shadow), 0.28);
        if (name == "at") {
            const double x = n(0), y = n(1), z = n(2);
            auto corner = [&](const char* axis) {
                const Value* value = m_scope.find(axis);
                return value ? toNumber(*value) : 0;
            };
            return toText(corner("ox") + (x - y) * tileWidth / 2) + "," +
                   toText(corner("oy") + (x + y) * tileHeight / 2 - z);
        }
        throw Mistake("there is no function " + name + "()");
    }

    std::string_view m_text;
    const Scope& m_scope;
    size_t m_at = 0;
};

}  // namespace

std::string toText(const Value& value) {
    if (auto text = std::get_if<std::string>(&value)) return *text;
    char text[32];
    std::snprintf(text, sizeof text, "%.2f", std::get<double>(value));
    std::string shorter = text;
    while (shorter.back() == '0') shorter.pop_back();
    if (shorter.back() == '.') shorter.pop_back();
    return shorter == "-0" ? "0" : shorter;
}

double toNumber(const Value& value) {
    if (auto number = std::get_if<double>(&value)) return *number;
    const std::string& text = std::get<std::string>(value);
    char* end = nullptr;
    const double number = std::strtod(text.c_str(), &end);
    if (text.empty() || *end) throw Mistake("\"" + text + "\" is no number");
    return number;
}

const Value* Scope::find(const std::string& name) const {
    auto value = values.find(name);
    if (value == values.end()) return outer ? outer->find(name) : nullptr;
    used.insert(name);
    return &value->second;
}

Value evaluate(std::string_view expression, const Scope& scope) { return Parser(expression, scope).whole(); }

std::string fill(std::string_view text, const Scope& scope) {
    std::string result;
    for (size_t at = 0; at < text.size();) {
        const size_t open = text.find('{', at);
        result += text.substr(at, open - at);
        if (open == std::string_view::npos) break;
        const size_t close = text.find('}', open);
        if (close == std::string_view::npos)
            throw Mistake("a { is never closed in \"" + std::string(text) + "\"");
        result += toText(evaluate(text.substr(open + 1, close - open - 1), scope));
        at = close + 1;
    }
    return result;
}
