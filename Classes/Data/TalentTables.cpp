#include "Classes/Data/TalentTables.h"

#include <algorithm>

#include "Classes/Data/SkillTables.h"
#include "Classes/Data/StaticDB.h"
#include "Classes/Data/TalentSkill.h"
#include "Classes/Platform/base/Helpers.h"

namespace {
// Ids of tables in StaticDB.
constexpr int talentTable = 13, manualTable = 75;
}  // namespace

TalentTables::TalentTables(TableRegistry& registry) : m_registry(registry) {
    registry.registerTable(talentTable, "qz_data/Talent.xml",
                           [this](const Row& root) { return loadTalents(root); });
    registry.registerTable(manualTable, "qz_data/TalentManual.xml",
                           [this](const Row& root) { return loadManual(root); });
}

bool TalentTables::loadTalents(const Row& root) {
    m_price = root.i32("Cash");
    for (Row row = root.child("List"); row; row = row.next("List")) {
        T_TalentInfo t;
        row.read({{"Id", &t.Id}, {"Mark", &t.Mark}, {"BattlePower", &t.BattlePower}});
        std::vector<int32_t> skills;
        CPublic::GetIntValue(skills, row.text("SkillID"));
        for (size_t i = 0; i < std::min(std::size(t.SkillID), skills.size()); ++i)
            t.SkillID[i] = uint16_t(skills[i]);
        if (!m_talents.find(t.Id)) ++m_levels[t.Mark];
        m_talents.add(t.Id, t);
    }
    for (Row row = root.child("LevelUp"); row; row = row.next("LevelUp"))
        m_upgrades.add(row.u16("Id"), {.Id = row.u16("Id"),
                                       .NextId = row.u16("NextId"),
                                       .Item = row.u16("Item"),
                                       .Need = row.u16("Need")});
    return true;
}

bool TalentTables::loadManual(const Row& root) {
    m_groups.clear();
    m_manual.clear();
    uint16_t lastFamily = 0;
    for (Row row : root) {
        const TalentManualInfo entry{.SkillID = row.i32("SkillID"),
                                     .EquipmentTips = row.i32("EquipmentTips"),
                                     .RunesTips = row.i32("RunesTips"),
                                     .TalentTips = row.i32("TalentTips"),
                                     .Order = row.i32("Order")};
        const T_SkillInfo* skill = StaticDB::Instance()->GetSkillInfo(uint16_t(entry.SkillID));
        const uint16_t family = skill ? skill->Mark : uint16_t(0);
        // Entries of a skill follow each other. If there are more of them later, these replace the first
        // ones.
        if (m_manual.empty() || family != lastFamily) {
            m_groups[family] = {.SkillID = entry.SkillID, .entries = {}};
            m_manual.push_back(entry);
            lastFamily = family;
        }
        m_groups[family].entries.push_back(entry);
    }
    std::stable_sort(m_manual.begin(), m_manual.end(),
                     [](const TalentManualInfo& a, const TalentManualInfo& b) { return a.Order < b.Order; });
    return true;
}

const T_TalentInfo* TalentTables::GetTalentInfo(uint16_t id) {
    m_registry.load(talentTable);
    return m_talents.find(id);
}

const T_TalentUpgradeInfo* TalentTables::GetTalentUpgradeInfo(uint16_t id) {
    m_registry.load(talentTable);
    return m_upgrades.find(id);
}

uint8_t TalentTables::GetTalentMaxLvl(uint8_t mark) {
    m_registry.load(talentTable);
    auto levels = m_levels.find(mark);
    return levels == m_levels.end() ? uint8_t(0) : levels->second;
}

// Doesn't load the table, since the game reads all tables when it starts.
const TalentManualInfo* TalentTables::GetTalentManualSkillInfoByLvl(int32_t skill, int32_t level) const {
    const T_SkillInfo* row = StaticDB::Instance()->GetSkillInfo(uint16_t(skill));
    auto group = row ? m_groups.find(row->Mark) : m_groups.end();
    if (group == m_groups.end()) return nullptr;
    for (const TalentManualInfo& entry : group->second.entries) {
        const T_SkillInfo* own = StaticDB::Instance()->GetSkillInfo(uint16_t(entry.SkillID));
        if (own && own->Lvl == level) return &entry;
    }
    return nullptr;
}

const T_SkillInfo* skillOfTalent(uint16_t talent) {
    const T_TalentInfo* row = talentTables().GetTalentInfo(talent);
    return row ? skillTables().GetSkillInfo(row->SkillID[0]) : nullptr;
}
