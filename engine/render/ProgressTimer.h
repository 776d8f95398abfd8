// A picture of which a part is shown, as if the hand of a clock uncovered it, beginning at the top.
#pragma once

#include "engine/actions/Action.h"
#include "engine/render/Sprite.h"

namespace engine {

class ProgressTimer : public TintedNode {
public:
    // Takes over the sprite's picture, colour and blending.
    static ProgressTimer* create(Sprite* sprite);

    void setPercentage(float percent) { m_percent = std::clamp(percent, 0.f, 100.f); }
    float getPercentage() const { return m_percent; }
    void setReverse(bool counterClockwise) { m_reverse = counterClockwise; }
    void draw(Renderer& renderer) override;

private:
    ProgressTimer() { setAnchor({0.5f, 0.5f}); }
    Ptr<Sprite> m_sprite;
    float m_percent = 0;
    bool m_reverse = false;
};

}  // namespace engine
