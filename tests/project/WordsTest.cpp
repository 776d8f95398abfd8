// Checks the texts of the sample server. The code has them in English, and their translations are found by
// the English sentence. If a sentence is changed only in the code, or only among the texts, all players see
// it in English.
#include "tests/project/Sources.h"

namespace {

// Returns the server's code without comments, and with each sentence as players see it.
std::string spokenCode() {
    std::string code = contentOf("server");
    for (auto [written, meant] : {std::pair(R"((^|\s)//[^\n]*)", ""),  // comments
                                  {R"("\n\s*")", ""},  // a long sentence goes on in the next line
                                  {R"(\\u202F)", "\u202F"}})
        code = std::regex_replace(code, std::regex(written), meant);
    return code;
}

}  // namespace

TEST(Project, every_text_of_the_server_can_be_translated) {
    const std::string code = spokenCode();
    const std::set<std::string> texts =
        found(contentOf("assets/text/en/sampleserver.xml") + contentOf("assets/text/en/neighbours.xml"),
              R"re(Txt="([^"]*)")re");
    EXPECT_GT(texts.size(), 200u);

    // All that stands between two quotes, tags or line ends.
    const std::set<std::string> said = found(code, R"re(["<>\n]([^"<>\n]+)(?=["<>\n]))re");
    for (const std::string& text : texts) EXPECT_TRUE(said.contains(text)) << "nobody says: " << text;

    // Sentences begin with a capital letter and have several words.
    const char* sentenceInQuotes = R"re("([A-Z][a-z' ][^"\\\n]* [^"\\\n]*)")re";
    const char* sentenceInTags = R"re(>([A-Z][a-z' ][^<>\n]* [^<>\n]*)</)re";
    const std::set<std::string> shownByNoGame{"The valley", "A Handful of Sparks", "A Pocket of Sparks",
                                              "A Hat of Sparks"};
    for (const char* pattern : {sentenceInQuotes, sentenceInTags})
        for (const std::string& sentence : found(code, pattern))
            EXPECT_TRUE(texts.contains(sentence) || shownByNoGame.contains(sentence))
                << "in no other language: " << sentence;
}
