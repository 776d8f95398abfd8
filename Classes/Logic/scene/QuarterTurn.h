// Turns a layout of buildings and units by quarters, on an area of its map.
#pragma once

#include <vector>

#include "Classes/Logic/scene/map/NormalMap.h"

namespace QuarterTurn {

// The free cells around a layout for team defence, on the map where the player arranges it and on the map of
// the whole town.
constexpr int Edge = 2;

// A node that was removed from the map to be placed elsewhere.
struct Lifted {
    engine::Ptr<INode> node;
    NodeData* record;   // the building or unit that it shows
    int status, layer;  // `status`: the status that the node played; `layer`: its `NodeLayer`
    engine::Point cell;
    bool onCells;  // false for units, which cover no cells
};

// Removes the nodes from the map, and returns them in the same order.
std::vector<Lifted> lift(NormalMap& map, const std::vector<engine::Ptr<INode>>& nodes);
// Adds a node to an area of the map, which has to be a square, turned by `turns` quarters. False if it
// doesn't fit there.
bool putBack(NormalMap& map, int area, const Lifted& lifted, int turns);

}  // namespace QuarterTurn
