#include "Classes/Data/TextTables.h"

#include "Classes/Data/StaticDB.h"
#include "Classes/Data/Tinyxml_loader.h"
#include "Classes/Platform/base/Globals.h"
#include "engine/base/Log.h"

namespace {

const char* languageList = "font/lang.xml";

Tinyxml_loader::Document open(const std::string& file) {
    Tinyxml_loader::Document document;
    if (g_bLoadDBFormTmp) document = Tinyxml_loader::LoadTiXmlCodumentOnTmp(file, false);
    if (!document || document->Error()) document = Tinyxml_loader::LoadTiXmlCodument(file);
    if (!document || !document->Error()) return document;
    engine::log("%s is damaged: %s", file.c_str(), document->ErrorStr());
    return nullptr;
}

}  // namespace

TextTables::TextTables(TableRegistry& registry) : m_registry(registry) {
    registry.registerSource(0, [this] { return LoadTextInfo(); });
}

bool TextTables::_initLang() {
    auto document = open(languageList);
    if (!document) return false;
    Row root(document);
    if (root.has("FontRoot")) g_strFontRoot = root.text("FontRoot");
    m_languages.clear();
    for (Row row : root)
        m_languages.add(row.u8("Id"), {row.u8("Id"), row.i8("FontFixed"), row.text("Name"), row.text("Icon"),
                                       row.text("file"), row.text("Font")});
    // The device may speak what this edition doesn't.
    if (!GetLangInfo(g_Lang) && root.has("default")) g_Lang = root.u8("default");
    if (const T_LangInfo* language = GetLangInfo(g_Lang)) {
        if (!language->Font.empty()) g_strFontFolder = language->Font;
        g_FontFixed = language->FontFixed;
    }
    return true;
}

bool TextTables::LoadTextInfo() {
    const T_LangInfo* language = GetLangInfo(g_Lang);
    auto document = language ? open(language->file) : nullptr;
    if (!document) return false;
    for (Row group : Row(document))
        for (Row text : group)
            if (text.has("Id")) m_texts.add(text.u32("Id"), text.text("Txt"));
    return true;
}

const std::string& TextTables::GetTextInfo(uint32_t id) {
    static const std::string none;
    m_registry.load(0);
    const std::string* text = m_texts.find(id);
    return text ? *text : none;
}

const std::string& GetTextInfo(uint32_t id) { return StaticDB::Instance()->GetTextInfo(id); }
