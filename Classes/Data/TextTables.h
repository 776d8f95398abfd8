// The languages of the game, and the texts of the chosen one.
#pragma once

#include <cstdint>
#include <string>

#include "Classes/Data/Table.h"

class TableRegistry;

struct T_LangInfo {
    uint8_t Id = 0;
    int8_t FontFixed = 0;  // added to the font sizes of layouts
    std::string Name;      // in the language itself
    std::string Icon, file, Font;
};

class TextTables {
public:
    explicit TextTables(TableRegistry& registry);

    // Reads the language list. Chooses the default language if none is chosen, or if this edition lacks the
    // chosen one.
    bool _initLang();
    const T_LangInfo* GetLangInfo(uint8_t id) const { return m_languages.find(id); }
    const Table<T_LangInfo, uint8_t>& languages() const { return m_languages; }

    // Reads the texts of the current language. Texts that it lacks stay in the previous language.
    bool LoadTextInfo();
    const std::string& GetTextInfo(uint32_t id);

private:
    TableRegistry& m_registry;
    Table<T_LangInfo, uint8_t> m_languages;
    Table<std::string, uint32_t> m_texts;
};

TextTables& textTables();

// Returns a text of the current language, or an empty one for an unknown id. If it has placeholders, fill
// them with formatText.
const std::string& GetTextInfo(uint32_t id);
