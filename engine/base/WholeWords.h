// Words that mustn't be broken at the end of a line: a list for Chinese, which has no spaces between words.
#pragma once

#include <cstddef>
#include <string>
#include <string_view>

namespace engine {

void setWholeWords(std::string_view words);  // with a space between them
// Returns the length of the longest word of the list that begins at `at`; 1 if there is none.
size_t wholeWordAt(const std::u32string& text, size_t at);

}  // namespace engine
