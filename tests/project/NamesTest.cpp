// Checks names and numbers that the compiler can't check: without these tests only a player would notice that
// one is missing, or used twice.
#include <map>

#include "tests/project/Sources.h"

// The sample server saves a player's data under the names of its structs. Two structs with the same name
// would overwrite each other.
TEST(Project, structs_that_the_server_saves_have_unique_names) {
    std::map<std::string, std::string> places;
    for (const char* extension : {".h", ".cpp"})
        for (const std::string& file : filesIn("server", extension)) {
            const std::string code = contentOf(file);
            for (const std::string& name : found(code, R"((?:^|\n)struct (\w+))")) {
                if (code.find("get<" + name + ">()") == std::string::npos) continue;
                const auto [place, isNew] = places.emplace(name, file);
                EXPECT_TRUE(isNew) << name << " stands in " << place->second << " and in " << file;
            }
        }
    EXPECT_GT(places.size(), 50u);
}

// A window with a mood that isn't drawn would have no background.
TEST(Project, every_mood_of_a_window_has_a_drawn_background) {
    const std::set<std::string> drawn = found(contentOf("assets/art/moods.xml"), R"re(<mood of="_(\w+)")re");
    std::set<std::string> worn;
    for (const std::string& file : filesIn("assets/ui", ".xml"))
        for (const std::string& mood : found(contentOf(file), R"re(\sMood="(\w*)")re")) {
            EXPECT_TRUE(drawn.contains(mood)) << file << ": nobody has drawn Mood=\"" << mood << '"';
            worn.insert(mood);
        }
    EXPECT_EQ(worn, drawn);
}

// A number without a text would leave a button or a question empty.
TEST(Project, every_text_that_the_code_shows_exists) {
    std::set<std::string> written;
    for (const char* texts : {"assets/text/en", "assets/tables"})
        written.merge(found(contentOf(texts), R"re(<Text Id="(\d+)")re"));
    std::set<std::string> said =
        found(contentOf("Classes"), R"re(\b(?:Text\w* = |GetTextInfo\()([1-9]\d*)\b)re");
    // Finds ids of texts in constants of functions. Numbers with fewer digits, such as heights, aren't ids of
    // texts.
    said.merge(found(contentOf("Classes"), R"re(\btext\w* = ([1-9]\d{3,})\b)re"));
    said.merge(found(contentOf("Classes/Platform/base/Texts.h"), R"re(uint32_t \w+ = (\d+))re"));
    EXPECT_GT(said.size(), 2'000u);
    for (const std::string& text : said)
        EXPECT_TRUE(written.contains(text)) << "nobody has written text " << text;
}

// A refusal without a text would look like a button that does nothing.
TEST(Project, every_refusal_of_a_guild_has_a_text) {
    const std::string records = contentOf("Classes/Net/NetCenter/GuildMessages.h"),
                      texts = contentOf("Classes/Logic/Guild/Guild.cpp");
    // The results of an answer are at the beginning of its struct: `enum : int32_t { Done = 0, Full = 1 };`
    const std::string results = R"( \{[^\n]*\n +enum : int32_t \{([^}]*)\})";
    const std::set<std::string> answers = found(records, R"(struct (\w+))" + results);
    EXPECT_GE(answers.size(), 7u);
    for (const std::string& answer : answers)
        for (const std::string& list : found(records, "struct " + answer + results))
            for (const std::string& result : found(list, R"((\w+) = )")) {
                const std::string row = "Result::" + answer + "::" + result + ",";
                EXPECT_TRUE(result == "Done" || texts.find(row) != texts.npos) << row << " has no text";
            }
}
