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

// Returns a key for the file, which may be any number but 0.
char keyOf(const std::string& path) {
    unsigned sum = 0;
    for (char c : path) sum = sum * 31 + uint8_t(c);
    return char(1 + sum % 255);
}

std::vector<const tinyxml2::XMLElement*> elementsOf(const tinyxml2::XMLElement& parent) {
    std::vector<const tinyxml2::XMLElement*> all;
    for (auto e = parent.FirstChildElement(); e; e = e->NextSiblingElement()) all.push_back(e);
    return all;
}

void addInts(std::string& data, const tinyxml2::XMLElement& element,
             std::initializer_list<const char*> names) {
    for (const char* name : names) add(data, int16_t(element.IntAttribute(name)));
}

void addText(std::string& data, const char* text) {
    const std::string copy = text ? text : "";
    data += char(copy.size());
    data += copy;
}

std::string packRole(const tinyxml2::XMLElement& role) {
    const char* folder = role.Attribute("folder");
    const auto statuses = elementsOf(role);
    // There are five of each animation: one for each direction.
    if (statuses.size() % 5)
        throw Mistake("figure " + std::string(folder ? folder : "") + " has " +
                      std::to_string(statuses.size()) + " animations, which is no multiple of 5");
    std::string data;
    addText(data, folder);
    addInts(data, role, {"shadow"});
    data += char(statuses.size() / 5);
    for (size_t i = 0; i < statuses.size(); ++i) {
        if (i % 5 == 0) data += '\0';
        addInts(data, *statuses[i], {"id", "delay", "speed", "frames"});
        for (int frame = statuses[i]->IntAttribute("frames"); frame > 0; --frame)
            addInts(data, role, {"x", "y"});
    }
    return data;
}

std::string packData(const tinyxml2::XMLElement& node) {
    // The kind whose picture has a position of its own, after those of the frames.
    constexpr int withPicture = 2;
    std::string data;
    addInts(data, node, {"width", "height"});
    add(data, int16_t(-1));  // the type depends on the statuses
    addInts(data, node, {"road"});
    const auto statuses = elementsOf(node);
    add(data, int16_t(statuses.size()));
    for (const auto* s : statuses) addInts(data, *s, {"id", "delay", "speed", "angle", "", "frames", "kind"});
    for (const auto* s : statuses) {
        const int places = s->IntAttribute("frames") + (s->IntAttribute("kind") == withPicture);
        for (int i = 0; i < places; ++i) addInts(data, *s, {"x", "y"});
    }
    return data;
}

std::string packPreform(const tinyxml2::XMLElement& node) {
    std::vector<const tinyxml2::XMLElement*> regions, statuses;
    for (const auto* e : elementsOf(node))
        (e->Name() == std::string("Region") ? regions : statuses).push_back(e);
    std::string data;
    addText(data, node.Attribute("picture"));
    data += char(regions.size());
    for (const auto* region : regions) addInts(data, *region, {"x", "y", "w", "h"});
    data += char(statuses.size());
    for (const auto* status : statuses) {
        const auto pieces = elementsOf(*status);
        data += char(status->IntAttribute("id"));
        data += char(pieces.size());
        for (const auto* p : pieces) {
            add(data, p->FloatAttribute("time"));
            add(data, int16_t(p->IntAttribute("kind", 1)));
            addInts(data, *p, {"piece"});
            add(data, int32_t(p->IntAttribute("effect")));
            add(data, int16_t(p->FloatAttribute("x")));
            add(data, int16_t(p->FloatAttribute("y")));
            add(data, p->FloatAttribute("sx", 1));
            add(data, p->FloatAttribute("sy", 1));
            add(data, int16_t(p->FloatAttribute("turn")));
            add(data, int16_t(p->FloatAttribute("turn")));
            add(data, int32_t(p->IntAttribute("order")));
        }
    }
    return data;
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

std::string packed(const std::string& xml) {
    constexpr std::pair<const char*, std::string (*)(const tinyxml2::XMLElement&)> kinds[] = {
        {"Role", packRole}, {"Data", packData}, {"Preform", packPreform}};
    tinyxml2::XMLDocument document;
    document.Parse(xml.data(), xml.size());
    const auto& root = *document.RootElement();
    for (auto [name, pack] : kinds)
        if (root.Name() == std::string(name)) return pack(root);
    throw Mistake(std::string("no binary description is called ") + root.Name());
}
