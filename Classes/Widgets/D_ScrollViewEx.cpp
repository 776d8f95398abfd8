#include "Classes/Widgets/D_ScrollViewEx.h"

using namespace engine;

namespace {
constexpr float extraWidth = 10;
}

D_ScrollViewEx::D_ScrollViewEx(float width, float height) : D_Canvas(width, height, CtrlScrollViewEx) {
    m_inner = makeControl<D_Canvas>(width, height);
    m_inner->SetCanvas(this);
    m_view = autoreleased(new ScrollView);
    m_view->init({width + extraWidth, height}, m_inner);
    m_view->setDirection(1);
    m_view->setTouchEnabled(false);
    addChild(m_view);
    ReflashView();
}

D_ScrollViewEx::~D_ScrollViewEx() = default;

void D_ScrollViewEx::setViewSize(Size size) {
    m_view->setViewSize(size);
    ReflashView();
}

Size D_ScrollViewEx::getViewSize() const { return m_view->getViewSize(); }

void D_ScrollViewEx::setContentSize(Size size) {
    D_Canvas::setContentSize(size);
    if (!m_inner) return;
    m_inner->setContentSize(size);
    ReflashView();
}

void D_ScrollViewEx::SetBounceType(E_Bounce_Type type) {
    m_bounce = type;
    ReflashView();
}

void D_ScrollViewEx::ReflashView() {
    Size inner = m_inner->getContentSize(), view = m_view->getViewSize();
    if (inner.width > view.width) {
        view.width = std::ceil(inner.width);
        m_view->setViewSize(view);
    }
    m_scrollable = m_bounce == BounceAuto ? inner.height > view.height : m_bounce == BounceOn;
    m_view->setBounce(true);
    m_view->setContentSize({view.width, inner.height});
    m_view->setContentOffset({0, view.height - inner.height});
    m_view->setBounce(m_scrollable);
}

void D_ScrollViewEx::ScrollStep(bool down) {
    if (!m_scrollable) return;
    // Without bounce the view keeps the new place inside the content.
    m_view->setBounce(false);
    Point offset = m_view->getContentOffset();
    offset.y += down ? Height() : -Height();
    m_view->setContentOffset(offset);
    m_view->setBounce(true);
}

void D_ScrollViewEx::SetEnabled(bool enabled) {
    D_Canvas::SetEnabled(enabled);
    m_inner->SetEnabled(enabled);
}

void D_ScrollViewEx::SetShowTextured(bool on) {
    m_inner->SetShowTextured(on);
    D_Canvas::SetShowTextured(on);
}

void D_ScrollViewEx::releaseTexture() {
    D_Canvas::releaseTexture();
    m_inner->releaseTexture();
}

void D_ScrollViewEx::reloadTexture() {
    if (!mayHaveTextures()) return;
    D_Canvas::reloadTexture();
    m_inner->reloadTexture();
}

void D_ScrollViewEx::setVisible(bool visible) {
    if (visible == isVisible()) return;
    m_inner->setVisible(visible);
    m_view->setVisible(visible);
    if (visible)
        addChild(m_view);
    else
        removeChild(m_view, false);
    D_Canvas::setVisible(visible);
}

void D_ScrollViewEx::onEnter() {
    D_Canvas::onEnter();
    TouchDispatcher::add(m_view.get(), effectivePriority(), false);
}

void D_ScrollViewEx::onExit() {
    TouchDispatcher::remove(m_view.get());
    D_Canvas::onExit();
}
