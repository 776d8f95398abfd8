#include "engine/render/ClippingNode.h"

#include "engine/render/Renderer.h"

namespace engine {

ClippingNode* ClippingNode::create(Node* stencil) {
    auto* node = autoreleased(new ClippingNode);
    node->setStencil(stencil);
    return node;
}

void ClippingNode::onEnter() {
    Node::onEnter();
    if (m_stencil) m_stencil->onEnter();  // it may move by actions of its own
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
