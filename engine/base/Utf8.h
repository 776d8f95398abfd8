// Reads, cuts and converts UTF-8. Invalid bytes are read as U+FFFD.
#pragma once

#include <string>
#include <string_view>

namespace engine {

// Returns the character at `at`, and moves `at` behind it. `at` must be inside the text.
char32_t nextCharacter(std::string_view text, size_t& at);
// Returns the beginning of a text, at most `bytes` long, without splitting a character.
std::string_view cutText(std::string_view text, size_t bytes);
// Returns the text without its last character if that is incomplete, since the text was cut off there.
std::string_view wholeText(std::string_view text);

void appendCharacter(std::string& text, char32_t character);
std::u32string toUtf32(std::string_view text);
std::u16string toUtf16(std::string_view text);
std::string fromUtf16(std::u16string_view text);

}  // namespace engine
