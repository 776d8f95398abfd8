#include "Classes/Data/DataFile.h"

#include <algorithm>

DataFile::DataFile(const std::string& bytes) {
    if (m_document.Parse(bytes.data(), bytes.size()) != tinyxml2::XML_SUCCESS) return;
    const tinyxml2::XMLElement* root = m_document.RootElement();
    if (!root) return;
    // Reserves enough for all, so that pointers to elements and attributes stay valid.
    m_elements.reserve(size_t(std::count(bytes.begin(), bytes.end(), '<')));
    m_attributes.reserve(size_t(std::count(bytes.begin(), bytes.end(), '=')));
    add(*root);
}

const DataFile::Element* DataFile::add(const tinyxml2::XMLElement& element) {
    const size_t first = m_attributes.size();
    for (auto a = element.FirstAttribute(); a; a = a->Next()) m_attributes.push_back({a->Name(), a->Value()});
    const Attribute* attributes = m_attributes.data();
    Element& added = m_elements.emplace_back(
        Element{element.Name(), attributes + first, attributes + m_attributes.size()});
    const Element** place = &added.child;
    for (auto child = element.FirstChildElement(); child; child = child->NextSiblingElement()) {
        const Element* next = add(*child);
        *place = next;
        place = &const_cast<Element*>(next)->next;
    }
    return &added;
}
