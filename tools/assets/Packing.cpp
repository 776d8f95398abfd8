#include "tools/assets/Packing.h"

#include <tinyxml2.h>

#include <cstdint>
#include <vector>

#include "tools/assets/Expression.h"

namespace {

template <class Number>
void add(std::string& text, Number number) {
    text.append(reinterpret_cast<const char*>(&number), sizeof number);
}

void scramble(std::string& text, char key) {
    for (char& c : text) c = char(c ^ key);
}

// Any number but 0 does.
char keyOf(const std::string& path) {
    unsigned sum = 0;
    for (char c : path) sum = sum * 31 + uint8_t(c);
    return char(1 + sum % 255);
}

std::string withLength(const std::string& index) {
    std::string text;
    add(text, int32_t(index.size()));
    return text + index;
}

}  // namespace

void scrambleTables(Files& files) {
    std::string index;
    for (auto& [path, content] : files) {
        if (!path.starts_with("qz_data/")) continue;
        const char key = keyOf(path);
        scramble(content, key);
        std::string name = path;
        scramble(name, key);
        index += char(path.size()) + name + key;
    }
    if (!index.empty()) files["qz_data/sb.data"] = withLength(index);
}

void packDescriptions(Files& files) {
    // Offsets from here on mean the second file.
    constexpr size_t firstFile = 1'024'000;
    std::string index, first, second;
    for (auto file = files.lower_bound("xml/"); file != files.end() && file->first.starts_with("xml/");
         file = files.erase(file)) {
        const auto& [path, content] = *file;
        // An entry may begin in the first file only if it ends there.
        const bool fits = first.size() + content.size() <= firstFile && second.empty();
        index += char(path.size()) + path;
        add(index, int32_t(fits ? first.size() : firstFile + second.size()));
        add(index, int32_t(content.size()));
        index += '\0';
        (fits ? first : second) += content;
    }
    if (index.empty()) return;
    files["xml/sb.data"] = withLength(index) + first;
    files["xml/sb2.data"] = second;
}

std::string packRole(const std::string& xml) {
    tinyxml2::XMLDocument document;
    document.Parse(xml.data(), xml.size());
    const auto& role = *document.RootElement();
    const std::string folder = role.Attribute("folder") ? role.Attribute("folder") : "";
    std::vector<const tinyxml2::XMLElement*> statuses;
    for (auto s = role.FirstChildElement(); s; s = s->NextSiblingElement()) statuses.push_back(s);
    // They come in groups of five: one for each facing.
    if (statuses.size() % 5)
        throw Mistake("figure " + folder + " has " + std::to_string(statuses.size()) +
                      " animations, which is no multiple of 5");
    std::string data;
    data += char(folder.size());
    data += folder;
    add(data, int16_t(role.IntAttribute("shadow")));
    data += char(statuses.size() / 5);
    for (size_t i = 0; i < statuses.size(); ++i) {
        if (i % 5 == 0) data += '\0';
        const int frames = statuses[i]->IntAttribute("frames");
        for (int value : {statuses[i]->IntAttribute("id"), statuses[i]->IntAttribute("delay"),
                          statuses[i]->IntAttribute("speed"), frames})
            add(data, int16_t(value));
        for (int frame = 0; frame < frames; ++frame)
            for (const char* axis : {"x", "y"}) add(data, int16_t(role.IntAttribute(axis)));
    }
    return data;
}
