// Places the health bars in a battle: above each other where they meet, and not on heroes' faces, unless they
// would have to move too far. Bars of heroes and buildings are drawn over all figures and effects. Soldiers'
// bars aren't, since there are many, and they make room for all others.
#pragma once

#include <vector>

#include "Classes/Logic/Object/INode.h"
#include "Classes/Logic/scene/act/LateLayer.h"

class NormalMap;

class BarRows {
public:
    void addHouse(INode* house) { m_houses.emplace_back(house); }  // adds a building that has a bar
    // Called each frame, with all fighters.
    void step(NormalMap& map, const std::vector<INode*>& fighters, float dt);
    void clear();
    // The areas of the map that numbers should leave free: the bars of heroes and buildings, and heroes'
    // faces.
    const std::vector<engine::Rect>& taken() const { return m_taken; }
    // A layer over all figures and effects; null before the first `step`.
    LateLayer* layer() const { return m_layer; }

private:
    void addLayer(NormalMap& map);

    std::vector<engine::Rect> m_taken;
    std::vector<const engine::Node*> m_shown;  // the groups of bars that were visible in the last frame
    std::vector<engine::Weak<INode>> m_houses;
    engine::Weak<LateLayer> m_layer;
    float m_time = 0;  // seconds; the bars of weak units pulse with this time
};
