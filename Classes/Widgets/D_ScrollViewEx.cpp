#include "Classes/Widgets/D_ScrollViewEx.h"

using namespace engine;

D_ScrollViewEx::D_ScrollViewEx(float width, float height) : ScrollCanvas(width, height, CtrlScrollViewEx) {
    m_inner = makeControl<D_Canvas>(width, height);
    m_inner->SetCanvas(this);
    m_view->setContainer(m_inner);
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
    m_inner->setContentSize(size);
    ReflashView();
}

void D_ScrollViewEx::SetBounceType(E_Bounce_Type type) {
    m_bounce = type;
    ReflashView();
}

void D_ScrollViewEx::ReflashView() {
    const Size content = m_inner->getContentSize();
    const bool isTaller = content.height > getViewSize().height;
    const bool isScrollable = m_bounce == BounceOn || (m_bounce == BounceAuto && isTaller);
    showTop(content, isScrollable);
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
    if (visible != isVisible()) m_inner->setVisible(visible);
    ScrollCanvas::setVisible(visible);
}
