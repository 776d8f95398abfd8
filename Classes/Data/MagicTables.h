// The table of spells and their levels.
#pragma once

#include "Classes/Data/Magic.h"
#include "Classes/Data/Table.h"

class TableRegistry;

class MagicTables {
public:
    explicit MagicTables(TableRegistry& registry);

    const Table<T_MagicInfo>& magics();
    const T_MagicInfo* GetMagicInfo(uint16_t spell);
    const T_MagicLvlInfo* GetMagicLvlInfo(uint8_t spell, uint8_t level);  // `level` from 1

private:
    TableRegistry& m_registry;
    Table<T_MagicInfo> m_spells;
};

MagicTables& magicTables();
