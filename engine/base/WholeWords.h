// Chinese is written without spaces, and its lines don't break within words: those of the language that is spoken.
#pragma once

#include <cstddef>
#include <string>
#include <string_view>

namespace engine {

void setWholeWords(std::string_view words);  // with a space between them
// How many letters the longest one has that begins there; 1 for none.
size_t wholeWordAt(const std::u32string& text, size_t at);

}  // namespace engine
