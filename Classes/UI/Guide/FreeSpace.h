// Where a guide's words stand without covering what the player wants to read.
#pragma once

#include <vector>

#include "engine/base/Geometry.h"

namespace engine {
class Node;
}

class FreeSpace {
public:
    // Around this place in the window; without a size there is nothing to keep clear of but words.
    explicit FreeSpace(engine::Rect target);

    // Takes room for something of this size, as near as possible to where it would like to stand. Its lower left
    // corner.
    engine::Point take(engine::Size size, engine::Point wanted);

private:
    void read(engine::Node* node, engine::Rect window);
    float covered(engine::Rect place) const;

    struct Thing {
        engine::Rect place;
        float weight = 1;  // covering a word is worse than a whole picture
    };
    engine::Rect m_target, m_window;
    std::vector<Thing> m_things;
};
