// The buildings and finds of the Sand Table. Its other tables are in StaticDB_ST.h.
#pragma once

#include <cstdint>
#include <vector>

#include "Classes/Data/Table.h"

class Row;
class TableRegistry;

struct T_STL_BuildLvlInfo {
    uint16_t level = 0;
    int32_t cost = 0;                   // red ink that the upgrade to this level costs
    int32_t UpExp = 0;                  // the experience at which a shared field reaches this level
    int32_t Resource_Productivity = 0;  // blue ink per hour
    int32_t Resources_Stored = 0;       // the ink at which the field stops producing
    uint8_t UpTime = 0;                 // how many seconds the upgrade to this level takes
};

// The buildings that produce ink: on the player's own fields, and on fields that players take from each
// other.
enum SandTableBuilding : uint16_t { OwnBuilding = 1, SharedBuilding = 2 };

struct T_STL_BuildInfo {
    uint16_t Id = 0;                 // a `SandTableBuilding`
    int32_t NameId = 0, TextId = 0;  // texts: its name and its description
    uint8_t Resource_Type = 0;       // not used
    std::vector<T_STL_BuildLvlInfo> Levels;
};

// A find on a field. The player gets `items` if he has the item `Condition_Item`, its key.
struct T_STL_Event {
    uint16_t Id = 0;
    std::vector<int32_t> items;
    int32_t Condition_Item = 0;
};

class SandTableTables {
public:
    explicit SandTableTables(TableRegistry& registry);

    // These functions return null for an unknown id, and for a level that the building doesn't have. The `id`
    // of a building is a `SandTableBuilding`.
    const T_STL_BuildInfo* GetBuildInfoSTL(uint16_t id);
    const T_STL_BuildLvlInfo* GetBuildSTLLvlInfo(uint16_t id, uint8_t level);
    // Returns the highest level that the experience reaches, or the first level if it reaches none.
    const T_STL_BuildLvlInfo* GetBuildSTLLvlInfoByExp(uint16_t id, int32_t experience);
    const T_STL_Event* GetSTLEvent(uint16_t id);

private:
    bool loadBuildings(const Row& root);
    bool loadEvents(const Row& root);

    TableRegistry& m_registry;
    Table<T_STL_BuildInfo> m_buildings;
    Table<T_STL_Event> m_events;
};

SandTableTables& sandTableTables();  // these tables as a part of `StaticDB`
