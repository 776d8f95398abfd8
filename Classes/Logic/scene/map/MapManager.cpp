#include "Classes/Logic/scene/map/MapManager.h"

#include <algorithm>

#include "Classes/Data/Lists.h"
#include "Classes/Data/Tinyxml_loader.h"
#include "Classes/Logic/scene/map/SceneMap.h"
#include "engine/base/Log.h"

MapManager* MapManager::GetInstance() {
    static auto* manager = new MapManager;
    return manager;
}

MapManager::MapManager() {
    auto list = Tinyxml_loader::LoadTiXmlCodumentFromData("xml/map/MapList.xml");
    for (Row row : Row(list))
        m_maps[row.i32("Id")] = {.id = row.i32("Id"),
                                 .kind = MapKind(row.i32("Type")),
                                 .name = row.text("Name"),
                                 .file = row.text("FileName"),
                                 .states = numbers<int32_t>(row.text("State"))};
}

const MapInfo* MapManager::GetMapInfo(int map) const {
    auto found = m_maps.find(map);
    return found == m_maps.end() ? nullptr : &found->second;
}

// A skin has the id of its map.
int MapManager::mapOfSkin(int skin) const { return GetMapInfo(skin) ? skin : Maps::HomeHill; }

int MapManager::mapInState(int map, int state) const {
    for (const auto& [id, info] : m_maps)
        if (std::ranges::find(info.states, state) != info.states.end()) return id;
    return map;
}

const DataFile* MapManager::GetMapXml(int map) {
    const MapInfo* info = GetMapInfo(map);
    if (!info) return nullptr;
    auto& description = m_descriptions[map];
    if (!description) description = Tinyxml_loader::LoadTiXmlCodumentFromData(info->file);
    return description.get();
}

void MapManager::CheckMap() {
    for (const auto& [id, info] : m_maps) GetMapXml(id);
}

std::vector<std::pair<int, Row>> MapManager::GetMapNodes(int map) {
    std::vector<std::pair<int, Row>> nodes;
    int id = 0;
    for (Row row : Row(GetMapXml(map)).child("Nodes")) {
        if (row.has("Id")) id = row.i32("Id");
        nodes.emplace_back(id++, row);
    }
    return nodes;
}

bool MapManager::show(NormalMap& layer, int map, GroundLoading loading) {
    const MapInfo* info = GetMapInfo(map);
    if (!info) engine::log("map list: unknown map %d", map);
    return info && layer.SetMap(*info, GetMapXml(map), loading);
}
