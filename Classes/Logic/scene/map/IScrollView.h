// The view that scrolls and zooms a map.
#pragma once

#include <optional>

#include "engine/views/ScrollView.h"
#include "engine/views/Wheel.h"

class IScrollView : public engine::ScrollView, public engine::WheelDelegate {
public:
    explicit IScrollView(engine::Size window);

    // The largest zoom that the player can set. Fingers can zoom beyond it, up to `setMaxScale`, but then the
    // map springs back.
    void setZoomLimit(float limit) { m_zoomLimit = limit; }
    float getZoomLimit() const { return m_zoomLimit; }

    // Convert a point of the window to a point of the map, and back.
    engine::Point GetTouchePoint(engine::Point window) const;
    engine::Point GetScenePoint(engine::Point map) const;

    // Moves a point of the map to the middle of the view, and zooms at the same time; 0 seconds: at once.
    void lookAt(engine::Point map, float zoom, float seconds);
    void lookAt(engine::Point map, float seconds);  // a running zoom continues
    // Zooms around the middle of the view. If a `lookAt` with a zoom is still moving the view, that move
    // ends.
    void moveZoomScale(float scale, float seconds);
    void updateTweenAction(float zoom, const char* key) override;  // called in each frame of a zoom

    // While disabled, it ignores new fingers and the wheel.
    void MultiTouchEnable(bool enabled) { m_takesTouches = enabled; }
    int TouchedCount() const { return int(touches_.size()); }
    // False for a finger that has hardly moved.
    bool isDraggedBy(const engine::Touch& finger) const override;
    // Stops the map. If a finger is down, the map doesn't glide on when the finger is lifted.
    void SotpScroll();

    bool touchBegan(engine::Touch* touch) override;
    void touchEnded(engine::Touch* touch) override;
    bool wheelTurned(engine::Point at, float notches) override;

private:
    struct CameraMove {
        engine::Point from, to;  // the point of the map in the middle of the view, before and after the move
        float zoomFrom, zoomTo;
    };
    // Returns the point of the map in the middle of the view.
    engine::Point middle() const;
    // Returns the content offset with which a point of the map is in the middle of the view.
    engine::Point offsetAt(engine::Point map) const;

    std::optional<CameraMove> m_move;  // of a `lookAt` that zooms and isn't over yet
    float m_zoomLimit = 0.7f;
    bool m_takesTouches = true;
    bool m_endsWithoutFling = false;  // whether the map stays where it is when the finger is lifted
};
