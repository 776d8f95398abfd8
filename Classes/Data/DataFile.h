// A data file cut into its elements and attributes, where it lies in memory. Tables, texts, layouts and
// descriptions are read this way: they are many, and the player waits for them.
#pragma once

#include <cstdint>
#include <string>
#include <vector>

class DataFile {
public:
    struct Attribute {
        const char *name, *value;
    };
    struct Element {
        const char* name;
        const Attribute *attributes, *attributesEnd;
        // Children stand right behind their element, each before the next one; both null when there is none.
        const Element *child = nullptr, *next = nullptr;
    };

    explicit DataFile(std::string bytes);
    DataFile(const DataFile&) = delete;

    // Null in an empty file, and in a damaged one: half a table would be worse than none.
    const Element* RootElement() const { return m_elements.empty() ? nullptr : &m_elements[0]; }
    bool Error() const { return !m_error.empty(); }
    const char* ErrorStr() const { return m_error.c_str(); }

private:
    const char* parse();
    char* element(char* at);

    std::string m_bytes, m_error;
    std::vector<Attribute> m_attributes;
    std::vector<Element> m_elements;
    // From the root to the innermost that isn't closed yet, with the last child of each.
    struct Open {
        Element *element, *lastChild;
    };
    std::vector<Open> m_open;
};
