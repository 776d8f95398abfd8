// A map of places and the roads between them, for example the stages of a valley. Positions are in the units
// of layouts.
#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "engine/base/Geometry.h"

struct NodeMap {
    struct Place {
        uint16_t id = 0;
        engine::Point at;
    };
    struct Road {
        uint16_t from = 0, to = 0;          // ids of places
        std::vector<engine::Point> stones;  // positions of the stones that form the road
    };
    std::vector<Place> places;
    std::vector<Road> roads;

    // Reads a file of the layouts' folder. The map is empty if there is no such file.
    static NodeMap load(const std::string& file);
};
