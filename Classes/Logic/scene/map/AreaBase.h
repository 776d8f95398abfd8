// Draws the ground plates under the buildings of one area, paved or of grass.
#pragma once

#include <map>

#include "Classes/Logic/scene/map/MapGrid.h"
#include "engine/render/SpriteBatch.h"

class AreaBase : public engine::SpriteBatch {
public:
    // `grid` has to live longer than this object; the map owns both.
    AreaBase(const MapGrid& grid, const AreaInfo& area);

    // Adds the plate of a building. `nodeId` decides between paving and grass; `covered` are the building's
    // cells with its road, which is `road` cells wide. Does nothing if the node already has a plate or has no
    // road, or if there is no plate of its size.
    void AddBase(const INode* node, int nodeId, const CellBlock& covered, int road);
    void RemoveBase(const INode* node);

private:
    engine::Rect pictureOf(int nodeId, int tiles) const;

    const MapGrid& m_grid;
    AreaInfo m_area;
    // Plates by building; the building may already be deleted.
    std::map<const INode*, engine::Ptr<engine::Node>> m_plates;
};
