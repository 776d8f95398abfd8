// Whoever the player has picked on the ground where he lines up his heroes: he jumps, and bears a sign.
#pragma once

#include "Classes/Logic/Object/INode.h"

class PickedFigure {
public:
    void mark(INode* figure);  // in the place of the last one; null: nobody

private:
    engine::Weak<INode> m_figure, m_sign;
    float m_scale = 1;
};
