// Texts are UTF-8 everywhere; these step through them and lead to other forms. Bytes that are no UTF-8 become
// U+FFFD.
#pragma once

#include <string>
#include <string_view>

namespace engine {

// The character at a position, which moves behind it. The position must lie inside the text.
char32_t nextCharacter(std::string_view text, size_t& at);
// As much of the beginning as fits into so many bytes without splitting a character.
std::string_view cutText(std::string_view text, size_t bytes);
// Without a character at its end that somebody else has split.
std::string_view wholeText(std::string_view text);

void appendCharacter(std::string& text, char32_t character);
std::u32string toUtf32(std::string_view text);
std::u16string toUtf16(std::string_view text);
std::string fromUtf16(std::u16string_view text);

}  // namespace engine
