// The languages of the game, and the texts of the chosen one.
#pragma once

#include <cstdint>
#include <string>

#include "Classes/Data/Table.h"

class TableRegistry;

struct T_LangInfo {
    uint8_t Id = 0;        // a number of `Language`
    int8_t FontFixed = 0;  // added to the font sizes of layouts
    std::string Name;      // in the language itself
    std::string Icon;      // isn't used
    std::string file;      // of its texts
    std::string Font;      // the folder of its fonts
};

class TextTables {
public:
    explicit TextTables(TableRegistry& registry);

    // Reads the language list, and sets how texts of the current language are drawn. Chooses the default
    // language if none is chosen, or if this edition lacks the chosen one. Returns false if there is no list.
    bool _initLang();
    // Returns null if this edition lacks the language.
    const T_LangInfo* GetLangInfo(uint8_t id) const { return m_languages.find(id); }
    const Table<T_LangInfo, uint8_t>& languages() const { return m_languages; }

    // Reads the texts of the current language. Texts that it lacks stay in the previous language. Returns
    // false if there is no file.
    bool LoadTextInfo();
    const std::string& GetTextInfo(uint32_t id);  // the same as the function `GetTextInfo` below

private:
    TableRegistry& m_registry;
    Table<T_LangInfo, uint8_t> m_languages;
    Table<std::string, uint32_t> m_texts;
};

TextTables& textTables();

// Returns a text of the current language, or an empty one for an unknown id. If it has placeholders, fill
// them with formatText.
const std::string& GetTextInfo(uint32_t id);
