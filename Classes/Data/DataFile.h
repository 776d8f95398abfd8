// A data file as elements and attributes. Tables, texts, layouts and descriptions are all read this way.
#pragma once

#include <tinyxml2.h>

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
        // Both null when there is none.
        const Element *child = nullptr, *next = nullptr;
    };

    explicit DataFile(const std::string& bytes);
    DataFile(const DataFile&) = delete;

    // Null in an empty file, and in a damaged one: half a table would be worse than none.
    const Element* RootElement() const { return m_elements.empty() ? nullptr : &m_elements[0]; }
    bool Error() const { return m_document.Error(); }
    const char* ErrorStr() const { return m_document.ErrorStr(); }

private:
    const Element* add(const tinyxml2::XMLElement& element);

    tinyxml2::XMLDocument m_document;  // the names and values lie in it
    std::vector<Attribute> m_attributes;
    std::vector<Element> m_elements;
};
