// Draws an outline around its parent, which must be a sprite, while that is opaque. Where buildings hide the
// sprite, its shape is filled.
#pragma once

#include <vector>

#include "Classes/Logic/scene/act/LateLayer.h"
#include "engine/render/Sprite.h"

class Outline : public engine::Node {
public:
    using Pictures = std::vector<engine::Weak<engine::Sprite>>;

    Outline(engine::Color3 color, engine::Color3 filling);
    void draw(engine::Renderer& renderer) override;
    // Sets the pictures that hide the sprite. From now on, the outline is also drawn over these pictures,
    // when `layer` is drawn. An empty list: nothing hides the sprite.
    void showOver(Pictures hiding, LateLayer* layer);

private:
    class Over;

    const engine::Color3 m_color;
    Over* m_over;  // a child, which draws over the hiding pictures
};
