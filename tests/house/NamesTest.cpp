// Names that nobody would miss before somebody plays.
#include <filesystem>
#include <fstream>
#include <regex>
#include <set>
#include <sstream>

namespace {

// What the pattern's group finds in one file, or in all of a folder.
std::set<std::string> namesIn(const std::filesystem::path& place, const std::regex& pattern) {
    std::set<std::string> names;
    if (std::filesystem::is_directory(place)) {
        for (const auto& entry : std::filesystem::directory_iterator(place))
            names.merge(namesIn(entry, pattern));
        return names;
    }
    std::stringstream text;
    text << std::ifstream(place).rdbuf();
    const std::string all = text.str();
    for (std::sregex_iterator it(all.begin(), all.end(), pattern), end; it != end; ++it)
        names.insert((*it)[1]);
    return names;
}

}  // namespace

// What the sample servers remember of a player bears the name of its struct: two of one name would meet.
TEST(House, what_the_servers_remember_has_a_name_of_its_own) {
    std::map<std::string, std::string> places;
    const std::regex definition(R"((?:^|\n)struct (\w+))");
    for (const auto& entry : std::filesystem::directory_iterator("server")) {
        std::stringstream text;
        text << std::ifstream(entry.path()).rdbuf();
        const std::string code = text.str(), file = entry.path().filename();
        for (std::sregex_iterator it(code.begin(), code.end(), definition), end; it != end; ++it) {
            const std::string name = (*it)[1];
            if (code.find("get<" + name + ">()") == std::string::npos) continue;
            const auto [place, fresh] = places.emplace(name, file);
            EXPECT_TRUE(fresh) << name << " stands in " << place->second << " and in " << file;
        }
    }
    EXPECT_GT(places.size(), 50u);
}

// A window in a mood that nobody has drawn would stand there without its ground.
TEST(House, every_mood_has_been_drawn) {
    const std::set<std::string> drawn =
        namesIn("assets/art/moods.xml", std::regex(R"re(<mood of="_(\w+)")re"));
    std::set<std::string> worn;
    for (const auto& entry : std::filesystem::recursive_directory_iterator("assets/ui"))
        if (entry.path().extension() == ".xml")
            for (const std::string& mood : namesIn(entry.path(), std::regex(R"re(\sMood="(\w*)")re"))) {
                EXPECT_TRUE(drawn.contains(mood))
                    << entry.path() << ": nobody has drawn Mood=\"" << mood << '"';
                worn.insert(mood);
            }
    EXPECT_EQ(worn, drawn);
}

// A number that says nothing leaves a button or a question without its words.
TEST(House, every_text_has_been_written) {
    std::set<std::string> written;
    for (const char* texts : {"assets/text/en", "assets/tables"})
        written.merge(namesIn(texts, std::regex(R"re(<Text Id="(\d+)")re")));
    std::set<std::string> said =
        namesIn("Classes", std::regex(R"re(\b(?:Text\w* = |GetTextInfo\()([1-9]\d*)\b)re"));
    said.merge(namesIn("Classes/Platform/base/Texts.h", std::regex(R"re(uint32_t \w+ = (\d+))re")));
    EXPECT_GT(said.size(), 2'000u);
    for (const std::string& text : said)
        EXPECT_TRUE(written.contains(text)) << "nobody has written text " << text;
}
