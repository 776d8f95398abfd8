// Tables of what heroes wear: inscriptions (lines of verses), which are called equipment in files and names,
// runes, and soul arms.
#pragma once

#include <cstdint>
#include <map>
#include <vector>

#include "Classes/Data/Gear.h"
#include "Classes/Data/Table.h"

class Row;
class TableRegistry;

class GearTables {
public:
    explicit GearTables(TableRegistry& registry);

    // Return the inscription or rune that has this item id, or null.
    const T_EquipmentLvlInfo* GetEquipmentLvlInfo(uint16_t id);  // only an inscription
    const T_EquipmentLvlInfo* GetRunesLvlInfoById(uint16_t id);  // only a rune
    const T_EquipmentLvlInfo* GetConsumeItemInfo(uint16_t id);
    const T_EquipmentInfo* GetEquipmentFamily(uint16_t id);  // with all its levels
    const T_EquipmentLvlInfo* nextGearLevel(uint16_t id);    // its next level; null for the highest
    // All inscriptions and all runes. Unlike the functions above, these don't read their tables.
    const std::vector<T_EquipmentInfo>& equipment() const { return m_equipment; }
    const std::vector<T_EquipmentInfo>& runes() const { return m_runes; }

    // Both functions return the row of a level of versecraft; null for an unknown level.
    const T_InscriptionLvlInfo* GetInscriptionLvlInfo(uint8_t level);
    const T_InscriptionLvlInfo* GetPosyLevelInfo(uint8_t level) { return GetInscriptionLvlInfo(level); }
    // Returns the first level whose `LvlMax` is `cap`, or null.
    const T_InscriptionLvlInfo* GetInscriptionLvlInfoByLvlMax(uint8_t cap);

private:
    TableRegistry& m_registry;
    std::vector<T_EquipmentInfo> m_equipment, m_runes;
    std::vector<T_InscriptionLvlInfo> m_inscriptions;
};

GearTables& gearTables();

// Defined in SoulArmsTables.cpp. Functions that take an id or a level return null for an unknown one, or 0.
// Those that are `const` don't read their tables: they have to be loaded before.
class SoulArmsTables {
public:
    explicit SoulArmsTables(TableRegistry& registry);

    const SoulArmsRules& soulArmsRules() const { return m_rules; }
    int32_t GetSoulArmsMax() const { return m_rules.MAX; }
    const SoulArmsLVInfo* GetSoulArmsLVInfo(uint8_t level);
    const SoulArmsBaseInfo* GetSoulArmsBaseInfo(uint16_t id) const { return id ? m_kinds.find(id) : nullptr; }
    const Table<SoulArmsBaseInfo>& soulArms() const { return m_kinds; }

    const SoulArmsRefineAttrbute* GetSoulArmsRefrineAttributeByID(uint16_t id);
    uint16_t GetSoulArmsRefinePower(uint16_t id);
    // Returns the price in credits to keep this number of refinements when the others are drawn again.
    uint16_t GetSoulArmsLockCash(uint8_t locks) const;

    const SoulArmsSkillInfo* GetSoulArmsSkillInfo(uint16_t id) const;
    // `type`: the `Type` that the skill has at all its levels.
    const SoulArmsSkillInfo* GetSoulArmsSkillInfoByLvl(int32_t type, int32_t level) const;
    uint16_t GetSoulArmsSkillPower(uint16_t id) const;

private:
    bool loadKinds(const Row& root);
    bool loadRefining(const Row& root);
    bool loadSkills(const Row& root);

    TableRegistry& m_registry;
    SoulArmsRules m_rules;
    Table<SoulArmsLVInfo, uint8_t> m_levels{Duplicates::FirstStays};
    Table<SoulArmsBaseInfo> m_kinds{Duplicates::FirstStays};
    Table<SoulArmsRefineAttrbute> m_refinings{Duplicates::FirstStays};
    // Prices by the number of locks; battle power of refinements by quality, and of skills by level.
    std::vector<uint16_t> m_lockPrices, m_refinePower, m_skillPower;
    std::map<uint16_t, Table<SoulArmsSkillInfo>> m_skills;  // the levels of each skill, by its `Type`
};

SoulArmsTables& soulArmsTables();
