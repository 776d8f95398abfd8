// Houses by their level, and how many of each a town may have.
#pragma once

#include "Classes/Data/Buildings.h"
#include "Classes/Data/Table.h"

class Row;
class TableRegistry;

class BuildingTables {
public:
    explicit BuildingTables(TableRegistry& registry);

    // Ids above 220 are the guild's.
    const T_BuildInfo* GetBuildInfo(uint16_t id);
    const T_BuildLvlInfo* GetBuildLvlInfo(uint16_t id, uint8_t level);
    void AddBuildInfo(uint16_t id, T_BuildInfo row) { m_buildings.add(id, std::move(row)); }
    const Table<T_BuildInfo>& buildings() const { return m_buildings; }

    // The credit price of one more builder.
    int32_t GetAddQueueCredit(size_t index) const;
    // The building whose level says how many others may be owned; null before the table is read.
    const T_BuildInfo* buildingOfCounts() const { return m_counts; }

    // Building and level elements, as the guild's table writes them too. Its ids count from an offset, which
    // holds for the buildings named in lists as well.
    static T_BuildInfo readBuilding(const Row& row, int idOffset);

private:
    bool load(const Row& root);

    TableRegistry& m_registry;
    Table<T_BuildInfo> m_buildings;
    std::vector<int32_t> m_queueCredits;
    const T_BuildInfo* m_counts = nullptr;
};

BuildingTables& buildingTables();
