#include "engine/base/WholeWords.h"

#include <algorithm>
#include <unordered_set>

#include "engine/base/Utf8.h"

namespace engine {

static std::unordered_set<std::u32string> wholeWords;
static size_t longest = 1;  // characters of the longest word

void setWholeWords(std::string_view words) {
    wholeWords.clear();
    longest = 1;
    const std::u32string all = toUtf32(words);
    for (size_t begin = 0; begin < all.size();) {
        const size_t end = std::min(all.find(U' ', begin), all.size());
        wholeWords.insert(all.substr(begin, end - begin));
        longest = std::max(longest, end - begin);
        begin = end + 1;
    }
}

size_t wholeWordAt(const std::u32string& text, size_t at) {
    size_t length = std::min(longest, text.size() - at);
    while (length > 1 && !wholeWords.contains(text.substr(at, length))) --length;
    return length;
}

}  // namespace engine
