// An XML file, read into elements and attributes. Used for tables, texts, layouts and descriptions.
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
        const Attribute *attributes, *attributesEnd;  // in the order of the file
        // The first child, and the next element on the same level; null if there is none.
        const Element *child = nullptr, *next = nullptr;
    };

    explicit DataFile(const std::string& bytes);
    DataFile(const DataFile&) = delete;

    // Returns null for an empty file, and for a damaged one, since half a table would be worse than none.
    const Element* RootElement() const { return m_elements.empty() ? nullptr : &m_elements[0]; }
    bool Error() const { return m_document.Error(); }
    const char* ErrorStr() const { return m_document.ErrorStr(); }

private:
    Element* add(const tinyxml2::XMLElement& element);  // with all elements inside it

    tinyxml2::XMLDocument m_document;  // owns the strings of all names and values
    std::vector<Attribute> m_attributes;
    std::vector<Element> m_elements;  // the root first
};
