// Tables of buildings: their levels, and how many of each kind a town can have.
#pragma once

#include "Classes/Data/Buildings.h"
#include "Classes/Data/Table.h"

class Row;
class TableRegistry;

// Buildings of a guild's domain have higher ids.
inline constexpr uint16_t LastHomeBuilding = 220;

class BuildingTables {
public:
    explicit BuildingTables(TableRegistry& registry);

    const T_BuildInfo* GetBuildInfo(uint16_t id);
    const T_BuildLvlInfo* GetBuildLvlInfo(uint16_t id, uint8_t level);
    void AddBuildInfo(uint16_t id, T_BuildInfo row);
    const Table<T_BuildInfo>& buildings() const { return m_buildings; }

    // Returns the price in credits of one of the builders that can be bought. `index` counts them from 0.
    int32_t GetAddQueueCredit(size_t index) const;
    // The building whose level limits how many of each kind a town can have; null before the table is read.
    const T_BuildInfo* buildingOfCounts() const { return m_counts; }

    // Reads a building with its levels, also from the guild's table. `idOffset` is added to its id, and to
    // the ids in `UpgradeCondition` and `BuildingNum`.
    static T_BuildInfo readBuilding(const Row& row, int idOffset);

private:
    bool load(const Row& root);

    TableRegistry& m_registry;
    Table<T_BuildInfo> m_buildings;
    std::vector<int32_t> m_queueCredits;
    const T_BuildInfo* m_counts = nullptr;
};

BuildingTables& buildingTables();
