// The table of spells and their levels.
#pragma once

#include "Classes/Data/Magic.h"
#include "Classes/Data/Table.h"

class TableRegistry;

class MagicTables {
public:
    explicit MagicTables(TableRegistry& registry);

    // These functions read the table if necessary.
    const Table<T_MagicInfo>& magics();               // all spells, by id
    const T_MagicInfo* GetMagicInfo(uint16_t spell);  // null for an unknown id
    // `level` counts from 1. Returns null if the spell has no such level.
    const T_MagicLvlInfo* GetMagicLvlInfo(uint8_t spell, uint8_t level);

private:
    TableRegistry& m_registry;
    Table<T_MagicInfo> m_spells;
};

MagicTables& magicTables();
