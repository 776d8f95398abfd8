// Marks the hero whom the player has picked on a map where he places heroes: the figure grows for a moment,
// and gets a sign.
#pragma once

#include "Classes/Logic/Object/INode.h"

class PickedFigure {
public:
    void mark(INode* figure);  // unmarks the last figure, then marks `figure` if it isn't null

private:
    engine::Weak<INode> m_figure, m_sign;
    float m_scale = 1;  // the figure's scale before it was marked
};
