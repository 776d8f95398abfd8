#include "engine/views/Wheel.h"

#include <cmath>

#include "engine/scene/Touch.h"
#include "engine/views/ScrollView.h"

namespace engine {

namespace {

// Scrolls down or up, or else along a row of cards. False if all content is visible.
bool scroll(ScrollView& view, float notches) {
    const Point low = view.minOffset(), high = view.maxOffset(), from = view.getContentOffset();
    constexpr float part = 0.2f;  // of the view, for each notch
    const Size seen = view.getViewSize();
    if (low.y < high.y)
        view.setContentOffset(view.inRange(from - Point{0, notches * part * seen.height}));
    else if (low.x < high.x)
        view.setContentOffset(view.inRange(from + Point{notches * part * seen.width, 0}));
    else
        return false;
    return true;
}

}  // namespace

void turnWheel(Point at, float notches) {
    askInTouchOrder([&](Node& node, bool swallows) {
        auto* view = dynamic_cast<ScrollView*>(&node);
        if (!view) return swallows && Rect({}, node.getContentSize()).contains(node.toLocal(at));
        if (!view->viewInWorld().contains(at)) return false;
        auto* delegate = dynamic_cast<WheelDelegate*>(view);
        return (delegate && delegate->wheelTurned(at, notches)) || scroll(*view, notches);
    });
}

void zoomByWheel(ScrollView& view, Point at, float notches, float maxScale) {
    constexpr float zoomOfNotch = 1.15f;
    view.stopScrolling();
    const Point held = view.getContainer()->toLocal(at);
    view.setZoomScale(std::min(view.getZoomScale() * std::pow(zoomOfNotch, notches), maxScale));
    const Point moved = view.toLocal(view.getContainer()->toWorld(held)) - view.toLocal(at);
    view.setContentOffset(view.inRange(view.getContentOffset() - moved));
}

}  // namespace engine
