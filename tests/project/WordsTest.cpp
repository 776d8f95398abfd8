// Checks the texts of the sample server. The code has them in English, and their translations are found by
// the English sentence. If a sentence is changed only in the code, or only among the texts, all players see
// it in English.
#include "tests/project/Sources.h"

TEST(Project, every_text_of_the_server_can_be_translated) {
    std::string code = contentOf("server");
    for (auto [written, meant] : {std::pair(R"((^|\s)//[^\n]*)", ""),  // comments
                                  {R"("\n\s*")", ""},  // a long sentence goes on in the next line
                                  {R"(\\u202F)", "\u202F"}})
        code = std::regex_replace(code, std::regex(written), meant);

    const std::set<std::string> texts =
        found(contentOf("assets/text/en/sampleserver.xml") + contentOf("assets/text/en/neighbours.xml"),
              R"re(Txt="([^"]*)")re");
    EXPECT_GT(texts.size(), 200u);
    const std::set<std::string> said = found(code, R"re(["<>\n]([^"<>\n]+)(?=["<>\n]))re");
    for (const std::string& text : texts) EXPECT_TRUE(said.contains(text)) << "nobody says: " << text;

    // Texts that no game shows.
    const std::set<std::string> unheard{"The valley", "A Handful of Sparks", "A Pocket of Sparks",
                                        "A Hat of Sparks"};
    for (const char* several :
         {R"re("([A-Z][a-z' ][^"\\\n]* [^"\\\n]*)")re", R"re(>([A-Z][a-z' ][^<>\n]* [^<>\n]*)</)re"})
        for (const std::string& sentence : found(code, several))
            EXPECT_TRUE(texts.contains(sentence) || unheard.contains(sentence))
                << "in no other language: " << sentence;
}
