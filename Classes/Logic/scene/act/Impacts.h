// Shows hits on a unit: it lights up for a moment. Crumbs fall from buildings, which also shake, except
// turrets.
#pragma once

#include <vector>

#include "Classes/Logic/Object/INode.h"

class Shine;

class Impacts {
public:
    static void preload();  // preloads the crumbs
    // Shows a hit at a point of the map. Returns false if nothing is shown: the unit is hidden, it was hit a
    // moment ago, or too many others were.
    bool show(INode* unit, engine::Point at);
    // Called each frame.
    void step(float dt);
    void clear();

private:
    struct Impact {
        engine::Weak<INode> unit;
        std::vector<engine::Weak<Shine>> lights;  // on the unit's pictures
        bool shakes;
        // 0: just hit; 1: the light has faded. After that it grows until the rest is over: see `Rests`.
        float progress = 0;
    };
    static void draw(const Impact& impact);

    std::vector<Impact> m_impacts;
};
