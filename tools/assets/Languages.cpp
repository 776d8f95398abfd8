#include "tools/assets/Languages.h"

#include <unicode/brkiter.h>

#include <set>

#include "engine/base/FormatText.h"
#include "tools/assets/Expression.h"

namespace {

const std::string English = "en";

std::string attribute(const tinyxml2::XMLElement& element, const char* name) {
    const char* value = element.Attribute(name);
    return value ? value : "";
}

bool isIdeographs(const icu::UnicodeString& text) {
    for (int32_t i = 0; i < text.length(); ++i)
        if (!u_hasBinaryProperty(UChar32(text[i]), UCHAR_IDEOGRAPHIC)) return false;
    return !text.isEmpty();
}

// Collects the words of texts that are written without spaces, so that the game doesn't break lines within
// them.
class WholeWords {
public:
    void addFrom(const std::string& said) {
        const auto text = icu::UnicodeString::fromUTF8(said);
        constexpr int longestName = 4;
        if (text.length() <= longestName) add(text);
        m_breaks->setText(text);
        for (int32_t begin = 0, end; (end = m_breaks->next()) != icu::BreakIterator::DONE; begin = end)
            add(text.tempSubStringBetween(begin, end));
    }
    std::string all() const {
        std::string words;
        for (const std::string& word : m_words) words += (words.empty() ? "" : " ") + word;
        return words;
    }

private:
    void add(const icu::UnicodeString& word) {
        std::string said;
        if (word.length() > 1 && isIdeographs(word)) m_words.insert(word.toUTF8String(said));
    }

    UErrorCode m_error = U_ZERO_ERROR;
    std::unique_ptr<icu::BreakIterator> m_breaks{
        icu::BreakIterator::createWordInstance(icu::Locale::getChinese(), m_error)};
    std::set<std::string> m_words;
};

}  // namespace

void Languages::add(const std::string& language, const std::string& place, const tinyxml2::XMLElement& text) {
    const long id = text.IntAttribute("Id");
    const auto [known, added] =
        m_texts[language].try_emplace(id, Text{attribute(text, "Txt"), attribute(text, "Was"), place});
    if (!added && known->second.said != attribute(text, "Txt"))
        throw Mistake("text " + std::to_string(id) + " has two wordings, in " + known->second.place +
                      " and " + place);
}

const Languages::Texts& Languages::of(const std::string& language) const {
    static const Texts none;
    const auto found = m_texts.find(language);
    return found == m_texts.end() ? none : found->second;
}

std::vector<std::string> Languages::all() const {
    std::vector<std::string> names;
    for (const auto& [language, texts] : m_texts) names.push_back(language);
    return names;
}

std::string Languages::shipped(const std::string& language) const {
    Texts texts = of(language);
    std::string problems;
    for (const auto& [id, english] : of(English)) {
        Text& text = texts[id];
        if (text.said.empty()) text.said = english.said;
        // An outdated text may have other placeholders: then English is shown until it is translated anew.
        if (engine::placeholdersOf(text.said) == engine::placeholdersOf(english.said)) continue;
        if (text.isOutdated(english.said))
            text.said = english.said;
        else
            problems += text.place + ": text " + std::to_string(id) + " has other placeholders than \"" +
                        english.said + "\"\n";
    }
    if (!problems.empty()) throw Mistake(problems);

    WholeWords words;
    for (const auto& [id, text] : texts) words.addFrom(text.said);
    tinyxml2::XMLPrinter printer(nullptr, true);
    printer.OpenElement("Texts", true);
    if (const std::string all = words.all(); !all.empty()) printer.PushAttribute("Words", all.c_str());
    printer.OpenElement("Group", true);
    for (const auto& [id, text] : texts) {
        printer.OpenElement("Text", true);
        printer.PushAttribute("Id", int(id));
        printer.PushAttribute("Txt", text.said.c_str());
        printer.CloseElement(true);
    }
    printer.CloseElement(true);
    printer.CloseElement(true);
    return printer.CStr();
}

std::string Languages::leftToDo(const std::string& language) const {
    int missing = 0, outdated = 0;
    const Texts& texts = of(language);
    for (const auto& [id, english] : of(English)) {
        if (english.said.empty()) continue;
        const auto text = texts.find(id);
        if (text == texts.end() || text->second.said.empty())
            ++missing;
        else if (text->second.isOutdated(english.said))
            ++outdated;
    }
    if (missing + outdated == 0) return {};
    return language + ": " + std::to_string(missing) + " texts missing, " + std::to_string(outdated) +
           " outdated\n";
}

std::string Languages::forTranslator(const std::string& language) const {
    // Groups the texts by the file that contains them in English, since they belong together.
    std::map<std::string, std::vector<long>> places;
    for (const auto& [id, english] : of(English))
        if (!english.said.empty()) places[english.place].push_back(id);

    const Texts& texts = of(language);
    tinyxml2::XMLPrinter printer;
    printer.PushHeader(false, true);
    printer.PushComment(" Written anew by tools/texts; docs/translating.md tells how to translate. ");
    printer.OpenElement("Texts");
    for (const auto& [place, ids] : places) {
        printer.PushComment((" " + place + " ").c_str());
        for (const long id : ids) {
            const std::string& english = of(English).at(id).said;
            const auto known = texts.find(id);
            const Text text = known == texts.end() ? Text() : known->second;
            const bool outdated = !text.said.empty() && text.isOutdated(english);
            printer.OpenElement("Text");
            printer.PushAttribute("Id", int(id));
            printer.PushAttribute("Was", (outdated ? text.was : english).c_str());
            if (outdated) printer.PushAttribute("Now", english.c_str());
            printer.PushAttribute("Txt", text.said.c_str());
            printer.CloseElement();
        }
    }
    printer.CloseElement();
    return printer.CStr();
}
