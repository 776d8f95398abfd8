// A map as the map list names it, and the cell grids that its description lays out.
#pragma once

#include <cstdint>
#include <string>
#include <vector>

enum class MapKind { Images = 0, Blocks = 1, Tiles = 2 };

struct MapInfo {
    int32_t id = -1;
    MapKind kind = MapKind::Images;
    std::string name, file;
    std::vector<int32_t> states;  // of the game, which are played here in place of their own map
};

// A diamond of cells, which are diamonds themselves. Places and sizes in map units.
struct AreaInfo {
    int16_t Id = 0;
    int16_t MapBaseType = 0;  // which plates lie under houses
    float MapBaseScale = 1;
    int16_t CellX = 0, CellY = 0;  // columns and rows
    int16_t CellWidth = 0, CellHeight = 0;
    int16_t PositionX = 0, PositionY = 0;  // of the middle
};
