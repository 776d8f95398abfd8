// Checks that layouts are easy to read and to compare, and have no attributes that nothing reads.
#include <functional>
#include <map>

#include "tests/project/Sources.h"

namespace {

void eachLayoutLine(const std::function<void(const std::string& line, const std::string& place)>& look) {
    int lines = 0;
    for (const auto& entry : std::filesystem::recursive_directory_iterator("assets/ui")) {
        if (entry.path().extension() != ".xml") continue;
        std::ifstream in(entry.path());
        std::string line;
        bool isLayout = false;
        for (int number = 1; std::getline(in, line); ++number, ++lines) {
            if (line.starts_with("<Layout ")) isLayout = true;
            if (isLayout) look(line, entry.path().string() + ":" + std::to_string(number));
        }
    }
    EXPECT_GT(lines, 0);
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
    for (const auto& entry : std::filesystem::recursive_directory_iterator("Classes/UI")) {
        if (!entry.is_regular_file()) continue;
        for (const std::string& path : found(contentOf(entry), fills)) {
            const std::string label = path.substr(path.rfind('.') + 1);
            const bool says =
                std::ranges::any_of(sayWho, [&](const auto& word) { return label.find(word) != label.npos; });
            EXPECT_TRUE(says ||
                        std::regex_search(layouts, std::regex("Name=\"" + label + "\" [^>]*Verbatim")))
                << entry.path() << ": " << label;
        }
    }
}

// Finds the attributes in the loader's source, in calls such as `a.integer("W")`. If the loader gets another
// function that reads numbers, add it to `real` or `whole`.
TEST(Project, layouts_have_only_attributes_that_their_loader_reads) {
    std::string loader =
        contentOf("Classes/Widgets/LayoutLoader.cpp") + contentOf("Classes/Widgets/ExtraWidth.cpp");
    // Attributes that are read as numbers with decimals, and as whole numbers.
    const std::set<std::string> real = found(loader, R"re((?:real|f64)\("(\w+)"\))re");
    const std::set<std::string> whole = found(loader, R"re((?:integer|length)\("(\w+)"\))re");
    // Attributes of a single kind of element are read in the function that makes it.
    std::map<std::string, std::set<std::string>> own;
    for (const std::string& element : found(loader, R"re(D_Control\* (?:LayoutLoader::)?make(\w+)\()re")) {
        const size_t begin = loader.find("make" + element + "(const"), end = loader.find("\n}\n", begin);
        own[element] = found(loader.substr(begin, end - begin), R"re("(\w+)")re");
        loader.erase(begin, end - begin);
    }
    std::set<std::string> known = found(loader, R"re(\.\w+\("(\w+)"\))re");
    // `Mirror` is read by tools/assets/Mirror.cpp, for languages that are written from right to left.
    known.insert("Mirror");
    const std::regex attribute(R"re( (\w+)="([^"]*)")re"), number("-?[0-9]+");
    eachLayoutLine([&](const std::string& line, const std::string& place) {
        if (line.find("<!--") != std::string::npos) return;
        const size_t begin = line.find('<') + 1;
        const std::string element = line.substr(begin, line.find(' ', begin) - begin);
        for (std::sregex_iterator at(line.begin(), line.end(), attribute), end; at != end; ++at) {
            const std::string name = (*at)[1], value = (*at)[2];
            EXPECT_TRUE(known.contains(name) || own[element].contains(name))
                << place << ": nobody reads " << name << " of a " << element;
            EXPECT_TRUE(!whole.contains(name) || real.contains(name) || std::regex_match(value, number))
                << place << ": " << name << " is a whole number, not " << value;
        }
    });
}
