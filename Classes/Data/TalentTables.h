// Tables of talents and their upgrades, and of the manual that explains them.
#pragma once

#include "Classes/Data/Table.h"

class Row;
class TableRegistry;

struct T_TalentInfo {
    uint16_t Id = 0;
    uint8_t Mark = 0;          // shared by all levels of a talent
    uint16_t SkillID[2] = {};  // 0: none
    int32_t BattlePower = 0;
};

// What a talent can be raised to, and the items that this takes.
struct T_TalentUpgradeInfo {
    uint16_t Id = 0, NextId = 0, Item = 0, Need = 0;  // `Item`: which item; `Need`: how many
};

struct TalentManualInfo {
    int32_t SkillID = 0;
    int32_t EquipmentTips = 0, RunesTips = 0, TalentTips = 0;  // texts
    int32_t Order = 0;                                         // position in the list
};

struct TalentManualSkillInfo {
    int32_t SkillID = 0;  // of the first entry
    std::vector<TalentManualInfo> entries;
};

class TalentTables {
public:
    explicit TalentTables(TableRegistry& registry);

    const T_TalentInfo* GetTalentInfo(uint16_t id);
    const T_TalentUpgradeInfo* GetTalentUpgradeInfo(uint16_t id);
    uint8_t GetTalentMaxLvl(uint8_t mark);
    int32_t talentPrice() const { return m_price; }  // credits

    const TalentManualInfo* GetTalentManualSkillInfoByLvl(int32_t skill, int32_t level) const;
    // The first entry of each group, in the order in which they are shown.
    const std::vector<TalentManualInfo>& talentManual() const { return m_manual; }

private:
    bool loadTalents(const Row& root);
    bool loadManual(const Row& root);

    TableRegistry& m_registry;
    Table<T_TalentInfo> m_talents{Duplicates::FirstStays};
    Table<T_TalentUpgradeInfo> m_upgrades{Duplicates::FirstStays};
    std::map<uint8_t, uint8_t> m_levels;  // how many levels a talent has, by its `Mark`
    int32_t m_price = 0;
    std::map<uint16_t, TalentManualSkillInfo> m_groups;  // by skill family
    std::vector<TalentManualInfo> m_manual;
};

TalentTables& talentTables();
