// Makes larger buildings a little transparent while they hide a fight, except the Great Lamp. A hero behind
// a larger building is drawn over it as an outline in his side's colour.
#pragma once

#include <vector>

#include "Classes/Logic/Object/INode.h"

class LateLayer;
class NormalMap;

class SeeThrough {
public:
    struct Fighter {
        INode* node;
        bool strikes;  // whether it attacks; buildings become transparent only for those that do
    };
    // Called about ten times a second: finds the buildings that hide fighters. Outlines of hidden heroes are
    // drawn in `layer`.
    void look(NormalMap& map, const std::vector<Fighter>& fighters, LateLayer* layer);
    // Called each frame.
    void step(float dt);
    // Makes all buildings opaque again.
    void clear();

private:
    struct House {
        engine::Weak<INode> node;
        bool hides = true;
        float solid = 1, free = 0;  // `solid` is its opacity, `free` the seconds since it hid a fight
    };
    std::vector<House> m_houses;
};
