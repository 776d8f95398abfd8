// An entry of the map list, and the grids of cells that a map's description defines.
#pragma once

#include <cstdint>
#include <string>
#include <vector>

// What the ground of a map consists of; `MapGround` explains it. The numbers are those in the map list.
enum class MapKind { Images = 0, Blocks = 1, Tiles = 2 };

struct MapInfo {
    int32_t id = -1;
    MapKind kind = MapKind::Images;
    std::string name, file;       // `file`: file name of the map's description
    std::vector<int32_t> states;  // game states that are played on this map instead of their own
};

// When a map loads the pictures of its ground. With `ByLoadMap`, the caller has to load them with
// NormalMap::LoadMap. Maps of the kind `Images` load them at once in any case.
enum class GroundLoading { AtOnce, ByLoadMap };

// The id of the area that every map has, such as the town or the battlefield.
constexpr int MainArea = 0;

// An area of cells. The area and its cells are diamonds. Positions and sizes are in map units.
struct AreaInfo {
    int16_t Id = 0;
    int16_t MapBaseType = 0;       // number of the picture that contains the plates under buildings
    float MapBaseScale = 1;        // factor for the size of these plates
    int16_t CellX = 0, CellY = 0;  // columns and rows
    int16_t CellWidth = 0, CellHeight = 0;
    int16_t PositionX = 0, PositionY = 0;  // of the area's middle
};
