// Draws parts of units, such as bars and outlines, over all figures and effects.
#pragma once

#include <vector>

#include "engine/scene/Node.h"

class LateLayer;

// A node that is drawn with its layer, later than its parent. Without a layer it is drawn as any other node.
class LateNode : public engine::Node {
public:
    void waitFor(LateLayer* layer) { m_layer = layer; }  // null: the node is drawn as usual
    void drawTree(engine::Renderer& renderer) override;
    void drawLate(engine::Renderer& renderer);  // called by the layer

private:
    engine::Weak<LateLayer> m_layer;
};

// This layer has to be drawn after all nodes that wait for it.
class LateLayer : public engine::Node {
public:
    void add(LateNode* node) { m_waiting.emplace_back(node); }
    void draw(engine::Renderer& renderer) override;

private:
    std::vector<engine::Weak<LateNode>> m_waiting;  // to be drawn in this frame
};
