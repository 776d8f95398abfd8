#include "Classes/Logic/Activity/ActivityNotices.h"

#include <tinyxml2.h>

#include <cstdlib>
#include <cstring>

namespace {

using Element = tinyxml2::XMLElement;

template <class Visit>
void eachChild(const Element* parent, Visit visit) {
    for (const Element* child = parent ? parent->FirstChildElement() : nullptr; child;
         child = child->NextSiblingElement())
        visit(*child);
}

bool is(const Element& element, const char* name) {
    return !std::strcmp(element.Name(), name) && element.GetText();
}

}  // namespace

std::optional<std::map<int, ActivityNotice>> readActivityNotices(const std::string& bytes) {
    std::map<int, ActivityNotice> notices;
    tinyxml2::XMLDocument document;
    document.Parse(bytes.data(), bytes.size());
    const Element* root = document.RootElement();
    const Element* list = root ? root->FirstChildElement() : nullptr;
    if (!list || !list->FirstChildElement()) return {};
    eachChild(list, [&](const Element& entry) {
        int mark = 0;
        ActivityNotice notice;
        eachChild(&entry, [&](const Element& field) {
            if (is(field, "MarkId")) mark = std::atoi(field.GetText());
            if (is(field, "Title")) notice.title = field.GetText();
            if (std::strcmp(field.Name(), "List")) return;
            int type = ActivityNotice::Text;  // items without a type have that of the item before
            eachChild(&field, [&](const Element& item) {
                ActivityNotice::Part part{type, {}};
                eachChild(&item, [&](const Element& value) {
                    if (is(value, "Type")) part.type = type = std::atoi(value.GetText());
                    if (is(value, "Content")) part.content = value.GetText();
                });
                notice.parts.push_back(std::move(part));
            });
        });
        if (mark > 0) notices[mark] = std::move(notice);
    });
    return notices;
}
