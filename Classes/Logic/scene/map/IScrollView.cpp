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
    m_way.reset();
    if (seconds <= 0) setZoomScale(zoom);
    // `seconds` is checked, too, since limits may have changed the zoom.
    if (seconds <= 0 || zoom == getZoomScale()) return moveContentOffset(offsetAt(map), seconds);
    m_way = {middle(), map, getZoomScale(), zoom};
    ScrollView::moveZoomScale(zoom, seconds);
}

void IScrollView::lookAt(Point map, float seconds) {
    if (m_way) return lookAt(map, m_way->zoomTo, seconds);
    moveContentOffset(offsetAt(map), seconds);
}

void IScrollView::moveZoomScale(float scale, float seconds) {
    m_way.reset();
    ScrollView::moveZoomScale(scale, seconds);
}

void IScrollView::updateTweenAction(float zoom, const char* key) {
    ScrollView::updateTweenAction(zoom, key);
    if (!m_way) return;
    const float part = (zoom - m_way->zoomFrom) / (m_way->zoomTo - m_way->zoomFrom);
    setContentOffset(offsetAt(m_way->from + (m_way->to - m_way->from) * part));
    if (part >= 1) m_way.reset();
}

void IScrollView::SotpScroll() {
    stopScrolling();
    m_way.reset();
    m_endsWithoutFling = !touches_.empty();
}

bool IScrollView::isDraggedBy(const engine::Touch& finger) const {
    const int reachOfTap = std::max(int(getViewSize().width / 64), 5);
    const engine::Size span = finger.getSpan();
    return int(span.width) > reachOfTap || int(span.height) > reachOfTap;
}

bool IScrollView::touchBegan(engine::Touch* touch) {
    if (!m_takesTouches || !isVisible() || !ScrollView::touchBegan(touch)) return false;
    m_way.reset();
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
    if (!m_takesTouches) return true;  // the wheel does nothing
    m_way.reset();
    zoomByWheel(*this, at, notches, m_zoomLimit);
    return true;
}
