#include "tools/sheet/TestLanguage.h"

#include <tinyxml2.h>

#include "Classes/Data/Row.h"
#include "Classes/Data/TextTables.h"
#include "Classes/Data/Tinyxml_loader.h"
#include "Classes/Platform/base/Languages.h"
#include "engine/base/Utf8.h"
#include "engine/files/Files.h"

namespace {

bool isLetter(char c) { return std::isalpha(uint8_t(c)); }

std::string word(const std::string& english, int language) {
    constexpr char32_t firstIdeograph = 0x4E00, ideographs = 2500;
    constexpr const char32_t* arabic = U"ابكدهفجحيجكلمنوبقرستوفوخيز";
    std::string text;
    if (language == Language::Chinese) {
        constexpr size_t lettersEach = 3;
        for (size_t i = 0; i < english.size(); i += lettersEach)
            engine::appendCharacter(
                text, firstIdeograph +
                          char32_t(std::hash<std::string>()(english.substr(i, lettersEach)) % ideographs));
    } else if (language == Language::Arabic) {
        for (char c : english) engine::appendCharacter(text, arabic[std::tolower(c) - 'a']);
    } else {  // a third longer, with umlauts
        text = english;
        if (const size_t vowel = text.find_first_of("aou"); vowel != text.npos)
            text.replace(vowel, 1, text[vowel] == 'a' ? "ä" : text[vowel] == 'o' ? "ö" : "ü");
        text += std::string("schaften").substr(0, (english.size() + 1) / 3);
    }
    return text;
}

// Replaces all words of a text, but not its placeholders.
std::string translated(const std::string& english, int language) {
    std::string text;
    for (size_t at = 0; at < english.size();) {
        size_t end = at;
        if (english[at] == '%') {
            end = english.find_first_not_of("0123456789.+-lh$", at + 1);
            end = std::min(end == english.npos ? end : end + 1, english.size());
            text += english.substr(at, end - at);
        } else if (isLetter(english[at])) {
            while (end < english.size() && isLetter(english[end])) ++end;
            text += word(english.substr(at, end - at), language);
        } else {
            text += english[end++];
        }
        at = end;
    }
    return text;
}

}  // namespace

bool writeTestLanguage(int language, const std::string& folder) {
    TextTables& tables = textTables();
    if (!tables._initLang()) return false;
    const T_LangInfo *from = tables.GetLangInfo(Language::English),
                     *to = tables.GetLangInfo(uint8_t(language));
    auto document = from && to ? Tinyxml_loader::LoadTiXmlCodument(from->file) : nullptr;
    if (!document) return false;
    tinyxml2::XMLPrinter printer;
    printer.OpenElement("Texts");
    for (Row group : Row(document)) {
        printer.OpenElement("Group");
        for (Row text : group) {
            printer.OpenElement("Text");
            printer.PushAttribute("Id", text.u32("Id"));
            printer.PushAttribute("Txt", translated(text.text("Txt"), language).c_str());
            printer.CloseElement();
        }
        printer.CloseElement();
    }
    printer.CloseElement();
    // Files in qz_data are scrambled. So the texts are written to another folder, which the list of languages
    // then names.
    std::string list = engine::readFile("font/lang.xml").value_or("");
    const size_t at = list.find(to->file);
    return at != list.npos && engine::makeFolder(folder + "/font") &&
           engine::writeFile(folder + "/font/lang.xml",
                             list.replace(at, to->file.size(), "font/standin.xml")) &&
           engine::writeFile(folder + "/font/standin.xml", printer.CStr());
}
