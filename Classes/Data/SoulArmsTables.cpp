#include "Classes/Data/GearTables.h"
#include "Classes/Data/Lists.h"
#include "Classes/Data/TableRegistry.h"

namespace {

// Ids of tables in StaticDB.
constexpr int kindTable = 62, refineTable = 63, skillTable = 64;

// Reads "id,count"; both are 0 in an empty list.
ItemInfo item(const char* list) {
    auto [id, count] = exactly<2>(list);
    return {uint16_t(id), uint16_t(count)};
}

// Returns 0 beyond the end of the list.
uint16_t at(const std::vector<uint16_t>& list, size_t index) {
    return index < list.size() ? list[index] : uint16_t(0);
}

}  // namespace

SoulArmsTables::SoulArmsTables(TableRegistry& registry) : m_registry(registry) {
    registry.registerTable(kindTable, "qz_data/Soularms.xml",
                           [this](const Row& root) { return loadKinds(root); });
    registry.registerTable(refineTable, "qz_data/SoularmsRefine.xml",
                           [this](const Row& root) { return loadRefining(root); });
    registry.registerTable(skillTable, "qz_data/SoularmsSkill.xml",
                           [this](const Row& root) { return loadSkills(root); });
}

bool SoulArmsTables::loadKinds(const Row& root) {
    m_levels.clear();
    m_kinds.clear();
    root.read({{"Default", &m_rules.Default},
               {"MAX", &m_rules.MAX},
               {"Exp", &m_rules.Exp},
               {"Book", &m_rules.Book},
               {"Daygive", &m_rules.Daygive},
               {"Explimit", &m_rules.Explimit}});
    for (Row row = root.child("Level"); row; row = row.next("Level"))
        m_levels.add(
            row.u8("Lv"),
            {.Attack = row.u16("Attack"), .Hp = row.u16("Hp"), .GS = row.u16("GS"), .Cost = row.i32("Cost")});
    for (Row row = root.child("Soularms"); row; row = row.next("Soularms")) {
        SoulArmsBaseInfo kind;
        row.read({{"ID", &kind.ID},
                  {"Order", &kind.Order},
                  {"AdvanceLV", &kind.AdvanceLV},
                  {"Num", &kind.Num},
                  {"AttributeNum", &kind.AttributeNum},
                  {"NameId", &kind.NameId},
                  {"Storytext", &kind.Storytext},
                  {"Image", &kind.Image}});
        kind.OpenNeed = numbers<uint16_t>(row.text("OpenNeed"));
        kind.Heroneed = numbers<uint16_t>(row.text("Heroneed"));
        if (ItemInfo base = item(row.text("BaseItem")); base.id) kind.BaseItem.push_back(base);
        kind.ItemNeed = item(row.text("ItemNeed"));
        if (kind.ID) m_kinds.add(kind.ID, std::move(kind));
    }
    return true;
}

bool SoulArmsTables::loadRefining(const Row& root) {
    m_refinings.clear();
    m_lockPrices = numbers<uint16_t>(root.text("lock"));
    m_refinePower = numbers<uint16_t>(root.text("GS"));
    root.read({{"FeatsRefresh", &m_rules.FeatsRefresh}, {"CashRefresh", &m_rules.CashRefresh}});
    for (Row row : root) {
        SoulArmsRefineAttrbute a;
        row.read({{"ID", &a.ID},
                  {"Quality", &a.Quality},
                  {"Attack", &a.Attack},
                  {"HP", &a.HP},
                  {"Tenacity", &a.Tenacity},
                  {"Hit_DMG", &a.Hit_DMG},
                  {"Dodge", &a.Dodge},
                  {"Roquet", &a.Roquet},
                  {"Crit", &a.Crit},
                  {"Image", &a.Image}});
        if (row.i32("ID") > 0) m_refinings.add(row.u16("ID"), std::move(a));
    }
    return true;
}

bool SoulArmsTables::loadSkills(const Row& root) {
    // Other code may have pointers to the old rows, so the tables are cleared but not deleted.
    for (auto& [type, levels] : m_skills) levels.clear();
    m_skillPower = numbers<uint16_t>(root.text("GS"));
    root.read({{"Cash", &m_rules.Cash}, {"GiveType", &m_rules.GiveType}, {"Num", &m_rules.Num}});
    for (Row row : root) {
        SoulArmsSkillInfo s;
        row.read({{"Id", &s.Id},
                  {"Lvl", &s.Lvl},
                  {"Type", &s.Type},
                  {"NameId", &s.NameId},
                  {"TextId", &s.TextId},
                  {"Image", &s.Image}});
        s.SkillID = numbers<uint16_t>(row.text("SkillID"));
        std::erase(s.SkillID, 0);
        Table<SoulArmsSkillInfo>& levels =
            m_skills.try_emplace(row.u16("Type"), Duplicates::FirstStays).first->second;
        levels.add(s.Id, std::move(s));
    }
    for (auto& [type, levels] : m_skills)
        for (auto [id, skill] : levels) skill->MaxLvl = uint8_t(levels.size());
    return true;
}

const SoulArmsLVInfo* SoulArmsTables::GetSoulArmsLVInfo(uint8_t level) {
    m_registry.load(kindTable);
    return m_levels.find(level);
}

const SoulArmsRefineAttrbute* SoulArmsTables::GetSoulArmsRefrineAttributeByID(uint16_t id) {
    m_registry.load(refineTable);
    return m_refinings.find(id);
}

uint16_t SoulArmsTables::GetSoulArmsRefinePower(uint16_t id) {
    const SoulArmsRefineAttrbute* row = GetSoulArmsRefrineAttributeByID(id);
    return row ? at(m_refinePower, row->Quality) : uint16_t(0);
}

// --- Functions that don't load their tables, since the game reads all tables when it starts

uint16_t SoulArmsTables::GetSoulArmsLockCash(uint8_t locks) const {
    if (locks == 0 || m_lockPrices.empty()) return 0;
    return locks <= m_lockPrices.size() ? m_lockPrices[locks - 1u] : m_lockPrices.back();
}

const SoulArmsSkillInfo* SoulArmsTables::GetSoulArmsSkillInfo(uint16_t id) const {
    if (id == 0) return nullptr;
    for (const auto& [type, levels] : m_skills)
        if (const SoulArmsSkillInfo* skill = levels.find(id)) return skill;
    return nullptr;
}

const SoulArmsSkillInfo* SoulArmsTables::GetSoulArmsSkillInfoByLvl(int32_t type, int32_t level) const {
    const auto levels = m_skills.find(uint16_t(type));
    if (levels == m_skills.end()) return nullptr;
    for (const auto& [id, skill] : levels->second)
        if (skill->Lvl == level) return skill;
    return nullptr;
}

uint16_t SoulArmsTables::GetSoulArmsSkillPower(uint16_t id) const {
    const SoulArmsSkillInfo* skill = GetSoulArmsSkillInfo(id);
    return skill && skill->Lvl ? at(m_skillPower, skill->Lvl - 1u) : uint16_t(0);
}
