// Translates the servers' own texts for the player who gets them. The code has them in English; the
// translations are among the game's texts.
#pragma once

#include <cstdint>
#include <string>
#include <string_view>

#include "Classes/Net/Message.h"
#include "engine/base/Log.h"

namespace sample {

// Sets the language of the texts that the servers write from now on, by its id in the language list, or by
// its short name ("de").
void useLanguage(uint32_t language);
void useLanguage(std::string_view shortName);
uint8_t ownCurrency();  // currency of that language's players, an `E_Currency`
// Sets another language until the end of the block, for a text to another player.
class LanguageScope {
public:
    explicit LanguageScope(uint32_t language);
    LanguageScope(const LanguageScope&) = delete;
    ~LanguageScope();

private:
    uint32_t m_before;
};
// Returns `english` itself if there is no translation, as for texts that players have written.
std::string_view translationOf(std::string_view english);
// Whether `name` is this English name or its translation: simulated players and guilds can be found by both.
bool isCalled(std::string_view english, std::string_view name);
// Translates the texts between the tags of an HTML or XML page, line by line.
std::string translatedPage(std::string_view page);

// Fills a text field with the translation. Within `sample` it hides the `setText` of `Classes/Net/Message.h`,
// which doesn't translate. Translations that had to be cut are logged.
template <size_t N>
void setText(char (&field)[N], std::string_view english) {
    const std::string_view words = translationOf(english);
    if (words.size() >= N && words != english)
        engine::log("cut to %zu bytes: %s", N - 1, std::string(words).c_str());
    ::setText(field, words);
}

inline bool isControlCharacter(char sign) { return sign > 0 && sign < ' '; }
// Returns the text that a player has typed, without control characters: a line break would cover the messages
// of others.
template <size_t N>
std::string typed(const char (&field)[N]) {
    std::string words = text(field);
    std::erase_if(words, isControlCharacter);
    return words;
}
inline bool isBlank(std::string_view words) { return words.find_first_not_of(' ') == words.npos; }

// Translates the texts in a record just before it is sent. Records that are stored, or go to several players,
// have them in English until then.
template <class Record>
Record translatedRecord(Record m) {
    setText(m.name, text(m.name));
    if constexpr (requires { m.secondName; }) setText(m.secondName, text(m.secondName));
    if constexpr (requires { m.text; }) setText(m.text, text(m.text));
    if constexpr (requires { m.notice; }) setText(m.notice, text(m.notice));
    return m;
}

}  // namespace sample
