// The bars of all who fight and have been hit: one above the other where they meet, and never upon a face. Those of
// heroes and houses are drawn over all figures and effects; soldiers are many, and theirs give way to all others.
#pragma once

#include <vector>

#include "Classes/Logic/Object/INode.h"
#include "Classes/Logic/scene/act/LateLayer.h"

class NormalMap;

class BarRows {
public:
    void addHouse(INode* house) { m_houses.emplace_back(house); }
    // Each frame, with all who fight.
    void step(NormalMap& map, const std::vector<INode*>& fighters, float dt);
    void clear();
    // Where heroes' and houses' are on the map, and heroes' faces: nothing else may lie there.
    const std::vector<engine::Rect>& taken() const { return m_taken; }
    // Over all else, for whatever has to be seen there.
    LateLayer* layer() const { return m_layer; }

private:
    void layOver(NormalMap& map);

    std::vector<engine::Rect> m_taken;
    std::vector<engine::Weak<INode>> m_houses;  // that have been hit
    engine::Weak<LateLayer> m_layer;
    float m_time = 0;
};
