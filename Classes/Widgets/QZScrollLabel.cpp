#include "Classes/Widgets/QZScrollLabel.h"

using namespace engine;

namespace {
constexpr float extraWidth = 10;
}

QZScrollLabel* QZScrollLabel::create(D_Label* label) {
    if (!label) return nullptr;
    Size size = label->getContentSize();
    auto* scroll = autoreleased(new QZScrollLabel(size.width, size.height));
    scroll->m_label = static_cast<D_Label*>(label->Clone());
    scroll->m_label->setPosition(0, 0);
    scroll->m_label->setVisible(true);
    scroll->m_label->SetCanvas(scroll);
    scroll->m_view = autoreleased(new ScrollView);
    scroll->m_view->init({size.width + extraWidth, size.height});
    scroll->m_view->setDirection(1);
    scroll->m_view->setTouchEnabled(false);
    scroll->m_view->setBounce(false);
    scroll->addChild(scroll->m_view);
    scroll->m_view->addChild(scroll->m_label);
    return scroll;
}

QZScrollLabel::~QZScrollLabel() = default;

bool QZScrollLabel::SetText(const std::string& text, bool force) {
    m_label->SetText(text, force);
    Size size = m_label->getFontContentSize();
    Size view = m_view->getViewSize();
    if (size.width > view.width) {
        view.width = std::ceil(size.width);
        m_view->setViewSize(view);
    }
    float over = size.height - getContentSize().height;
    m_scrollable = over > 0;
    m_view->setBounce(true);
    m_view->setContentSize({view.width, size.height});
    // The label draws at the top of its own box, which ends where the content does.
    m_label->SetVerticalAlignment(AlignTop);
    m_label->setPosition(0, over);
    m_view->setContentOffset({0, -over});
    m_view->setBounce(m_scrollable);
    return m_scrollable;
}

void QZScrollLabel::ScrollStep(bool forward) {
    if (!m_scrollable) return;
    // Without bounce the view keeps the new place inside the text.
    m_view->setBounce(false);
    Point offset = m_view->getContentOffset();
    offset.y += forward ? getContentSize().height : -getContentSize().height;
    m_view->setContentOffset(offset);
    m_view->setBounce(true);
}

void QZScrollLabel::ReflashFont() { m_label->ReflashFont(); }

void QZScrollLabel::releaseTexture() {
    D_Canvas::releaseTexture();
    m_label->releaseTexture();
}

void QZScrollLabel::reloadTexture() {
    if (!mayHaveTextures()) return;
    D_Canvas::reloadTexture();
    m_label->reloadTexture();
}

void QZScrollLabel::setVisible(bool visible) {
    if (visible == isVisible()) return;
    m_view->setVisible(visible);
    if (visible)
        addChild(m_view);
    else
        removeChild(m_view, false);
    D_Canvas::setVisible(visible);
}

void QZScrollLabel::onEnter() {
    D_Canvas::onEnter();
    TouchDispatcher::add(m_view.get(), effectivePriority(), false);
}

void QZScrollLabel::onExit() {
    TouchDispatcher::remove(m_view.get());
    D_Canvas::onExit();
}
