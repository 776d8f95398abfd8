// Turns a layout of buildings, and who stands between them, on an area of its map.
#pragma once

#include <vector>

#include "Classes/Logic/scene/map/NormalMap.h"

namespace QuarterTurn {

// Somebody who has been taken off the map to come back elsewhere.
struct Lifted {
    engine::Ptr<INode> node;
    NodeData* record;
    int status, layer;
    engine::Point cell;
    bool onCells;
};

// From the map, in their order.
std::vector<Lifted> lift(NormalMap& map, const std::vector<engine::Ptr<INode>>& nodes);
// To an area of the map, so many quarters further. False when it doesn't fit there.
bool putBack(NormalMap& map, int area, const Lifted& lifted, int turns);

}  // namespace QuarterTurn
