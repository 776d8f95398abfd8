#include "Classes/Logic/scene/map/SceneMap.h"

#include "Classes/Data/Row.h"
#include "Classes/Logic/scene/map/MapManager.h"

SceneMap* SceneMap::Instance() {
    static SceneMap maps;
    return &maps;
}

SceneMap::Description* SceneMap::of(int map) {
    auto found = m_maps.find(map);
    if (found != m_maps.end()) return found->second.known ? &found->second : nullptr;

    Description& read = m_maps[map];
    const MapInfo* info = MapManager::GetInstance()->GetMapInfo(map);
    const auto* document =
        info && info->kind == MapKind::Blocks ? MapManager::GetInstance()->GetMapXml(map) : nullptr;
    const Row root(document);
    if (!root) return nullptr;
    read.known = true;
    auto children = [&](const char* name) { return root.child(name); };
    for (Row area : children("Areas"))
        if (area.i32("Id") == MainArea)
            read.area = {.CellWidth = area.i16("CellWidth"),
                         .CellHeight = area.i16("CellHeight"),
                         .CellX = area.i16("CellX"),
                         .CellY = area.i16("CellY"),
                         .PositionX = area.i16("PositionX"),
                         .PositionY = area.i16("PositionY")};
    const auto sideOf = [](Row place) { return MapSide(place.i32("Type")); };
    for (Row place : children("building"))
        read.buildings[sideOf(place)].push_back(
            {.NodeId = place.u8("NodeId"),
             .level = place.u8("level"),
             .x = place.u8("x"),
             .y = place.u8("y"),
             .showsBase = !place.has("ShowBase") || place.i32("ShowBase") != 0});
    for (Row place : children("base"))
        read.cells[sideOf(place)][place.i32("Id")] = {
            .NodeId = place.u16("NodeId"), .x = place.u8("x"), .y = place.u8("y"), .w = place.u8("w")};
    for (Row place : children("base2"))
        read.heroes[{sideOf(place), place.i32("Id")}] = {place.f32("x"), place.f32("y")};
    return &read;
}

const std::vector<CBaseArenaBuildInfo>* SceneMap::GetBuildInfo(int map, MapSide side) {
    Description* description = of(map);
    if (!description) return nullptr;
    auto places = description->buildings.find(side);
    return places == description->buildings.end() ? nullptr : &places->second;
}

const CBaseArenaBuildInfo* SceneMap::GetArenaBuildInfo(int map, MapSide side) {
    const auto* places = GetBuildInfo(map, side);
    return places ? &places->front() : nullptr;
}

const std::map<int, CBaseArenaCellInfo>& SceneMap::GetArenaCells(int map, MapSide side) {
    static const std::map<int, CBaseArenaCellInfo> none;
    Description* description = of(map);
    if (!description) return none;
    auto places = description->cells.find(side);
    return places == description->cells.end() ? none : places->second;
}

const CBaseArenaCellInfo* SceneMap::GetArenaCell(int map, MapSide side, int slot) {
    const auto& cells = GetArenaCells(map, side);
    auto place = cells.find(slot);
    return place == cells.end() ? nullptr : &place->second;
}

std::optional<battle::Point> SceneMap::GetHeroCell(int map, MapSide side, int slot) {
    Description* description = of(map);
    if (!description) return std::nullopt;
    auto place = description->heroes.find({side, slot});
    return place == description->heroes.end() ? std::nullopt : std::optional(place->second);
}
