#include "Classes/Data/SandTableTables.h"

#include "Classes/Data/Lists.h"
#include "Classes/Data/TableRegistry.h"

namespace {
// Ids of tables in StaticDB.
constexpr int buildingTable = 35, eventTable = 36;
}  // namespace

SandTableTables::SandTableTables(TableRegistry& registry) : m_registry(registry) {
    registry.registerTable(buildingTable, "qz_data/BuildingSTL.xml",
                           [this](const Row& root) { return loadBuildings(root); });
    registry.registerTable(eventTable, "qz_data/STL_Event.xml",
                           [this](const Row& root) { return loadEvents(root); });
}

bool SandTableTables::loadBuildings(const Row& root) {
    for (Row row : root) {
        T_STL_BuildInfo building{.Id = row.u16("Id"),
                                 .NameId = row.i32("NameId"),
                                 .TextId = row.i32("TextId"),
                                 .Resource_Type = row.u8("Resource_Type")};
        int32_t cost = 0;  // a level without this attribute has that of the level before
        for (Row level : row) {
            // The attribute has another name for each building. Both prices are red ink.
            if (building.Id == OwnBuilding) level.read({{"UpGold", &cost}});
            if (building.Id == SharedBuilding) level.read({{"UPRubyCrystal", &cost}});
            building.Levels.push_back({.level = uint16_t(building.Levels.size() + 1),
                                       .cost = cost,
                                       .UpExp = level.i32("UpExp"),
                                       .Resource_Productivity = level.i32("Resource_Productivity"),
                                       .Resources_Stored = level.i32("Resources_Stored"),
                                       .UpTime = level.u8("UpTime")});
        }
        m_buildings.add(building.Id, std::move(building));
    }
    return true;
}

bool SandTableTables::loadEvents(const Row& root) {
    const Row list = root.child();  // the element inside the root that contains all events
    for (Row row : list)
        m_events.add(row.u16("Id"), {.Id = row.u16("Id"),
                                     .items = numbers(row.text("Item"), ';'),
                                     .Condition_Item = row.i32("Condition_Item")});
    return true;
}

const T_STL_BuildInfo* SandTableTables::GetBuildInfoSTL(uint16_t id) {
    m_registry.load(buildingTable);
    return m_buildings.find(id);
}

const T_STL_BuildLvlInfo* SandTableTables::GetBuildSTLLvlInfo(uint16_t id, uint8_t level) {
    const T_STL_BuildInfo* building = GetBuildInfoSTL(id);
    return building ? levelRow(building->Levels, level) : nullptr;
}

const T_STL_BuildLvlInfo* SandTableTables::GetBuildSTLLvlInfoByExp(uint16_t id, int32_t experience) {
    const T_STL_BuildInfo* building = GetBuildInfoSTL(id);
    if (!building || building->Levels.empty()) return nullptr;
    const T_STL_BuildLvlInfo* found = &building->Levels[0];
    for (const T_STL_BuildLvlInfo& level : building->Levels)
        if (level.UpExp <= experience) found = &level;
    return found;
}

const T_STL_Event* SandTableTables::GetSTLEvent(uint16_t id) {
    m_registry.load(eventTable);
    return m_events.find(id);
}
