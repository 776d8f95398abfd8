// The wheel of a mouse. It sends events of its own instead of touches, so that it can't press anything.
#pragma once

#include "engine/base/Geometry.h"

namespace engine {

class ScrollView;

// For scroll views that can use the wheel for something else than scrolling.
class WheelDelegate {
public:
    virtual ~WheelDelegate() = default;
    // `notches` is above 0 if the wheel turns away from the hand. Returns false to scroll.
    virtual bool wheelTurned(Point at, float notches) = 0;
};

// Sends the event to the first scroll view that would get a touch there and can use the wheel. Nodes that
// keep touches from what is behind them also stop the wheel.
void turnWheel(Point at, float notches);
// Zooms a view, up to `maxScale`. What is under the pointer stays there, as far as the view's limits allow.
void zoomByWheel(ScrollView& view, Point at, float notches, float maxScale);

}  // namespace engine
