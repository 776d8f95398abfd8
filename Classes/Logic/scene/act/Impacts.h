// Shows hits on a unit: it lights up for a moment. Crumbs fall from buildings, which also shake, except
// turrets.
#pragma once

#include <vector>

#include "Classes/Logic/Object/INode.h"

class Shine;

class Impacts {
public:
    static void preload();  // preloads the crumbs
    // Shows a hit at a point of the map. False if nothing is shown: the unit is hidden, or it or too many
    // others were hit a moment ago.
    bool show(INode* unit, engine::Point at);
    // Called each frame.
    void step(float dt);
    void clear();

private:
    struct Impact {
        engine::Weak<INode> unit;
        std::vector<engine::Weak<Shine>> lights;  // on the unit's pictures
        bool shakes;
        float progress = 0;  // from 0, when it is hit, to 1, when its light has faded; then see `Rests`
    };
    static void draw(const Impact& impact);

    std::vector<Impact> m_impacts;
};
