// Checks that layouts are easy to read and to compare, and have no attributes that nothing reads.
#include <functional>
#include <map>

#include "tests/project/Sources.h"

namespace {

// Calls `look` for each line from the element `Layout` on. `place`: the file and the number of the line.
void eachLayoutLine(const std::function<void(const std::string& line, const std::string& place)>& look) {
    int lines = 0;
    for (const std::string& file : filesIn("assets/ui", ".xml")) {
        std::ifstream in(file);
        std::string line;
        bool hasBegun = false;
        for (int number = 1; std::getline(in, line); ++number) {
            if (line.starts_with("<Layout ")) hasBegun = true;
            if (!hasBegun) continue;
            look(line, file + ":" + std::to_string(number));
            ++lines;
        }
    }
    EXPECT_GT(lines, 0);
}

// The attributes that the loader reads. They are found in its source, in calls such as `a.integer("W")`. If
// the loader gets another function that reads numbers, add it to `real` or `whole`.
struct Attributes {
    std::set<std::string> shared;                      // attributes that all kinds of elements have
    std::map<std::string, std::set<std::string>> own;  // attributes of single kinds, by the element's name
    // Attributes that are numbers, with decimals or without.
    std::set<std::string> real, whole;

    bool has(const std::string& element, const std::string& name) const {
        const auto kind = own.find(element);
        return shared.contains(name) || (kind != own.end() && kind->second.contains(name));
    }
    bool isWhole(const std::string& name) const { return whole.contains(name) && !real.contains(name); }
};
Attributes attributesOfLoader() {
    std::string loader = contentOf("Classes/Widgets/LayoutLoader.cpp") +
                         contentOf("Classes/Widgets/LayoutElements.cpp") +
                         contentOf("Classes/Widgets/ExtraWidth.cpp");
    Attributes all;
    all.real = found(loader, R"re((?:real|f64)\("(\w+)"\))re");
    all.whole = found(loader, R"re((?:integer|length)\("(\w+)"\))re");
    // Attributes of a single kind of element are read in the function that makes it, such as `makeLabel`.
    for (const std::string& element : found(loader, R"re(D_Control\* (?:LayoutLoader::)?make(\w+)\()re")) {
        const size_t begin = loader.find("make" + element + "(const"), end = loader.find("\n}\n", begin);
        all.own[element] = found(loader.substr(begin, end - begin), R"re("(\w+)")re");
        loader.erase(begin, end - begin);
    }
    all.shared = found(loader, R"re(\.\w+\("(\w+)"\))re");
    // This attribute is read by tools/assets/Mirror.cpp, for languages that are written from right to left.
    all.shared.insert("Mirror");
    return all;
}

}  // namespace

TEST(Project, each_element_of_a_layout_has_a_line_of_its_own) {
    const std::regex two(R"(>\s*<)");
    eachLayoutLine([&](const std::string& line, const std::string& place) {
        EXPECT_FALSE(std::regex_search(line, two)) << place << " has several: tools/layouts parts them";
    });
}

// A label that shows a player's name has to be marked as such: by a word in its own name, such as "Name", or
// by the attribute `Verbatim`. Otherwise it would group the digits of a player called 12345, as in a number.
TEST(Project, labels_that_show_names_of_players_are_marked) {
    std::string layouts;
    eachLayoutLine([&](const std::string& line, const std::string&) { layouts += line + '\n'; });
    // The words are in an array called `words`.
    std::string source = contentOf("Classes/Widgets/LabelText.cpp");
    source.erase(0, source.find("words[] ="));
    const std::set<std::string> sayWho = found(source.substr(0, source.find(';')), R"re("(\w+)")re");
    // Finds SetText("…LabelName", text(m.name)) and the like: a label's path, then a player's name.
    const char* fills =
        R"re([sS]etText\([^";]*"([^"]*)",\s*(?:text\([^();]*[nN]ame\)|ownName\(\)|[^;,?]*GetName\(\))\))re";
    const auto isMarked = [&](const std::string& label) {
        return std::ranges::any_of(sayWho,
                                   [&](const std::string& word) { return label.find(word) != label.npos; }) ||
               std::regex_search(layouts, std::regex("Name=\"" + label + "\" [^>]*Verbatim"));
    };
    for (const char* extension : {".h", ".cpp"})
        for (const std::string& file : filesIn("Classes/UI", extension))
            for (const std::string& path : found(contentOf(file), fills)) {
                const std::string label = path.substr(path.rfind('.') + 1);
                EXPECT_TRUE(isMarked(label)) << file << ": " << label;
            }
}

TEST(Project, layouts_have_only_attributes_that_their_loader_reads) {
    const Attributes attributes = attributesOfLoader();
    const std::regex attribute(R"re( (\w+)="([^"]*)")re"), wholeNumber("-?[0-9]+");
    eachLayoutLine([&](const std::string& line, const std::string& place) {
        if (line.find("<!--") != std::string::npos) return;
        const size_t begin = line.find('<') + 1;
        const std::string element = line.substr(begin, line.find(' ', begin) - begin);
        for (std::sregex_iterator at(line.begin(), line.end(), attribute), end; at != end; ++at) {
            const std::string name = (*at)[1], value = (*at)[2];
            EXPECT_TRUE(attributes.has(element, name))
                << place << ": nobody reads " << name << " of a " << element;
            EXPECT_TRUE(!attributes.isWhole(name) || std::regex_match(value, wholeNumber))
                << place << ": " << name << " is a whole number, not " << value;
        }
    });
}
