#include "Classes/Logic/Activity/ActivityNotices.h"

#include <tinyxml2.h>

#include <cstdlib>
#include <string_view>

namespace {

using Element = tinyxml2::XMLElement;

template <class Visit>
void eachChild(const Element& parent, Visit visit) {
    for (const Element* child = parent.FirstChildElement(); child; child = child->NextSiblingElement())
        visit(*child);
}

bool isNamed(const Element& element, std::string_view name) { return element.Name() == name; }
// Whether the element has this name and contains a text.
bool isText(const Element& element, std::string_view name) {
    return isNamed(element, name) && element.GetText();
}

// Adds the texts and pictures of a <List> to the notice.
void readParts(const Element& list, ActivityNotice& notice) {
    int type = ActivityNotice::Text;  // parts without a type have that of the part before
    eachChild(list, [&](const Element& item) {
        std::string content;
        eachChild(item, [&](const Element& value) {
            if (isText(value, "Type")) type = std::atoi(value.GetText());
            if (isText(value, "Content")) content = value.GetText();
        });
        notice.parts.push_back({type, std::move(content)});
    });
}

}  // namespace

// The names of News, Notices, Notice and Item don't matter:
//
//     <News><Notices>
//         <Notice><MarkId>1</MarkId><Title>The fair is open</Title><List>
//             <Item><Type>1</Type><Content>Come in!</Content></Item>
//             <Item><Type>2</Type><Content>(address of a picture)</Content></Item>
//         </List></Notice>
//     </Notices></News>
std::optional<std::map<int, ActivityNotice>> readActivityNotices(const std::string& document) {
    tinyxml2::XMLDocument parsed;
    parsed.Parse(document.data(), document.size());
    const Element* root = parsed.RootElement();
    const Element* entries = root ? root->FirstChildElement() : nullptr;
    if (!entries || !entries->FirstChildElement()) return {};
    std::map<int, ActivityNotice> notices;
    eachChild(*entries, [&](const Element& entry) {
        int mark = 0;
        ActivityNotice notice;
        eachChild(entry, [&](const Element& field) {
            if (isText(field, "MarkId")) mark = std::atoi(field.GetText());
            if (isText(field, "Title")) notice.title = field.GetText();
            if (isNamed(field, "List")) readParts(field, notice);
        });
        if (mark > 0) notices[mark] = std::move(notice);
    });
    return notices;
}
