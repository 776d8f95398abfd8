#include "Classes/Data/HeroTables.h"

#include <algorithm>
#include <cstring>

#include "Classes/Data/StaticDB_Consortia.h"
#include "Classes/Data/TableRegistry.h"
#include "Classes/Platform/base/Helpers.h"
#include "engine/base/FormatText.h"
#include "engine/base/Log.h"
#include "engine/files/Files.h"

namespace {

// Ids of tables in StaticDB.
constexpr int heroTable = 1, levelTable = 2, skillTable = 3;
constexpr const char* cacheFile = "qz_data/Hero.data";

// Whether the hero belongs to a guild. Levels of guild heroes are in a table of their own.
bool isGuide(const T_HeroInfo& hero) {
    constexpr uint16_t guideRace = 12;
    return hero.Race == guideRace;
}
StaticDB_Consortia& guideTables() { return *StaticDB_Consortia::Instance(); }

// Leaves the last character 0, so that the text has an end.
void copyIcon(char (&to)[32], const char* from) { std::strncpy(to, from, sizeof to - 1); }

T_HeroInfo readHero(const Row& row) {
    T_HeroInfo h;
    row.read({{"Id", &h.Id},
              {"Awake", &h.Awake},
              {"NeedLvl", &h.NeedLvl},
              {"NameID", &h.NameID},
              {"Mark", &h.Mark},
              {"Race", &h.Race},
              {"Star", &h.Star},
              {"NextID", &h.NextID},
              {"NeedGold", &h.NeedGold},
              {"NeedHonor", &h.NeedHonor},
              {"DungeonStar", &h.DungeonStar},
              {"SkillLv_Type", &h.SkillLv_Type},
              {"Attack_Favorite", &h.Attack_Favorite},
              {"Attack_Target", &h.Attack_Target},
              {"Attack_Type", &h.Attack_Type},
              {"Defense_Type", &h.Defense_Type},
              {"Lv_Type", &h.Lv_Type},
              {"Lv_Kind", &h.Lv_Kind},
              {"Quality", &h.Quality},
              {"Quality_Kind", &h.Quality_Kind},
              {"Quality_Type", &h.Quality_Type},
              {"Move_Type", &h.Move_Type},
              {"Speed_Type", &h.Speed_Type},
              {"Career", &h.Career},
              {"MP_gain", &h.MP_gain},
              {"MaxLvl", &h.MaxLvl},
              {"Exp", &h.Exp},
              {"Skill1", &h.Skill1},
              {"Range", &h.Range},
              {"Attack_Speed", &h.Attack_Speed},
              {"Move_Speed", &h.Move_Speed},
              {"Attack", &h.Attack},
              {"Damage_Reduce", &h.Damage_Reduce},
              {"HP", &h.HP},
              {"MP", &h.MP},
              {"Attack_Grow", &h.Attack_Grow},
              {"Defanse_Grow", &h.Defanse_Grow},
              {"HP_Grow", &h.HP_Grow},
              {"Hit_DMG", &h.Hit_DMG},
              {"Roquet", &h.Roquet},
              {"Dodge", &h.Dodge},
              {"Crit", &h.Crit},
              {"Tenacity", &h.Tenacity},
              {"Crit_Chance", &h.Crit_Chance},
              {"Tenacity_Chance", &h.Tenacity_Chance}});
    h.UnFight = row.i32("UnFight") > 0;
    // If the table has 0 for one of these, the hero gets the usual value.
    constexpr T_HeroInfo usual{};
    if (h.MP_gain == 0) h.MP_gain = usual.MP_gain;
    if (h.Attack_Speed == 0) h.Attack_Speed = usual.Attack_Speed;
    if (h.Move_Speed == 0) h.Move_Speed = usual.Move_Speed;
    if (int32_t sound = row.i32("Attack_Sound"); sound > 0) h.Attack_Sound = int16_t(sound);
    copyIcon(h.Icon_s, row.text("Icon_s"));
    copyIcon(h.Icon_a, row.text("Icon_a"));
    std::vector<int32_t> natural;
    CPublic::GetIntValue(natural, row.text("Natural"));
    for (size_t i = 0; i < std::min(std::size(h.Natural), natural.size()); ++i)
        h.Natural[i] = uint16_t(natural[i]);
    return h;
}

}  // namespace

HeroTables::HeroTables(TableRegistry& registry) : m_registry(registry) {
    registry.registerTable(heroTable, "qz_data/Hero.xml", [this](const Row& root) { return load(root); });
    registry.registerSource(heroTable, [this] { return _readHeroData(); });
    registry.registerTable(levelTable, "qz_data/HeroLevels.xml", [this](const Row& root) {
        m_levels.clear();
        for (int i = 0, count = root.i32("Num"); i < count && i <= UINT16_MAX; ++i)
            if (Row level = root.child(engine::formatText("List%d", i).c_str()))
                m_levels.push_back(level.u32("Exp"));
        return true;
    });
    registry.registerTable(skillTable, "qz_data/HeroSkillLevels.xml", [this](const Row& root) {
        m_skills = {root.f64("Quality_Blue"), root.f64("Quality_Purple"), {}};
        for (Row row : root) m_skills.steps.push_back(row.u32("Exp"));
        return true;
    });
}

