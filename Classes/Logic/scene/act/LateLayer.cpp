#include "Classes/Logic/scene/act/LateLayer.h"

using namespace engine;

void LateNode::drawTree(Renderer& renderer) {
    if (m_layer && m_layer->isVisible())
        m_layer->add(this);
    else
        Node::drawTree(renderer);
}

void LateNode::drawLate(Renderer& renderer) {
    markMoved();  // so that children are updated, too: `visit` has cleared the mark without visiting them
    Node::drawTree(renderer);
}

void LateLayer::draw(Renderer& renderer) {
    for (const auto& node : m_waiting)
        if (node) node->drawLate(renderer);
    m_waiting.clear();
}
