// Draws an outline around its parent, which must be a sprite, while that is opaque. Where buildings hide the
// sprite, its shape is filled.
#pragma once

#include <vector>

#include "Classes/Logic/scene/act/LateLayer.h"
#include "engine/render/Sprite.h"

class Outline : public engine::Node {
public:
    Outline(engine::Color3 color, engine::Color3 filling);
    void draw(engine::Renderer& renderer) override;
    using Pictures = std::vector<engine::Weak<engine::Sprite>>;
    // Draws the outline over the pictures that hide the sprite, in that layer. An empty list: nothing hides
    // it.
    void showOver(Pictures hiding, LateLayer* layer);

private:
    class Over;
    engine::Color3 m_color;
    Over* m_over;
};
