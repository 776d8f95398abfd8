// Tables of skills, of units that skills summon, and of effects that add up.
#pragma once

#include "Classes/Data/Skills.h"
#include "Classes/Data/Table.h"

class Row;
class TableRegistry;

class SkillTables {
public:
    explicit SkillTables(TableRegistry& registry);

    const T_SkillInfo* GetSkillInfo(uint16_t id);
    const T_SkillInfo* GetSkillInfo(uint16_t mark, uint8_t level);
    // These functions don't read the table: skills have to be loaded before.
    const T_SummonInfo* GetSummonInfo(uint16_t id) const { return m_summons.find(id); }
    // Returns 1 if buffs of this kind always add up.
    uint8_t GetBufferAppend(uint8_t buffer) const {
        return buffer < 32 ? m_bufferAppend[buffer] : uint8_t(0);
    }

private:
    bool load(const Row& root);

    TableRegistry& m_registry;
    Table<T_SkillInfo> m_skills{Duplicates::FirstStays};
    std::map<std::pair<uint16_t, uint8_t>, const T_SkillInfo*> m_byLevel;
    Table<T_SummonInfo> m_summons;
    uint8_t m_bufferAppend[32] = {};
};

SkillTables& skillTables();
