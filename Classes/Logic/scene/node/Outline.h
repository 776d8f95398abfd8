// A line in one colour around its parent, a sprite, whatever it shows; where that is hidden, it is filled.
#pragma once

#include <vector>

#include "Classes/Logic/scene/act/LateLayer.h"
#include "engine/render/Sprite.h"

class Outline : public engine::Node {
public:
    Outline(engine::Color3 color, engine::Color3 filling);
    void draw(engine::Renderer& renderer) override;
    using Pictures = std::vector<engine::Weak<engine::Sprite>>;
    // Also over those that stand before him, in that layer. None: he is in full sight.
    void showOver(Pictures hiding, LateLayer* layer);

private:
    class Over;
    engine::Color3 m_color;
    Over* m_over;
};
