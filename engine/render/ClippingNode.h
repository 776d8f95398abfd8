// Shows its children only where the picture of another node, the stencil, is.
#pragma once

#include "engine/scene/Node.h"

namespace engine {

class ClippingNode : public Node {
public:
    static ClippingNode* create(Node* stencil);

    void setStencil(Node* stencil);  // null: shows the children everywhere
    // Parts of the stencil count only if their alpha is above this value, from 0 to 1.
    void setAlphaThreshold(float threshold) { m_threshold = threshold; }
    // If set, shows the children only where the stencil isn't.
    void setInverted(bool inverted) { m_inverted = inverted; }

    void onEnter() override;
    void onExit() override;
    void drawTree(Renderer& renderer) override;

private:
    Ptr<Node> m_stencil;
    float m_threshold = 0.05f;
    bool m_inverted = false;
};

}  // namespace engine
