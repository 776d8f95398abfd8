// Draws a glowing trail under the finger while the player draws the path of a spell. Covers the window.
#pragma once

#include "engine/render/RenderTexture.h"
#include "engine/scene/Layer.h"

class PathRender : public engine::Layer {
public:
    static PathRender* create() { return engine::autoreleased(new PathRender); }

    // Begin and end to paint under the finger. Painting also ends when the finger is lifted.
    void StartRender() { m_painting = true; }
    void PauseRender() { m_painting = false; }
    bool IsRending() const { return m_painting; }
    // Called while the finger paints, with its position in the window, whenever it has moved far enough.
    void SetRendMoveEvent(const engine::Callback<void(engine::Point)>& event) { m_moved = event; }
    // Called when the finger is lifted.
    void SetRendMoveEndEvent(const engine::Callback<void()>& event) { m_ended = event; }

    void registerWithTouchDispatcher() override;
    bool touchBegan(engine::Touch* touch) override;
    void touchMoved(engine::Touch* touch) override;
    void touchEnded(engine::Touch* touch) override;
    void touchCancelled(engine::Touch* touch) override { touchEnded(touch); }

private:
    static constexpr engine::Point Nowhere{-99999, 0};
    PathRender();
    void paint(engine::Point from, engine::Point to);

    engine::RenderTexture* m_canvas;  // a child of this layer
    engine::Ptr<engine::Sprite> m_brush;
    engine::Point m_last = Nowhere;  // where the trail ends
    bool m_painting = false;
    engine::Callback<void(engine::Point)> m_moved;
    engine::Callback<void()> m_ended;
};
