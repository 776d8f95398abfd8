// Tables of skills, of units that skills summon, and of effects that add up.
#pragma once

#include <iterator>
#include <map>
#include <utility>

#include "Classes/Data/Skills.h"
#include "Classes/Data/Table.h"

class Row;
class TableRegistry;

class SkillTables {
public:
    explicit SkillTables(TableRegistry& registry);

    // Return null for an unknown skill.
    const T_SkillInfo* GetSkillInfo(uint16_t id);
    const T_SkillInfo* GetSkillInfo(uint16_t mark, uint8_t level);  // `mark`: a `T_SkillInfo::Mark`

    // These functions don't read the table: skills have to be loaded before.
    const T_SummonInfo* GetSummonInfo(uint16_t id) const { return m_summons.find(id); }
    // Returns 1 if buffs of this type always add up; 0: only if the skill's own `BufferAppend` is 1.
    uint8_t GetBufferAppend(uint8_t type) const {
        return type < std::size(m_bufferAppend) ? m_bufferAppend[type] : uint8_t(0);
    }

private:
    bool load(const Row& root);

    TableRegistry& m_registry;
    Table<T_SkillInfo> m_skills{Duplicates::FirstStays};
    std::map<std::pair<uint16_t, uint8_t>, const T_SkillInfo*> m_byLevel;  // by `Mark` and level
    Table<T_SummonInfo> m_summons;
    uint8_t m_bufferAppend[32] = {};  // by type of buff; higher types have no entry
};

SkillTables& skillTables();
