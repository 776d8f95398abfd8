#include "Classes/Data/Row.h"

#include <algorithm>
#include <cstdlib>
#include <cstring>

int64_t parseNumber(const char* text) {
    while (*text == ' ' || (*text >= '\t' && *text <= '\r')) ++text;
    bool negative = *text == '-';
    if (negative || *text == '+') ++text;
    uint64_t value = 0;  // overflows if the number is too long: its low bits stay
    for (; *text >= '0' && *text <= '9'; ++text) value = value * 10 + uint64_t(*text - '0');
    return int64_t(negative ? 0 - value : value);
}

std::function<void(const std::string& attribute, const std::string& value)> numberIsMisread;

void checkNumber(const std::string& attribute, const std::string& value, double number) {
    char* end = nullptr;
    const double written = std::strtod(value.c_str(), &end);
    const bool hasRest = end[std::strspn(end, " \t\r\n")] != '\0';
    // Compared as `float`, since some numbers are read as such.
    if (hasRest || float(written) != float(number)) numberIsMisread(attribute, value);
}

static bool same(const char* a, const char* b) { return *a == *b && std::strcmp(a, b) == 0; }

// --- Attributes

const DataFile::Attribute* Row::find(const char* name) const {
    if (!m_element) return nullptr;
    auto search = [&](const DataFile::Attribute* from, const DataFile::Attribute* to) {
        while (from != to && !same(from->name, name)) ++from;
        return from == to ? nullptr : from;
    };
    const auto* found = search(m_searchFrom, m_element->attributesEnd);
    if (!found) found = search(m_element->attributes, m_searchFrom);
    if (found) m_searchFrom = found + 1;
    return found;
}

const char* Row::text(const char* name) const {
    const auto* attribute = find(name);
    return attribute ? attribute->value : "";
}

void Row::read(std::initializer_list<Field> fields) const {
    // Fields and attributes are mostly in the same order, and there are fewer attributes. So each attribute
    // looks for its field, beginning after the last one that was found.
    auto field = fields.begin();
    for (const DataFile::Attribute& attribute : attributes())
        for (size_t left = fields.size(); left > 0; --left) {
            if (field == fields.end()) field = fields.begin();
            const Field& candidate = *field++;
            if (!same(candidate.name, attribute.name)) continue;
            candidate.set(attribute.value);
            break;
        }
}

std::vector<float> Row::values(size_t most) const {
    std::vector<float> found;
    for (const DataFile::Attribute& attribute : attributes().first(std::min(most, attributes().size())))
        found.push_back(std::strtof(attribute.value, nullptr));
    return found;
}

// --- Elements

Row Row::firstNamed(const char* name, const DataFile::Element* from) {
    while (from && name && !same(from->name, name)) from = from->next;
    return Row(from);
}
