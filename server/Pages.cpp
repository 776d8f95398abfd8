#include "server/Pages.h"

#include <algorithm>
#include <sstream>
#include <string_view>

#include "Classes/Battle/video/VideoRecords.h"

namespace sample {

namespace {

std::map<std::string, std::function<std::string(World&, Query&)>> pages;

// Returns `value` from ` name="value"`; empty if `head` doesn't have it.
std::string quoted(const std::string& head, const std::string& name) {
    const std::string begins = ' ' + name + "=\"";
    const size_t at = head.find(begins);
    if (at == std::string::npos) return {};
    const size_t begin = at + begins.size();
    return head.substr(begin, head.find('"', begin) - begin);
}

// Adds the fields of an uploaded form. Its parts are separated by equal lines. Each has a head with its
// "name", an empty line, and its value; the head of a file also has its "filename".
void readForm(const std::string& form, Query& query) {
    constexpr std::string_view lineEnd = "\r\n", emptyLine = "\r\n\r\n";
    const std::string separator = std::string(lineEnd) + form.substr(0, form.find(lineEnd));
    size_t part = 0;
    for (size_t headEnd; (headEnd = form.find(emptyLine, part)) != std::string::npos;) {
        const std::string head = form.substr(part, headEnd - part);
        const size_t value = headEnd + emptyLine.size(), valueEnd = form.find(separator, value);
        if (valueEnd == std::string::npos) return;
        query[quoted(head, "name")] = form.substr(value, valueEnd - value);
        if (const std::string file = quoted(head, "filename"); !file.empty()) query["filename"] = file;
        part = valueEnd + lineEnd.size();
    }
}

}  // namespace

void onPage(const std::string& path, std::function<std::string(World&, Query&)> page) {
    pages[path] = std::move(page);
}

Query queryOf(const std::string& url) {
    Query query;
    std::istringstream values(url.substr(std::min(url.find('?'), url.size() - 1) + 1));
    for (std::string value; std::getline(values, value, '&');) {
        const size_t name = std::min(value.find('='), value.size());
        query[value.substr(0, name)] = name < value.size() ? value.substr(name + 1) : "";
    }
    return query;
}

std::string pageAt(World& world, const std::string& url, const std::string& form) {
    const auto page = pages.find(url.substr(0, url.find('?')));
    if (page == pages.end()) return {};
    Query query = queryOf(url);
    if (!form.empty()) readForm(form, query);
    const bool isTooLarge = query["video"].size() > video::LargestFile;
    if (isTooLarge) return {};  // the upload fails
    return page->second(world, query);
}

}  // namespace sample
