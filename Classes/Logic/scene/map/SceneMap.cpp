#include "Classes/Logic/scene/map/SceneMap.h"

#include "Classes/Data/Row.h"
#include "Classes/Logic/scene/map/MapManager.h"

SceneMap* SceneMap::Instance() {
    static SceneMap maps;
    return &maps;
}

const SceneMap::Description& SceneMap::of(int map) {
    auto [found, isNew] = m_maps.try_emplace(map);
    Description& description = found->second;
    if (!isNew) return description;

    const MapInfo* info = MapManager::GetInstance()->GetMapInfo(map);
    const auto* document =
        info && info->kind == MapKind::Blocks ? MapManager::GetInstance()->GetMapXml(map) : nullptr;
    const Row root(document);
    if (!root) return description;
    description.isKnown = true;
    for (Row area : root.child("Areas"))
        if (area.i32("Id") == MainArea)
            description.area = {.CellWidth = area.i16("CellWidth"),
                                .CellHeight = area.i16("CellHeight"),
                                .CellX = area.i16("CellX"),
                                .CellY = area.i16("CellY"),
                                .PositionX = area.i16("PositionX"),
                                .PositionY = area.i16("PositionY")};
    const auto sideOf = [&](Row place) -> Side& { return description.sides[MapSide(place.i32("Type"))]; };
    for (Row place : root.child("building"))
        sideOf(place).buildings.push_back(
            {.NodeId = place.u8("NodeId"),
             .level = place.u8("level"),
             .x = place.u8("x"),
             .y = place.u8("y"),
             .showsBase = !place.has("ShowBase") || place.i32("ShowBase") != 0});
    for (Row place : root.child("base"))
        sideOf(place).squares[place.i32("Id")] = {
            .NodeId = place.u16("NodeId"), .x = place.u8("x"), .y = place.u8("y"), .w = place.u8("w")};
    for (Row place : root.child("base2"))
        sideOf(place).heroes[place.i32("Id")] = {place.f32("x"), place.f32("y")};
    return description;
}

const SceneMap::Side& SceneMap::of(int map, MapSide side) {
    static const Side empty;
    const Description& description = of(map);
    auto found = description.sides.find(side);
    return found == description.sides.end() ? empty : found->second;
}

const CBaseAreaInfo* SceneMap::GetAreaInfo(int map) {
    const Description& description = of(map);
    return description.isKnown ? &description.area : nullptr;
}

const std::vector<CBaseArenaBuildInfo>* SceneMap::GetBuildInfo(int map, MapSide side) {
    const auto& buildings = of(map, side).buildings;
    return buildings.empty() ? nullptr : &buildings;
}

const CBaseArenaBuildInfo* SceneMap::GetArenaBuildInfo(int map, MapSide side) {
    const auto* buildings = GetBuildInfo(map, side);
    return buildings ? &buildings->front() : nullptr;
}

const std::map<int, CBaseArenaCellInfo>& SceneMap::GetArenaCells(int map, MapSide side) {
    return of(map, side).squares;
}

const CBaseArenaCellInfo* SceneMap::GetArenaCell(int map, MapSide side, int slot) {
    const auto& squares = GetArenaCells(map, side);
    auto square = squares.find(slot);
    return square == squares.end() ? nullptr : &square->second;
}

std::optional<battle::Point> SceneMap::GetHeroCell(int map, MapSide side, int slot) {
    const auto& heroes = of(map, side).heroes;
    auto cell = heroes.find(slot);
    return cell == heroes.end() ? std::nullopt : std::optional(cell->second);
}
