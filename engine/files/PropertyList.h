// Property lists: the XML form of sheets and particle files.
#pragma once

#include <map>
#include <string>
#include <string_view>
#include <vector>

namespace engine {

// A value: a text, a dictionary or an array. Missing keys give an empty value.
class PropertyList {
public:
    // Empty if the XML is broken.
    static PropertyList parse(std::string_view xml);

    const PropertyList& operator[](const std::string& key) const;
    const std::map<std::string, PropertyList>& dictionary() const { return m_dictionary; }
    const std::vector<PropertyList>& array() const { return m_array; }

    const std::string& text() const { return m_text; }
    double number(double otherwise = 0) const;  // `otherwise`: for an empty value
    bool flag() const { return m_text == "true" || m_text == "1"; }
    // The numbers of texts such as "{{2,2},{64,48}}".
    std::vector<float> numbers() const;
    bool empty() const { return m_text.empty() && m_dictionary.empty() && m_array.empty(); }

private:
    struct Builder;  // reads the XML
    std::string m_text;
    std::map<std::string, PropertyList> m_dictionary;
    std::vector<PropertyList> m_array;
};

}  // namespace engine
