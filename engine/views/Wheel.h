// A mouse's wheel: an event of its own, since no finger comes down and nothing may be pressed by it.
#pragma once

#include "engine/base/Geometry.h"

namespace engine {

class ScrollView;

// A scroll view that may do something else with it than to scroll.
class WheelDelegate {
public:
    virtual ~WheelDelegate() = default;
    // Notches are above 0 when it turns away from the hand. False scrolls.
    virtual bool wheelTurned(Point at, float notches) = 0;
};

// Whoever would be touched there first. What keeps fingers from things behind it keeps the wheel, too.
void turnWheel(Point at, float notches);
// What lies under the pointer stays there.
void zoomByWheel(ScrollView& view, Point at, float notches, float most);

}  // namespace engine
