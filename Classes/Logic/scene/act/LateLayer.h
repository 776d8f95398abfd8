// Bars belong to whom they float above, and yet no figure and no effect lies on them: they wait here until all
// others are drawn.
#pragma once

#include <vector>

#include "engine/scene/Node.h"

class LateLayer;

// What stands in no layer is drawn in its turn.
class LateNode : public engine::Node {
public:
    void drawTree(engine::Renderer& renderer) override;
    void drawLate(engine::Renderer& renderer);
    void waitFor(LateLayer* layer) { m_layer = engine::Weak<LateLayer>(layer); }

private:
    engine::Weak<LateLayer> m_layer;
};

class LateLayer : public engine::Node {
public:
    void add(LateNode* node) { m_waiting.emplace_back(node); }
    void draw(engine::Renderer& renderer) override;

private:
    std::vector<engine::Weak<LateNode>> m_waiting;  // since this frame began
};
