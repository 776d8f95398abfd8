// A house that stands before a fight pales a little until it is over; over any house runs the line around the hero
// whom it hides. The Great Lamp never pales: it lights the whole picture.
#pragma once

#include <vector>

#include "Classes/Logic/Object/INode.h"

class LateLayer;
class NormalMap;

class SeeThrough {
public:
    struct Fighter {
        INode* node;
        bool strikes;
    };
    // Now and then: which houses hide any of them? Lines around heroes are drawn in that layer.
    void look(NormalMap& map, const std::vector<Fighter>& fighters, LateLayer* lines);
    // Each frame.
    void step(float dt);
    // All houses are solid again.
    void clear();

private:
    struct House {
        engine::Weak<INode> node;
        bool hides = true;
        float solid = 1;
    };
    std::vector<House> m_houses;
};
