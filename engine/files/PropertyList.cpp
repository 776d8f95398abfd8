#include "engine/files/PropertyList.h"

#include <tinyxml2.h>

#include <cstdlib>

namespace engine {

struct PropertyList::Builder {
    static constexpr int deepest = 32;  // values inside others; a limit for malicious files

    static PropertyList build(const tinyxml2::XMLElement* element, int depth) {
        PropertyList value;
        if (!element || depth > deepest) return value;
        std::string_view kind = element->Name();
        if (kind == "dict") {
            // Each key is followed by its content.
            auto* key = element->FirstChildElement();
            while (auto* content = key ? key->NextSiblingElement() : nullptr) {
                value.m_dictionary[key->GetText() ? key->GetText() : ""] = build(content, depth + 1);
                key = content->NextSiblingElement();
            }
        } else if (kind == "array") {
            for (auto* item = element->FirstChildElement(); item; item = item->NextSiblingElement())
                value.m_array.push_back(build(item, depth + 1));
        } else if (kind == "true" || kind == "false") {
            value.m_text = kind;
        } else if (element->GetText()) {
            value.m_text = element->GetText();
        }
        return value;
    }
};

PropertyList PropertyList::parse(std::string_view xml) {
    tinyxml2::XMLDocument document;
    if (document.Parse(xml.data(), xml.size()) != tinyxml2::XML_SUCCESS) return {};
    auto* root = document.RootElement();
    return Builder::build(root ? root->FirstChildElement() : nullptr, 0);
}

const PropertyList& PropertyList::operator[](const std::string& key) const {
    static const PropertyList none;
    auto found = m_dictionary.find(key);
    return found == m_dictionary.end() ? none : found->second;
}

double PropertyList::number(double otherwise) const {
    return m_text.empty() ? otherwise : std::strtod(m_text.c_str(), nullptr);
}

std::vector<float> PropertyList::numbers() const {
    std::vector<float> found;
    for (const char* at = m_text.c_str(); *at;) {
        char* end = nullptr;
        float number = std::strtof(at, &end);
        if (end == at) {  // no number begins here
            ++at;
        } else {
            found.push_back(number);
            at = end;
        }
    }
    return found;
}

}  // namespace engine
