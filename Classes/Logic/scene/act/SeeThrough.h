// A house that stands before a fight, or before one of our heroes, is seen through until they have left.
#pragma once

#include <vector>

#include "Classes/Logic/Object/INode.h"

class NormalMap;

class SeeThrough {
public:
    // Now and then: which houses hide any of them?
    void look(NormalMap& map, const std::vector<const INode*>& fighting);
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
