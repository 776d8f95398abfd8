// Brightens its parent, which must be a sprite, by drawing it again as light.
#pragma once

#include "engine/render/Sprite.h"

class Shine : public engine::TintedNode {
public:
    void draw(engine::Renderer& renderer) override {
        static constexpr engine::Blend added{engine::Blend::One, engine::Blend::One};
        auto* picture = static_cast<engine::Sprite*>(getParent());
        const uint8_t opacity = picture->getOpacity();
        const engine::Blend* before = renderer.overrideBlend(&added);
        picture->setOpacity(uint8_t(opacity * getOpacity() / 255));
        picture->draw(renderer);
        picture->setOpacity(opacity);
        renderer.overrideBlend(before);
    }
};
