#include "Classes/Data/DataFile.h"

#include <algorithm>

DataFile::DataFile(const std::string& bytes) {
    if (m_document.Parse(bytes.data(), bytes.size()) != tinyxml2::XML_SUCCESS) return;
    const tinyxml2::XMLElement* root = m_document.RootElement();
    if (!root) return;
    // Elements and attributes point to each other, so neither list may grow while it is filled. Each element
    // has a '<', and each attribute a '='.
    m_elements.reserve(size_t(std::count(bytes.begin(), bytes.end(), '<')));
    m_attributes.reserve(size_t(std::count(bytes.begin(), bytes.end(), '=')));
    add(*root);
}

DataFile::Element* DataFile::add(const tinyxml2::XMLElement& element) {
    const Attribute* attributes = m_attributes.data() + m_attributes.size();
    for (auto a = element.FirstAttribute(); a; a = a->Next())
        m_attributes.push_back({.name = a->Name(), .value = a->Value()});
    Element& added =
        m_elements.emplace_back(Element{.name = element.Name(),
                                        .attributes = attributes,
                                        .attributesEnd = m_attributes.data() + m_attributes.size()});
    const Element** place = &added.child;  // the pointer that gets the next child
    for (auto child = element.FirstChildElement(); child; child = child->NextSiblingElement()) {
        Element* next = add(*child);
        *place = next;
        place = &next->next;
    }
    return &added;
}
