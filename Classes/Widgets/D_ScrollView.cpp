#include "Classes/Widgets/D_ScrollView.h"

#include "engine/views/Wheel.h"

using namespace engine;

class D_ScrollView::View : public ScrollView, public WheelDelegate {
public:
    bool zooms = false;  // true after `SetMinScale`

    bool wheelTurned(Point at, float notches) override {
        constexpr float originalSize = 1;  // the greatest scale
        if (zooms) zoomByWheel(*this, at, notches, originalSize);
        return zooms;
    }
};

D_ScrollView::D_ScrollView(float width, float height) : D_Control(CtrlScrollView) {
    setContentSize({width, height});
    m_content = makeControl<D_Canvas>(width, height);
    m_view = autoreleased(new View);
    m_view->init({width, height}, m_content);
    m_view->setBounce(false);
    m_view->setTouchEnabled(false);  // `onEnter` registers it, with the priority of this control
    m_view->setContentSize({width, height});
    addChild(m_view);
}

D_ScrollView::~D_ScrollView() = default;

void D_ScrollView::setViewSize(Size size) {
    setContentSize(size);
    m_view->setViewSize(size);
}

void D_ScrollView::setViewContentSize(Size size) {
    m_content->setContentSize(size);
    m_view->setContentSize(size);
}

Size D_ScrollView::getViewContentSize() const { return m_view->getContentSize(); }

void D_ScrollView::SetMinScale(float scale) {
    m_view->setMinScale(scale);
    m_view->zooms = true;
}

void D_ScrollView::CameraMoveTo(Point point, float seconds) {
    const Size view = m_view->getViewSize();
    const float zoom = m_view->getZoomScale();
    const Point offset =
        m_view->inRange({-point.x * zoom + view.width / 2, -point.y * zoom + view.height / 2});
    if (seconds > 0)
        m_view->moveContentOffset(offset, seconds);
    else
        m_view->setContentOffset(offset);
}

void D_ScrollView::SetEnabled(bool enabled) {
    D_Control::SetEnabled(enabled);
    m_content->SetEnabled(enabled);
}

bool D_ScrollView::SetCanvas(D_Canvas* canvas) {
    return D_Control::SetCanvas(canvas) && m_content->SetCanvas(canvas);
}

void D_ScrollView::releaseTexture() {
    D_Control::releaseTexture();
    m_content->releaseTexture();
}

void D_ScrollView::reloadTexture() {
    D_Control::reloadTexture();
    m_content->reloadTexture();
}

void D_ScrollView::setVisible(bool visible) {
    m_content->setVisible(visible);
    D_Control::setVisible(visible);
}

void D_ScrollView::onEnter() {
    D_Control::onEnter();
    constexpr bool swallows = false;  // the controls inside get the touches, too
    TouchDispatcher::add(m_view.get(), effectivePriority(), swallows);
}

void D_ScrollView::onExit() {
    TouchDispatcher::remove(m_view.get());
    D_Control::onExit();
}
