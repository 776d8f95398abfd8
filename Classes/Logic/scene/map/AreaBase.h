// The paved plates under the buildings of one area.
#pragma once

#include <map>

#include "Classes/Logic/scene/map/MapGrid.h"
#include "engine/render/SpriteBatch.h"

class AreaBase : public engine::SpriteBatch {
public:
    // The grid outlives it: the map has both.
    AreaBase(const MapGrid& grid, const AreaInfo& area);

    // kind: the building's id in the tables, which decides between paving and grass. Nothing for whoever has
    // a plate already, has no road, or is larger than any plate.
    void AddBase(const INode* node, int kind, const CellBlock& covered, int road);
    void RemoveBase(const INode* node);

private:
    engine::Rect pictureOf(int kind, int tiles) const;

    const MapGrid& m_grid;
    AreaInfo m_area;
    std::map<const INode*, engine::Ptr<engine::Node>> m_plates;  // known by their address alone
};
