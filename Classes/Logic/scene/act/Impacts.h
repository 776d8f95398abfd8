// What a blow does to whom it hits: he lights up for a moment; a house shakes, and crumbs fall from it.
#pragma once

#include <vector>

#include "Classes/Logic/Object/INode.h"

class Shine;

class Impacts {
public:
    static void preload();  // its picture, before a battle begins
    // Where on the map it hits him.
    // False when too many are hit at once for more to be seen, or he has just been.
    bool show(INode* unit, engine::Point at);
    // Each frame.
    void step(float dt);
    void clear();

private:
    struct Impact {
        engine::Weak<INode> unit;
        std::vector<engine::Weak<Shine>> lights;  // on each of his pictures
        bool shakes;
        float passed = 0;  // of its time
    };
    static void show(const Impact& impact);

    std::vector<Impact> m_impacts;
};
