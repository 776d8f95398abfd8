#include "server/Translations.h"

#include <algorithm>
#include <map>
#include <utility>

#include "Classes/Data/Row.h"
#include "Classes/Data/Tinyxml_loader.h"
#include "Classes/Net/GiftRecords.h"
#include "Classes/Platform/base/Languages.h"
#include "server/GameTexts.h"

namespace sample {

namespace {

// The ids of the servers' own texts, and of the players' names in the sample world.
constexpr uint32_t FirstText = 994100, LastText = 994299, FirstName = 995000, LastName = 995199;
uint32_t spoken = English;  // the language of the texts that are written now

using Dictionary = std::map<std::string, std::string, std::less<>>;  // translations by the English text

bool isOurs(uint32_t id) {
    return (id >= FirstText && id <= LastText) || (id >= FirstName && id <= LastName);
}

// The translations of the servers' own texts.
Dictionary wordsIn(uint32_t language) {
    Dictionary words;
    const auto& own = gameTexts(language);
    for (const auto& [id, english] : gameTexts(English))
        if (const auto found = own.find(id); isOurs(id) && found != own.end() && !found->second.empty())
            words[english] = found->second;
    return words;
}

}  // namespace

void useLanguage(uint32_t language) { spoken = language; }

LanguageScope::LanguageScope(uint32_t language) : m_before(std::exchange(spoken, language)) {}
LanguageScope::~LanguageScope() { spoken = m_before; }

uint8_t ownCurrency() {
    const bool isEuro = spoken == Language::French || spoken == Language::German;
    return isEuro ? CurrencyEUR : CurrencyUSD;
}

void useLanguage(std::string_view shortName) {
    const auto languages = Tinyxml_loader::LoadTiXmlCodument("font/lang.xml");
    if (!languages) return;
    for (const Row row : Row(languages))
        if (std::string_view(row.text("file")).ends_with("_" + std::string(shortName) + ".xml"))
            useLanguage(row.u32("Id"));
}

std::string_view translationOf(std::string_view english) {
    if (spoken == English || english.empty()) return english;
    static std::map<uint32_t, Dictionary> known;  // the dictionaries by language
    auto words = known.find(spoken);
    if (words == known.end()) words = known.emplace(spoken, wordsIn(spoken)).first;
    const auto found = words->second.find(english);
    return found == words->second.end() ? english : std::string_view(found->second);
}

bool isCalled(std::string_view english, std::string_view name) {
    return english == name || translationOf(english) == name;
}

std::string translatedPage(std::string_view page) {
    std::string said;
    bool isTag = false;  // tags stay, even if their name is also a text
    for (size_t at = 0; at < page.size();) {
        const size_t end = std::min(page.find_first_of("<>\n", at), page.size());
        const std::string_view part = page.substr(at, end - at);
        said += isTag ? part : translationOf(part);
        if (end == page.size()) break;
        said += page[end];
        if (page[end] != '\n') isTag = page[end] == '<';
        at = end + 1;
    }
    return said;
}

}  // namespace sample
