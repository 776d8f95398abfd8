// An element of a data file, whose attributes are read by name. A missing attribute isn't an error: it is
// read as 0 or as an empty text.
#pragma once

#include <cstddef>
#include <cstdint>
#include <cstdlib>
#include <functional>
#include <initializer_list>
#include <memory>
#include <span>
#include <string>
#include <type_traits>
#include <vector>

#include "Classes/Data/DataFile.h"

// Reads a decimal number: spaces, a sign and digits, up to the first other character.
int64_t parseNumber(const char* text);

// Called for each value that is read as another number: "5o" as 5, or 70000 as 4464 if its variable has 16 bits.
// `attribute`: empty for an item of a list. Only tests set it.
extern std::function<void(const std::string& attribute, const std::string& value)> numberIsMisread;
// Calls `numberIsMisread` if the value isn't this number.
void checkNumber(const std::string& attribute, const std::string& value, double number);

// Reads the number in an attribute. A whole one is cut to the low bits of the type.
template <class T>
T readNumber(const char* attribute, const char* value) {
    T number;
    if constexpr (std::is_same_v<T, double>)
        number = std::strtod(value, nullptr);
    else if constexpr (std::is_same_v<T, float>)
        number = std::strtof(value, nullptr);
    else
        number = T(parseNumber(value));
    if (numberIsMisread) checkNumber(attribute, value, double(number));
    return number;
}

// The name of an attribute, and the variable that its value is stored in. Numbers are cut to the variable's
// size.
class Field {
public:
    template <class T>
    Field(const char* name, T* target)
        : name(name), m_target(target), m_store([](const char* name, void* to, const char* text) {
              if constexpr (std::is_arithmetic_v<T> || std::is_enum_v<T>)
                  *static_cast<T*>(to) = readNumber<T>(name, text);
              else  // a `const char*` is valid until the document is deleted
                  *static_cast<T*>(to) = text;
          }) {}
    void set(const char* text) const { m_store(name, m_target, text); }

    const char* name;

private:
    void* m_target;
    void (*m_store)(const char* name, void* to, const char* text);
};

// A row, and the texts that it returns, are valid until the document is deleted.
class Row {
public:
    explicit Row(const DataFile::Element* element = nullptr)
        : m_element(element), m_searchFrom(element ? element->attributes : nullptr) {}
    // The root of a file; an empty row if the file is missing.
    explicit Row(const DataFile* file) : Row(file ? file->RootElement() : nullptr) {}
    explicit Row(const std::unique_ptr<DataFile>& file) : Row(file.get()) {}

    // Return a whole number, cut to the low bits of the type.
    uint8_t u8(const char* name) const { return readNumber<uint8_t>(name, text(name)); }
    int8_t i8(const char* name) const { return readNumber<int8_t>(name, text(name)); }
    uint16_t u16(const char* name) const { return readNumber<uint16_t>(name, text(name)); }
    int16_t i16(const char* name) const { return readNumber<int16_t>(name, text(name)); }
    uint32_t u32(const char* name) const { return readNumber<uint32_t>(name, text(name)); }
    int32_t i32(const char* name) const { return readNumber<int32_t>(name, text(name)); }

    float f32(const char* name) const { return readNumber<float>(name, text(name)); }
    double f64(const char* name) const { return readNumber<double>(name, text(name)); }
    const char* text(const char* name) const;  // never null
    bool has(const char* name) const { return find(name) != nullptr; }

    // Sets each field whose attribute exists. Other fields keep their values.
    void read(std::initializer_list<Field> fields) const;
    // Returns the values of the first `most` attributes, whatever their names.
    std::vector<float> values(size_t most) const;

    explicit operator bool() const { return m_element != nullptr; }
    const char* element() const { return m_element ? m_element->name : ""; }  // its name
    // In the order of the file.
    std::span<const DataFile::Attribute> attributes() const {
        return m_element ? std::span(m_element->attributes, m_element->attributesEnd)
                         : std::span<const DataFile::Attribute>();
    }

    // A loop over a row visits all elements inside it. To visit only those with one name:
    //     for (Row map = root.child("Map"); map; map = map.next("Map")) …
    Row child(const char* name = nullptr) const {
        return firstNamed(name, m_element ? m_element->child : nullptr);
    }
    Row next(const char* name = nullptr) const {
        return firstNamed(name, m_element ? m_element->next : nullptr);
    }
    class Iterator {
    public:
        explicit Iterator(const DataFile::Element* at) : m_at(at) {}
        Row operator*() const { return Row(m_at); }
        Iterator& operator++() {
            m_at = m_at->next;
            return *this;
        }
        bool operator==(const Iterator&) const = default;

    private:
        const DataFile::Element* m_at;
    };
    Iterator begin() const { return Iterator(m_element ? m_element->child : nullptr); }
    Iterator end() const { return Iterator(nullptr); }

private:
    // Returns the first element with this name from `from` on; without a name `from` itself.
    static Row firstNamed(const char* name, const DataFile::Element* from);
    const DataFile::Attribute* find(const char* name) const;  // null if it is missing

    const DataFile::Element* m_element;
    // Attributes are mostly read in the order of the file, so that each search begins after the last one that
    // was found.
    mutable const DataFile::Attribute* m_searchFrom;
};
