// The notices of the events' page, as the maker's service writes them: one document for all.
#pragma once

#include <map>
#include <optional>
#include <string>
#include <vector>

struct ActivityNotice {
    enum { Text = 1, Picture = 2 };
    struct Part {
        int type;
        std::string content;  // of a picture its address
    };
    std::string title;
    std::vector<Part> parts;
};

// By their marks. Nothing for what is no such document.
std::optional<std::map<int, ActivityNotice>> readActivityNotices(const std::string& document);
