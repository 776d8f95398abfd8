// Draws the ground plates under the buildings of one area, paved or of grass.
#pragma once

#include <map>

#include "Classes/Logic/scene/map/MapGrid.h"
#include "engine/render/SpriteBatch.h"

class AreaBase : public engine::SpriteBatch {
public:
    // `grid` has to live longer than this object; the map owns both.
    AreaBase(const MapGrid& grid, const AreaInfo& area);

    // `building` is the node's id, which decides between paving and grass. Does nothing if the node already
    // has a plate or has no road, or if there is no plate of its size.
    void AddBase(const INode* node, int building, const CellBlock& covered, int road);
    void RemoveBase(const INode* node);

private:
    engine::Rect pictureOf(int building, int tiles) const;

    const MapGrid& m_grid;
    AreaInfo m_area;
    std::map<const INode*, engine::Ptr<engine::Node>> m_plates;  // the node itself may be deleted
};
