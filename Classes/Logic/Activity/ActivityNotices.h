// The notices on the events' page, which a web service sends in one XML document.
#pragma once

#include <map>
#include <optional>
#include <string>
#include <vector>

struct ActivityNotice {
    enum { Text = 1, Picture = 2 };
    struct Part {
        int type;             // `Text`, `Picture`, or another number, which isn't shown
        std::string content;  // the text, or the address of a picture
    };
    std::string title;
    std::vector<Part> parts;
};

// Returns the notices of a document, by the marks of their events; nothing if it isn't a list of notices.
std::optional<std::map<int, ActivityNotice>> readActivityNotices(const std::string& document);
