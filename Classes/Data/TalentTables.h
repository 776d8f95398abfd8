// Tables of talents and their upgrades, and of the manual that explains them.
#pragma once

#include <cstdint>
#include <map>
#include <vector>

#include "Classes/Data/Table.h"

class Row;
class TableRegistry;

// One level of a talent.
struct T_TalentInfo {
    uint16_t Id = 0;
    uint8_t Mark = 0;          // shared by all levels of a talent
    uint16_t SkillID[2] = {};  // 0: none
    int32_t BattlePower = 0;
};

// What a talent can be raised to, and what this takes.
struct T_TalentUpgradeInfo {
    uint16_t Id = 0, NextId = 0;  // ids of talents
    uint16_t Item = 0, Need = 0;  // which item, and how many
};

// The manual explains skills that heroes can get from verses, runes and talents. Each level has an entry.
struct TalentManualInfo {
    int32_t SkillID = 0;
    // Texts: how to get the skill from a verse, from a rune, and as a talent.
    int32_t EquipmentTips = 0, RunesTips = 0, TalentTips = 0;
    int32_t Order = 0;  // position in the list
};

// All levels of a skill.
struct TalentManualSkillInfo {
    int32_t SkillID = 0;  // of the first entry
    std::vector<TalentManualInfo> entries;
};

class TalentTables {
public:
    explicit TalentTables(TableRegistry& registry);

    // Functions that return a pointer return null if there is no such row. Those that are `const` don't read
    // their tables: they have to be loaded before.
    const T_TalentInfo* GetTalentInfo(uint16_t id);
    const T_TalentUpgradeInfo* GetTalentUpgradeInfo(uint16_t id);  // `id`: the talent that is raised
    uint8_t GetTalentMaxLvl(uint8_t mark);  // `mark`: `T_TalentInfo::Mark`; returns 0 if it is unknown
    int32_t talentPrice() const { return m_price; }  // price of drawing a talent, in credits

    // Returns the entry for a level of a skill. `skill`: id of any of the skill's levels.
    const TalentManualInfo* GetTalentManualSkillInfoByLvl(int32_t skill, int32_t level) const;
    // The first entry of each skill, in the order in which they are shown.
    const std::vector<TalentManualInfo>& talentManual() const { return m_manual; }

private:
    bool loadTalents(const Row& root);
    bool loadManual(const Row& root);

    TableRegistry& m_registry;
    Table<T_TalentInfo> m_talents{Duplicates::FirstStays};
    Table<T_TalentUpgradeInfo> m_upgrades{Duplicates::FirstStays};
    std::map<uint8_t, uint8_t> m_levels;  // how many levels a talent has, by its `Mark`
    int32_t m_price = 0;
    std::map<uint16_t, TalentManualSkillInfo> m_groups;  // by the `Mark` of the skill
    std::vector<TalentManualInfo> m_manual;              // see `talentManual`
};

TalentTables& talentTables();
