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

void IScrollView::SotpScroll() {
    stopScrolling();
    m_endsWithoutFling = !touches_.empty();
}

bool IScrollView::touchBegan(engine::Touch* touch) {
    return m_takesTouches && isVisible() && ScrollView::touchBegan(touch);
}

void IScrollView::touchEnded(engine::Touch* touch) {
    if (std::exchange(m_endsWithoutFling, false))
        ScrollView::touchCancelled(touch);
    else
        ScrollView::touchEnded(touch);
    constexpr float springSeconds = 0.5f;
    if (getZoomScale() > m_zoomLimit) moveZoomScale(m_zoomLimit, springSeconds);
}
