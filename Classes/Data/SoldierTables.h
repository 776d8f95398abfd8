// The table of soldiers and their levels.
#pragma once

#include "Classes/Data/Soldiers.h"
#include "Classes/Data/Table.h"

class TableRegistry;

class SoldierTables {
public:
    explicit SoldierTables(TableRegistry& registry);

    const Table<T_SoldierInfo>& soldiers();
    // These return null for an unknown soldier or level. Levels count from 1.
    const T_SoldierInfo* GetSoldierInfo(uint16_t id);
    const T_SoldierLvlInfo* GetSoldierLvlInfo(uint8_t id, uint8_t level);

private:
    TableRegistry& m_registry;
    Table<T_SoldierInfo> m_soldiers{Duplicates::FirstStays};
};

SoldierTables& soldierTables();  // a part of `StaticDB`
