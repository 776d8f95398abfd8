// Finds a place for a guide's text where it covers little of what the player may want to read.
#pragma once

#include <vector>

#include "engine/base/Geometry.h"

namespace engine {
class Node;
}

class FreeSpace {
public:
    // `target`: the part of the window at which the guide points. It should stay visible. If it has no size,
    // there is no target.
    explicit FreeSpace(engine::Rect target);

    // Finds space for a panel of this size, and returns its lower left corner, near the `wanted` one. Later
    // calls leave this space free.
    engine::Point take(engine::Size size, engine::Point wanted);

private:
    void read(engine::Node* node, engine::Rect visible);
    float costOfCovering(engine::Rect place) const;

    // A part of the window that should stay visible.
    struct Content {
        engine::Rect place;
        float weight = 1;  // lower for pictures, since covering a text is worse
    };
    engine::Rect m_target, m_window;
    std::vector<Content> m_contents;
};
