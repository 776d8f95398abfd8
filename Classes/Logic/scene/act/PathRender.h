// Draws a glowing trail under the finger while the player draws the path of a spell.
#pragma once

#include "engine/render/RenderTexture.h"
#include "engine/scene/Layer.h"

class PathRender : public engine::Layer {
public:
    static PathRender* create() { return engine::autoreleased(new PathRender); }

    // Painting also ends when the finger is lifted.
    void StartRender() { m_painting = true; }
    void PauseRender() { m_painting = false; }
    bool IsRending() const { return m_painting; }
    // Called with the finger's positions in the window, at some distance from each other.
    void SetRendMoveEvent(const engine::Callback<void(engine::Point)>& event) { m_moved = event; }
    void SetRendMoveEndEvent(const engine::Callback<void()>& event) { m_ended = event; }

    void registerWithTouchDispatcher() override { engine::TouchDispatcher::add(this, -1, false); }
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
    engine::Point m_last = Nowhere;
    bool m_painting = false;
    engine::Callback<void(engine::Point)> m_moved;
    engine::Callback<void()> m_ended;
};
