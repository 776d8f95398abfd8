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

    // These read the table if necessary, and return null for an unknown building or level. Levels count from
    // 1.
    const T_BuildInfo* GetBuildInfo(uint16_t id);
    const T_BuildLvlInfo* GetBuildLvlInfo(uint16_t id, uint8_t level);

    // These find nothing before the table has been read.
    const Table<T_BuildInfo>& buildings() const { return m_buildings; }
    // Returns the price in credits of another builder. `index`: how many the player has bought before. If no
    // more builders can be bought, the price is higher than any player can pay.
    int32_t GetAddQueueCredit(size_t index) const;
    // The building whose level limits how many of each kind a town can have, or null.
    const T_BuildInfo* buildingOfCounts() const { return m_counts; }

    // --- For the guild's table, whose buildings are added to these
    void AddBuildInfo(uint16_t id, T_BuildInfo row);
    // Reads a building with its levels. `idOffset` is added to its id, and to the ids in `UpgradeCondition`
    // and `BuildingNum`.
    static T_BuildInfo readBuilding(const Row& row, int idOffset);

private:
    bool load(const Row& root);

    TableRegistry& m_registry;
    Table<T_BuildInfo> m_buildings;
    std::vector<int32_t> m_queueCredits;    // see `GetAddQueueCredit`
    const T_BuildInfo* m_counts = nullptr;  // see `buildingOfCounts`
};

BuildingTables& buildingTables();  // a part of `StaticDB`
