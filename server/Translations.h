// What the servers say by themselves, in the language of whom they speak to. They know it in English; how else
// it is said stands among the game's own texts.
#pragma once

#include <string>
#include <string_view>

#include "Classes/Net/Message.h"
#include "engine/base/Log.h"

namespace sample {

// Whoever is spoken to from now on: a number of the language list.
void useLanguage(uint32_t language);
uint8_t ownCurrency();                         // in which he pays, as gift bags number them
void useLanguage(std::string_view shortName);  // "de"
// For as long as somebody else is told something.
class LanguageScope {
public:
    explicit LanguageScope(uint32_t language);
    LanguageScope(const LanguageScope&) = delete;
    ~LanguageScope();

private:
    uint32_t m_before;
};
// As it is when the language has no other words for it, as for what players have written.
std::string_view translationOf(std::string_view english);
// Neighbours and clubs have a name in each language, and are found by both.
bool isCalled(std::string_view english, std::string_view name);
// The same for each line of a page, between its tags.
std::string translatedPage(std::string_view page);

template <size_t N>
void setText(char (&field)[N], std::string_view english) {
    const std::string_view words = translationOf(english);
    if (words.size() >= N && words != english)
        engine::log("cut to %zu bytes: %s", N - 1, std::string(words).c_str());
    ::setText(field, words);
}

// What a player has typed. No box takes the end of a line, which would cover what others say.
inline bool isControlCharacter(char sign) { return sign > 0 && sign < ' '; }
template <size_t N>
std::string typed(const char (&field)[N]) {
    std::string words = text(field);
    std::erase_if(words, isControlCharacter);
    return words;
}
inline bool isBlank(std::string_view words) { return words.find_first_not_of(' ') == words.npos; }

// What goes to several readers, or waits for one, keeps its names and words in English until it is told.
template <class Record>
Record translatedRecord(Record m) {
    setText(m.name, text(m.name));
    if constexpr (requires { m.secondName; }) setText(m.secondName, text(m.secondName));
    if constexpr (requires { m.text; }) setText(m.text, text(m.text));
    return m;
}

}  // namespace sample
