// A line in one colour around its parent, a sprite, whatever it shows.
#pragma once

#include "Classes/Logic/scene/act/LateLayer.h"
#include "engine/render/Sprite.h"

class Outline : public engine::Node {
public:
    explicit Outline(engine::Color3 color);
    void draw(engine::Renderer& renderer) override;
    // Also over what stands before him, in that layer; null: no longer.
    void showOver(LateLayer* layer);

private:
    engine::Color3 m_color;
    LateNode* m_over;
};
