#include "engine/render/ClippingNode.h"

#include "engine/render/Renderer.h"

namespace engine {

ClippingNode* ClippingNode::create(Node* stencil) {
    auto* node = autoreleased(new ClippingNode);
    node->setStencil(stencil);
    return node;
}

// The stencil enters and leaves the scene with this node, so that its own actions run.
void ClippingNode::setStencil(Node* stencil) {
    if (stencil == m_stencil) return;
    if (m_stencil && isEntered()) m_stencil->onExit();
    m_stencil = stencil;
    if (stencil && isEntered()) stencil->onEnter();
}

void ClippingNode::onEnter() {
    Node::onEnter();
    if (m_stencil) m_stencil->onEnter();
}

void ClippingNode::onExit() {
    if (m_stencil) m_stencil->onExit();
    Node::onExit();
}

void ClippingNode::drawTree(Renderer& renderer) {
    if (!m_stencil) return Node::drawTree(renderer);
    renderer.drawMasked(m_stencil, drawTransform(), m_threshold, m_inverted,
                        [&] { Node::drawTree(renderer); });
}

}  // namespace engine
