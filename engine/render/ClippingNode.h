// Shows its children only where another node's picture is.
#pragma once

#include "engine/scene/Node.h"

namespace engine {

class ClippingNode : public Node {
public:
    static ClippingNode* create(Node* stencil);

    void setStencil(Node* stencil);
    void setAlphaThreshold(float threshold) { m_threshold = threshold; }  // what is thinner doesn't count
    void setInverted(bool inverted) { m_inverted = inverted; }            // only where it isn't

    void onEnter() override;
    void onExit() override;
    void drawTree(Renderer& renderer) override;

private:
    Ptr<Node> m_stencil;
    float m_threshold = 0.05f;
    bool m_inverted = false;
};

}  // namespace engine
