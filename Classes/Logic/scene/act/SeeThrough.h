// A house that stands before a fight pales a little until it is over; what any house hides of a hero is seen over it
// in his side's colour. The Great Lamp never pales: it lights the whole picture.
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
    // Now and then: which houses hide any of them? Hidden heroes are drawn in that layer.
    void look(NormalMap& map, const std::vector<Fighter>& fighters, LateLayer* layer);
    // Each frame.
    void step(float dt);
    // All houses are solid again.
    void clear();

private:
    struct House {
        engine::Weak<INode> node;
        bool hides = true;
        float solid = 1, free = 0;  // for so many seconds
    };
    std::vector<House> m_houses;
};
