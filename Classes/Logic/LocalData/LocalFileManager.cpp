#include "Classes/Logic/LocalData/LocalFileManager.h"

#include <tinyxml2.h>

#include "Classes/Data/Row.h"
#include "Classes/Data/Tinyxml_loader.h"
#include "Classes/Platform/base/RowOrder.h"
#include "engine/base/Log.h"
#include "engine/files/Files.h"

namespace {

// What an entry contains: several texts, one text, a text and a spell, or a number.
enum Shape { Layouts, Text, TextAndSpell, Number };

struct FileFormat {
    E_UserLocalDataType kind;
    const char* file;
    Shape shape;
    const char* attribute = nullptr;  // name of the attribute with the text or the number
};

// In the order of E_UserLocalDataType.
constexpr FileFormat formats[] = {
    {LocalHomeLayout, "homelayout.tmp", Layouts},
    {LocalTeamDefend, "TeamDefend.tmp", Layouts},
    {LocalBestOfThree, "best3.tmp", Layouts},
    {LocalRacing, "RacingHero.tmp", Text, "Heros"},
    {LocalSandTable, "HeroTeam.tmp", Layouts},
    {LocalTeamDungeon, "TeamDungeon.tmp", Layouts},
    {LocalSweepHeroes, "CleanHero.tmp", Text, "Heros"},
    {LocalGuildBoss, "BossHero.tmp", Text, "Heros"},
    {LocalWorldBoss, "WorldBossHero.tmp", Text, "Heros"},
    {LocalWorldBossOne, "WorldBossOne.tmp", Layouts},
    {LocalLeague, "LeagueHero.tmp", Text, "Heros"},
    {LocalChampionship, "championship2.tmp", Text, "Heros"},
    {LocalSoulArmsLock, "salock.tmp", Text, "data"},
    {LocalHeroPreference, "HeroPreference.tmp", Text, "Heros"},
    {LocalUncharted, "uncharted.tmp", Layouts},
    {LocalUnchartedBoss, "uncboss.tmp", Text, "Heros"},
    {LocalCoop, "MultiPveHero.tmp", TextAndSpell, "Heros"},
    {LocalFriendLove, "frdlove.tmp", Text, "Frds"},
    {LocalFestival, "fes.tmp", Number, "ver"},
    {LocalCampDungeon, "campd.tmp", Layouts},
    {LocalMarketingEvents, "af.tmp", Number, "ver"},
    {LocalCampBoss, "campb.tmp", Text, "Heros"},
    {LocalHeroBinding, "Hero.tmp", Text, "Heros"},
};
static_assert(hasRowForEach(formats, &FileFormat::kind, 0, LocalKinds - 1));

// False if the row doesn't contain this kind of data.
bool readEntry(const FileFormat& format, const Row& row, UserXmlStrData& entry) {
    switch (format.shape) {
        case Layouts:
            row.read({{"HomeLayoutIndex", &entry.index}});
            for (Row layout : row) entry.texts.emplace_back(layout.text("BuildingPos"));
            return true;
        case TextAndSpell:
            entry.index = row.i32("MagicId");
            entry.texts = {row.text(format.attribute)};
            return row.has(format.attribute) || row.has("MagicId");
        case Text: entry.texts = {row.text(format.attribute)}; return row.has(format.attribute);
        case Number: entry.index = row.i32(format.attribute); return row.has(format.attribute);
    }
    return false;
}

// `defaultIndex`: see `File`.
void writeEntry(const FileFormat& format, const UserXmlStrData& entry, int32_t defaultIndex,
                tinyxml2::XMLElement& row) {
    const std::string text = entry.texts.empty() ? "" : entry.texts[0];
    switch (format.shape) {
        case Layouts:
            row.SetAttribute("HomeLayoutIndex", entry.index);
            if (defaultIndex >= 0) row.SetAttribute("DefaultIndex", defaultIndex);
            for (const std::string& layout : entry.texts)
                row.InsertNewChildElement("Building")->SetAttribute("BuildingPos", layout.c_str());
            break;
        case TextAndSpell:
            row.SetAttribute(format.attribute, text.c_str());
            row.SetAttribute("MagicId", entry.index);
            break;
        case Text: row.SetAttribute(format.attribute, text.c_str()); break;
        case Number: row.SetAttribute(format.attribute, entry.index); break;
    }
}

}  // namespace

LocalFileManager* LocalFileManager::Instance() {
    static LocalFileManager manager;
    return &manager;
}

LocalFileManager::File LocalFileManager::read(E_UserLocalDataType kind, const std::string& path) {
    const FileFormat& format = formats[kind];
    File file;
    constexpr bool noticeMissing = false;  // before the first choice there is no file
    auto document = Tinyxml_loader::LoadTiXmlCodument(path, noticeMissing);
    for (Row row : Row(document)) {
        if (!row.has("UserId")) continue;
        const int64_t user = parseNumber(row.text("UserId"));
        row.read({{"DefaultIndex", &file.defaultIndex}});
        // If a player has two entries, the second one is ignored. But layouts are added to those of the first
        // one.
        auto found = file.entries.find(user);
        if (found != file.entries.end() && format.shape != Layouts) continue;
        UserXmlStrData entry = found == file.entries.end() ? UserXmlStrData() : found->second;
        if (readEntry(format, row, entry)) file.entries[user] = std::move(entry);
    }
    return file;
}

bool LocalFileManager::write(E_UserLocalDataType kind, const File& file, const std::string& path) {
    tinyxml2::XMLDocument document;
    document.InsertEndChild(document.NewDeclaration());
    auto list = document.NewElement("List");
    document.InsertEndChild(list);
    for (const auto& [user, entry] : file.entries) {
        auto row = list->InsertNewChildElement("User");
        row->SetAttribute("UserId", user);
        writeEntry(formats[kind], entry, file.defaultIndex, *row);
    }
    tinyxml2::XMLPrinter printer;
    document.Print(&printer);
    const bool written = engine::writeFile(path, printer.CStr());
    if (!written) engine::log("choices can't be written to %s", path.c_str());
    return written;
}

void LocalFileManager::Load(E_UserLocalDataType kind) {
    m_files[kind] = read(kind, engine::writablePath() + formats[kind].file);
}

bool LocalFileManager::Save(E_UserLocalDataType kind) const {
    return write(kind, m_files[kind], engine::writablePath() + formats[kind].file);
}

const UserXmlStrData* LocalFileManager::GetUserXmlStrData(E_UserLocalDataType kind, int64_t user) const {
    auto found = m_files[kind].entries.find(user);
    return found == m_files[kind].entries.end() ? nullptr : &found->second;
}

void LocalFileManager::SetUserXmlStrData(E_UserLocalDataType kind, int64_t user, UserXmlStrData entry) {
    m_files[kind].entries[user] = std::move(entry);
}

bool LocalFileManager::SaveFile(const UserEntries& entries, const std::string& path) {
    return write(LocalHomeLayout, {entries}, path);
}

UserEntries LocalFileManager::LoadFile(const std::string& path) {
    return read(LocalHomeLayout, path).entries;
}
