#include "Classes/Widgets/ScrollCanvas.h"

#include <cmath>

using namespace engine;

ScrollCanvas::ScrollCanvas(float width, float height, int type) : D_Canvas(width, height, type) {
    constexpr float wider = 10;  // pixels by which the view is wider than the control
    m_view = ScrollView::create({width + wider, height});
    m_view->setDirection(ScrollView::Down);
    m_view->setTouchEnabled(false);  // `onEnter` registers it, with the priority of this control
    m_view->setBounce(false);
    addChild(m_view);
}

ScrollCanvas::~ScrollCanvas() = default;

void ScrollCanvas::showTop(Size content, bool scrollable) {
    Size view = m_view->getViewSize();
    if (content.width > view.width) {
        view.width = std::ceil(content.width);
        m_view->setViewSize(view);
    }
    m_scrollable = scrollable;
    m_view->setBounce(true);  // else the view would limit the offset
    m_view->setContentSize({view.width, content.height});
    m_view->setContentOffset({0, view.height - content.height});
    m_view->setBounce(scrollable);
}

void ScrollCanvas::ScrollStep(bool forward) {
    if (!m_scrollable) return;
    // Without bounce the view keeps the new place inside the content.
    m_view->setBounce(false);
    Point offset = m_view->getContentOffset();
    offset.y += forward ? getContentSize().height : -getContentSize().height;
    m_view->setContentOffset(offset);
    m_view->setBounce(true);
}

// A hidden view leaves the scene, as the controls of a hidden canvas do.
void ScrollCanvas::setVisible(bool visible) {
    if (visible == isVisible()) return;
    m_view->setVisible(visible);
    if (visible)
        addChild(m_view);
    else
        removeChild(m_view, false);
    D_Canvas::setVisible(visible);
}

void ScrollCanvas::onEnter() {
    D_Canvas::onEnter();
    constexpr bool swallows = false;  // controls inside the view can be tapped
    TouchDispatcher::add(m_view.get(), effectivePriority(), swallows);
}

void ScrollCanvas::onExit() {
    TouchDispatcher::remove(m_view.get());
    D_Canvas::onExit();
}
