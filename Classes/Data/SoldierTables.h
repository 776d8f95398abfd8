// The table of soldiers and their levels.
#pragma once

#include "Classes/Data/Soldiers.h"
#include "Classes/Data/Table.h"

class TableRegistry;

class SoldierTables {
public:
    explicit SoldierTables(TableRegistry& registry);

    const Table<T_SoldierInfo>& soldiers();
    const T_SoldierInfo* GetSoldierInfo(uint16_t id);
    const T_SoldierLvlInfo* GetSoldierLvlInfo(uint8_t id, uint8_t level);

private:
    TableRegistry& m_registry;
    Table<T_SoldierInfo> m_soldiers{Duplicates::FirstStays};
};

SoldierTables& soldierTables();
