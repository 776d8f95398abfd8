#include "Classes/Data/Row.h"

#include <cstdlib>
#include <cstring>

int64_t parseNumber(const char* text) {
    while (*text == ' ' || (*text >= '\t' && *text <= '\r')) ++text;
    bool negative = *text == '-';
    if (negative || *text == '+') ++text;
    uint64_t value = 0;  // wraps where a number is too long; the caller keeps low bits anyway
    for (; *text >= '0' && *text <= '9'; ++text) value = value * 10 + uint64_t(*text - '0');
    return int64_t(negative ? 0 - value : value);
}

const tinyxml2::XMLAttribute* Row::find(const char* name) const {
    if (!m_element) return nullptr;
    for (auto* at = m_next; at; at = at->Next())
        if (std::strcmp(at->Name(), name) == 0) {
            m_next = at->Next();
            return at;
        }
    for (auto* at = m_element->FirstAttribute(); at && at != m_next; at = at->Next())
        if (std::strcmp(at->Name(), name) == 0) {
            m_next = at->Next();
            return at;
        }
    return nullptr;
}

void Row::read(std::initializer_list<Field> fields) const {
    for (const Field& field : fields)
        if (const auto* attribute = find(field.name)) field = attribute->Value();
}

void Field::store(double* to, const char* text) { *to = std::strtod(text, nullptr); }
void Field::store(float* to, const char* text) { *to = std::strtof(text, nullptr); }

int64_t Row::number(const char* name) const { return parseNumber(text(name)); }
double Row::f64(const char* name) const { return std::strtod(text(name), nullptr); }
float Row::f32(const char* name) const { return std::strtof(text(name), nullptr); }

const char* Row::text(const char* name) const {
    const auto* attribute = find(name);
    return attribute ? attribute->Value() : "";
}
