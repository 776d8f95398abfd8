#include "server/GameTexts.h"

#include "Classes/Data/Row.h"
#include "Classes/Data/Tinyxml_loader.h"
#include "Classes/Platform/base/Languages.h"

namespace sample {

static_assert(English == Language::English);

// The file with the texts of each language.
static const std::map<uint32_t, std::string>& files() {
    static const std::map<uint32_t, std::string> all = [] {
        std::map<uint32_t, std::string> found;
        if (const auto languages = Tinyxml_loader::LoadTiXmlCodument("font/lang.xml"))
            for (const Row row : Row(languages)) found[row.u32("Id")] = row.text("file");
        return found;
    }();
    return all;
}

static std::map<uint32_t, std::string> read(uint32_t language) {
    std::map<uint32_t, std::string> texts;
    const auto file = files().find(language);
    const auto document = file == files().end() ? nullptr : Tinyxml_loader::LoadTiXmlCodument(file->second);
    if (!document) return texts;
    for (const Row group : Row(document))
        for (const Row text : group) texts[text.u32("Id")] = text.text("Txt");
    return texts;
}

bool isSpoken(uint32_t language) { return files().contains(language); }

const std::map<uint32_t, std::string>& gameTexts(uint32_t language) {
    static std::map<uint32_t, std::map<uint32_t, std::string>> known;
    auto texts = known.find(language);
    if (texts == known.end()) texts = known.emplace(language, read(language)).first;
    return texts->second;
}

std::string_view gameText(uint32_t language, uint32_t id) {
    const auto& own = gameTexts(language);
    if (const auto text = own.find(id); text != own.end() && !text->second.empty()) return text->second;
    return language == English ? std::string_view() : gameText(English, id);
}

}  // namespace sample
