// The view that scrolls and zooms a map. Fingers can zoom a little beyond its limit, and it springs back.
#pragma once

#include <optional>

#include "engine/views/ScrollView.h"
#include "engine/views/Wheel.h"

class IScrollView : public engine::ScrollView, public engine::WheelDelegate {
public:
    explicit IScrollView(engine::Size window);

    void setZoomLimit(float limit) { m_zoomLimit = limit; }
    float getZoomLimit() const { return m_zoomLimit; }

    // Convert a point of the window to a point of the map, and back.
    engine::Point GetTouchePoint(engine::Point window) const;
    engine::Point GetScenePoint(engine::Point map) const;

    // Moves a point of the map to the middle of the view, and zooms at the same time.
    void lookAt(engine::Point map, float zoom, float seconds);
    void lookAt(engine::Point map, float seconds);  // a running zoom continues
    void moveZoomScale(float scale, float seconds);
    void updateTweenAction(float value, const char* key) override;

    // While disabled, it ignores new fingers and the wheel.
    void MultiTouchEnable(bool enabled) { m_takesTouches = enabled; }
    int TouchedCount() const { return int(touches_.size()); }
    // False for a finger that has hardly moved.
    bool isDraggedBy(const engine::Touch& finger) const override;
    // Stops the map. It also doesn't glide on when the finger that is down is lifted.
    void SotpScroll();

    bool touchBegan(engine::Touch* touch) override;
    void touchEnded(engine::Touch* touch) override;
    bool wheelTurned(engine::Point at, float notches) override;

private:
    struct Way {
        engine::Point from, to;  // in the middle of the view
        float zoomFrom, zoomTo;
    };
    engine::Point middle() const;
    engine::Point offsetAt(engine::Point map) const;

    std::optional<Way> m_way;  // of a `lookAt` that zooms and isn't over yet
    float m_zoomLimit = 0.7f;
    bool m_takesTouches = true, m_endsWithoutFling = false;
};
