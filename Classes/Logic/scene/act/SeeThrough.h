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
        bool attacks;  // buildings become transparent only for fighters that attack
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
        bool hides = true;      // whether the building hides a fight now
        float sinceHiding = 0;  // seconds since the building last hid a fight; 0: it hides one now
        float opacity = 1;
    };
    std::vector<House> m_houses;  // buildings that hide a fight, or aren't opaque again yet
};
