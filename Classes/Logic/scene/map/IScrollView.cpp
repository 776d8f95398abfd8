/*
 * Converts between window and map and moves the camera, by the rule that a window point is the map
 * point times the zoom plus the content offset. A `lookAt` that changes the zoom gradually records
 * its path in `m_move`; the base class runs the zoom, and `updateTweenAction` derives the offset
 * from it in each frame. A new finger, the wheel, `SotpScroll` or another zoom drops that path.
 */
#include "Classes/Logic/scene/map/IScrollView.h"

using engine::Point;

IScrollView::IScrollView(engine::Size window) {
    init(window);
    setBounce(false);
}

Point IScrollView::GetTouchePoint(Point window) const {
    return (window - getContentOffset()) * (1 / getZoomScale());
}

Point IScrollView::GetScenePoint(Point map) const { return map * getZoomScale() + getContentOffset(); }

Point IScrollView::middle() const {
    return GetTouchePoint({getViewSize().width / 2, getViewSize().height / 2});
}
Point IScrollView::offsetAt(Point map) const {
    return Point{getViewSize().width, getViewSize().height} * 0.5f - map * getZoomScale();
}

void IScrollView::lookAt(Point map, float zoom, float seconds) {
    stopScrolling();
    m_move.reset();
    if (seconds <= 0) setZoomScale(zoom);
    // After `setZoomScale`, the zoom can still differ from `zoom`, since it has limits. So `seconds` is
    // checked again.
    if (seconds <= 0 || zoom == getZoomScale()) return moveContentOffset(offsetAt(map), seconds);
    // The base class's `moveZoomScale` is called directly, as the override would drop `m_move`.
    // The two zooms differ here, which keeps `updateTweenAction` from dividing by zero.
    m_move = {middle(), map, getZoomScale(), zoom};
    ScrollView::moveZoomScale(zoom, seconds);
}

void IScrollView::lookAt(Point map, float seconds) {
    if (m_move) return lookAt(map, m_move->zoomTo, seconds);
    moveContentOffset(offsetAt(map), seconds);
}

void IScrollView::moveZoomScale(float scale, float seconds) {
    m_move.reset();
    ScrollView::moveZoomScale(scale, seconds);
}

void IScrollView::updateTweenAction(float zoom, const char* key) {
    ScrollView::updateTweenAction(zoom, key);
    if (!m_move) return;
    // Progress is measured by zoom, not by time: from 0.4 to 0.8, a zoom of 0.5 is a quarter of
    // the way. This also works for zooming out, where both differences are negative.
    const float part = (zoom - m_move->zoomFrom) / (m_move->zoomTo - m_move->zoomFrom);
    setContentOffset(offsetAt(m_move->from + (m_move->to - m_move->from) * part));
    if (part >= 1) m_move.reset();
}

void IScrollView::SotpScroll() {
    stopScrolling();
    m_move.reset();
    // Set only while a finger is down; otherwise the flag would stay and take the glide from a
    // later touch.
    m_endsWithoutFling = !touches_.empty();
}

bool IScrollView::isDraggedBy(const engine::Touch& finger) const {
    // How far a finger may move while it taps: a 64th of the view's width, but at least 5 units.
    const int reachOfTap = std::max(int(getViewSize().width / 64), 5);
    const engine::Size span = finger.getSpan();
    return int(span.width) > reachOfTap || int(span.height) > reachOfTap;
}

bool IScrollView::touchBegan(engine::Touch* touch) {
    if (!m_takesTouches || !isVisible() || !ScrollView::touchBegan(touch)) return false;
    m_move.reset();
    return true;
}

void IScrollView::touchEnded(engine::Touch* touch) {
    if (std::exchange(m_endsWithoutFling, false))
        ScrollView::touchCancelled(touch);
    else
        ScrollView::touchEnded(touch);
    constexpr float springSeconds = 0.5f;
    if (getZoomScale() > m_zoomLimit) moveZoomScale(m_zoomLimit, springSeconds);
}

bool IScrollView::wheelTurned(Point at, float notches) {
    if (!m_takesTouches) return true;  // true: the wheel doesn't scroll the map either
    m_move.reset();
    zoomByWheel(*this, at, notches, m_zoomLimit);
    return true;
}
