// Plays the effects that some walls have, such as wind in a hedge: line by line, those at the back first.
#pragma once

#include <vector>

#include "Classes/Logic/Object/INode.h"

class WallEffects {
public:
    // Adds a piece of a wall, if its present picture has an effect.
    void add(INode* piece);
    void remove(const INode* piece);
    void clear() { m_walls.clear(); }
    // Call this each frame.
    void update(float seconds);

private:
    std::vector<engine::Weak<INode>> m_walls;  // from the back to the front
    size_t m_next = 0;                         // index of the first wall of the next line
    float m_wait = 0;                          // seconds until the next line plays
};
