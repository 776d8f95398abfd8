#include "Classes/Data/TextTables.h"

#include <algorithm>

#include "Classes/Data/TableRegistry.h"
#include "Classes/Platform/base/Globals.h"
#include "Classes/Platform/base/Languages.h"
#include "engine/base/FormatText.h"
#include "engine/base/WholeWords.h"

namespace {

constexpr int textTable = 0;  // its id in StaticDB
const char* languageList = "font/lang.xml";

// These return the form of a word that a number needs, as an index in the order in which translators write
// the forms.
int firstForm(long long) { return 0; }
int upToOneOrMore(long long count) { return count < 2 ? 0 : 1; }
int slavicForm(long long count) {
    const long long last = count % 10, tens = count / 10 % 10;
    if (tens == 1 || last == 0 || last > 4) return 2;  // for example 0, 5 to 20, 25 to 30
    return last == 1 ? 0 : 1;
}
int arabicForm(long long count) {
    if (count < 3) return int(std::max(count, 0LL));  // 0, 1 and 2 each have a form of their own
    const long long last = count % 100;
    if (last >= 3 && last <= 10) return 3;
    return last > 10 ? 4 : 5;  // form 5: for example 100 to 102, 200 to 202
}

// Returns null for a language with two forms, the first of them only for 1, as in English.
engine::WordForm wordFormOf(uint8_t language) {
    switch (language) {
        case Language::Chinese:
        case Language::Japanese:
        case Language::SimplifiedChinese:
        case Language::Thai:
        case Language::Korean: return firstForm;
        case Language::French:
        case Language::Portuguese: return upToOneOrMore;
        case Language::Russian: return slavicForm;
        case Language::Arabic: return arabicForm;
        default: return nullptr;
    }
}

}  // namespace

TextTables::TextTables(TableRegistry& registry) : m_registry(registry) {
    registry.registerSource(textTable, [this] { return LoadTextInfo(); });
}

bool TextTables::_initLang() {
    auto document = readNewest(languageList);
    if (!document) return false;
    Row root(document);
    if (root.has("FontRoot")) g_strFontRoot = root.text("FontRoot");
    m_languages.clear();
    for (Row row : root)
        m_languages.add(row.u8("Id"), {.Id = row.u8("Id"),
                                       .FontFixed = row.i8("FontFixed"),
                                       .Name = row.text("Name"),
                                       .Icon = row.text("Icon"),
                                       .file = row.text("file"),
                                       .Font = row.text("Font")});
    if (!GetLangInfo(g_Lang) && root.has("default")) g_Lang = root.u8("default");
    if (const T_LangInfo* language = GetLangInfo(g_Lang)) {
        if (!language->Font.empty()) g_strFontFolder = language->Font;
        g_FontFixed = language->FontFixed;
    }
    return true;
}

bool TextTables::LoadTextInfo() {
    const T_LangInfo* language = GetLangInfo(g_Lang);
    auto document = language ? readNewest(language->file) : nullptr;
    if (!document) return false;
    engine::setWordForm(wordFormOf(g_Lang));
    const char* spaceWithoutBreak = "\u202F";  // lines aren't wrapped there
    engine::setThousandsSign(thousandsSign() == ' ' ? spaceWithoutBreak : ",");
    engine::setWholeWords(Row(document).text("Words"));
    for (Row group : Row(document))
        for (Row text : group)
            if (text.has("Id")) m_texts.add(text.u32("Id"), text.text("Txt"));
    return true;
}

const std::string& TextTables::GetTextInfo(uint32_t id) {
    static const std::string none;
    m_registry.load(textTable);
    const std::string* text = m_texts.find(id);
    return text ? *text : none;
}

const std::string& GetTextInfo(uint32_t id) { return textTables().GetTextInfo(id); }
