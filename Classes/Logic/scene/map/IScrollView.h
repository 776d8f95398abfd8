// The scrolling view under every map. It may be pinched a little beyond its zoom limit and springs back.
#pragma once

#include <optional>

#include "engine/views/ScrollView.h"
#include "engine/views/Wheel.h"

class IScrollView : public engine::ScrollView, public engine::WheelDelegate {
public:
    explicit IScrollView(engine::Size window);

    void setZoomLimit(float limit) { m_zoomLimit = limit; }
    float getZoomLimit() const { return m_zoomLimit; }

    // Between points of the window and of the map.
    engine::Point GetTouchePoint(engine::Point window) const;
    engine::Point GetScenePoint(engine::Point map) const;

    // Brings a point of the map to the middle, and the zoom to a scale at the same time.
    void lookAt(engine::Point map, float zoom, float seconds);
    void lookAt(engine::Point map, float seconds);  // while it zooms, too
    void moveZoomScale(float scale, float seconds);
    void updateTweenAction(float value, const char* key) override;

    void MultiTouchEnable(bool enabled) { m_takesTouches = enabled; }
    int TouchedCount() const { return int(touches_.size()); }
    // A finger that has moved by a hair has still tapped, and the map stays where it is.
    bool isDraggedBy(const engine::Touch& finger) const override;
    // Nothing glides on, neither now nor when the finger that is down is lifted.
    void SotpScroll();

    bool touchBegan(engine::Touch* touch) override;
    void touchEnded(engine::Touch* touch) override;
    bool wheelTurned(engine::Point at, float notches) override;

private:
    struct Way {
        engine::Point from, to;  // of the view's middle
        float zoomFrom, zoomTo;
    };
    engine::Point middle() const;
    engine::Point offsetAt(engine::Point map) const;

    std::optional<Way> m_way;
    float m_zoomLimit = 0.7f;
    bool m_takesTouches = true, m_endsWithoutFling = false;
};