bool HeroTables::load(const Row& root) {
    root.read({{"NeedCash", &m_header.NeedCash},
               {"NeedHonor", &m_header.NeedHonor},
               {"TakeHeroCash", &m_header.TakeHeroCash},
               {"MaxChargeHeroNum", &m_header.MaxChargeHeroNum}});
    for (Row row : root) add(readHero(row));
    _saveHeroData();
    return true;
}

void HeroTables::add(const T_HeroInfo& hero) {
    const T_HeroInfo& added = m_heroes.add(hero.Id, hero);
    if (isGuide(added)) guideTables().AddGuideHeroInfo(&added);
}

void HeroTables::_saveHeroData() const {
    std::string bytes(reinterpret_cast<const char*>(&m_header), sizeof m_header);
    for (const auto& [id, hero] : m_heroes) bytes.append(reinterpret_cast<const char*>(hero), sizeof *hero);
    std::string path = engine::writablePath() + cacheFile;
    if (engine::readFile(path) == bytes) return;
    if (!engine::makeFolder(path.substr(0, path.rfind('/'))) || !engine::writeFile(path, bytes))
        engine::log("hero cache not written: %s", path.c_str());
}

bool HeroTables::_readHeroData() {
    auto bytes = engine::readFile(engine::writablePath() + cacheFile);
    if (!bytes) bytes = engine::readFile(cacheFile);  // a copy among the assets
    if (!bytes || bytes->size() < sizeof m_header) return false;
    std::memcpy(&m_header, bytes->data(), sizeof m_header);
    for (size_t at = sizeof m_header; at + sizeof(T_HeroInfo) <= bytes->size(); at += sizeof(T_HeroInfo)) {
        T_HeroInfo hero;
        std::memcpy(&hero, bytes->data() + at, sizeof hero);
        // In a damaged file, these texts may have no end.
        hero.Icon_s[std::size(hero.Icon_s) - 1] = hero.Icon_a[std::size(hero.Icon_a) - 1] = 0;
        add(hero);
    }
    return true;
}

const T_HeroInfo* HeroTables::GetHeroInfo(uint16_t id) {
    for (int table : {heroTable, levelTable, skillTable}) m_registry.load(table);
    return m_heroes.find(id);
}

uint8_t HeroTables::GetHeroLevel(uint16_t id, uint32_t experience) {
    const T_HeroInfo* hero = GetHeroInfo(id);
    if (!hero) return 0;
    if (isGuide(*hero)) return guideTables().GetHeroLevel(id, experience);
    int level = 1;
    for (uint32_t step : m_levels)
        if (step != 0 && step <= experience && level < hero->MaxLvl) ++level;
    return uint8_t(level);
}

uint32_t HeroTables::GetHeroUpgradeExp(uint16_t id, uint8_t level) {
    const T_HeroInfo* hero = GetHeroInfo(id);
    if (!hero) return 0;
    if (isGuide(*hero)) return guideTables().GetHeroUpgradeExp(id, level);
    return level > 0 && level < m_levels.size() ? m_levels[level - 1u] : 0;
}

uint8_t HeroTables::GetHeroSkillLevel(uint16_t id, uint32_t experience) {
    const T_HeroInfo* hero = GetHeroInfo(id);
    if (!hero) return 0;
    if (isGuide(*hero)) return guideTables().GetHeroSkillLevel(id, experience);
    return m_skills.level(hero->Quality, experience);
}

uint32_t HeroTables::GetHeroSkillUpgradeExp(uint16_t id, uint8_t level) {
    const T_HeroInfo* hero = GetHeroInfo(id);
    if (!hero) return 0;
    if (isGuide(*hero)) return guideTables().GetHeroSkillUpgradeExp(id, level);
    return m_skills.upgradeExp(hero->Quality, level);
}

uint32_t HeroTables::GetHeroMaxSkillExp(uint16_t id) {
    const T_HeroInfo* hero = GetHeroInfo(id);
    if (!hero) return 0;
    if (isGuide(*hero)) return guideTables().GetHeroMaxSkillExp(id);
    return m_skills.maxExp(hero->Quality);
}

// --- Skill curves

namespace {

// Multiplies `step` by the factor for this quality. Returns false for an unknown quality.
bool scale(const SkillCurve& curve, uint8_t quality, uint32_t& step) {
    if (quality == QualityBlue) step = uint32_t(step * curve.Quality_Blue);
    if (quality == QualityPurple) step = uint32_t(step * curve.Quality_Purple);
    return quality <= QualityPurple;
}

}  // namespace

uint8_t SkillCurve::level(uint8_t quality, uint32_t experience) const {
    size_t level = 1;
    for (uint32_t step : steps) {
        if (!scale(*this, quality, step) || step == 0) break;
        if (experience >= step) ++level;
    }
    return uint8_t(std::min(level, steps.size()));
}

uint32_t SkillCurve::upgradeExp(uint8_t quality, uint8_t level) const {
    if (steps.empty() || level == 0) return 0;
    uint32_t step = level < steps.size() ? steps[level - 1u] : 0;
    if (step != 0 && scale(*this, quality, step)) return step;
    return steps.back();  // for the highest level, which doesn't end, whatever the quality
}

uint32_t SkillCurve::maxExp(uint8_t quality) const {
    // The last entry isn't a level. The entry before it is the experience for the highest level.
    uint32_t step = steps.size() < 2 ? 0 : steps[steps.size() - 2];
    return scale(*this, quality, step) ? step : 0;
}
