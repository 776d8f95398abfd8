// Characters of all lengths, and invalid bytes.
#include "engine/base/Utf8.h"

namespace {

using namespace engine;

TEST(Utf8, characters_of_every_length_survive_conversion_to_utf16) {
    const std::string text = "aé漢😀";
    EXPECT_EQ(toUtf32(text), U"aé漢😀");
    EXPECT_EQ(toUtf16(text), u"aé漢😀");
    EXPECT_EQ(fromUtf16(toUtf16(text)), text);
    // Half of a surrogate pair becomes a replacement character.
    EXPECT_EQ(fromUtf16(std::u16string(1, char16_t(0xD83D)) + u"x"), "\xEF\xBF\xBDx");
}

TEST(Utf8, invalid_bytes_become_replacement_characters) {
    for (const char* broken :
         {"\xFF", "\xC3", "\xE6\xBC", "\xF0\x9F\x98", "\x80", "\xC0\xAF", "\xED\xA0\x80"})
        EXPECT_EQ(toUtf32(broken)[0], U'\uFFFD') << broken;
    EXPECT_EQ(toUtf32("\xC3x"), U"\uFFFDx");
}

TEST(Utf8, cutting_a_text_never_splits_a_character) {
    const std::string text = "a漢😀";                       // characters of 1, 3 and 4 bytes
    const size_t kept[] = {0, 1, 1, 1, 4, 4, 4, 4, 8, 8};  // how many bytes remain if it is cut to 0, 1, 2, …
    for (size_t bytes = 0; bytes < std::size(kept); ++bytes)
        EXPECT_EQ(cutText(text, bytes).size(), kept[bytes]);
    // A text may also arrive with half a character at its end.
    for (size_t bytes = 0; bytes <= text.size(); ++bytes)
        EXPECT_EQ(wholeText(text.substr(0, bytes)), cutText(text, bytes));
}

}  // namespace
