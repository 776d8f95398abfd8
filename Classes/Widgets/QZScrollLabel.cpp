#include "Classes/Widgets/QZScrollLabel.h"

#include <algorithm>

using namespace engine;

QZScrollLabel* QZScrollLabel::create(D_Label* label) {
    if (!label) return nullptr;
    Size size = label->getContentSize();
    auto* scroll = autoreleased(new QZScrollLabel(size.width, size.height));
    scroll->m_label = static_cast<D_Label*>(label->Clone());
    scroll->m_label->setPosition(0, 0);
    scroll->m_label->setVisible(true);
    scroll->m_label->SetCanvas(scroll);
    scroll->m_isInMiddle = label->GetVerticalAlignment() == AlignMiddle;
    scroll->m_view->getContainer()->addChild(scroll->m_label);
    return scroll;
}

QZScrollLabel::~QZScrollLabel() = default;

void QZScrollLabel::follow(const D_Label& label) {
    setPosition(label.getPosition());
    m_label->SetHorizontalAlignment(label.GetHorizontalAlignment());
}

bool QZScrollLabel::SetText(const std::string& text, bool force) {
    m_label->SetText(text, force);
    const Size size = m_label->getFontContentSize();
    const float excess = size.height - getContentSize().height;  // below 0: the text is shorter than the area
    showTop(size, excess > 0);
    // The label is placed so that its text begins at the top of the content. If the layout centres the
    // label's text vertically, a short text is moved down to the middle.
    const float lower = m_isInMiddle ? std::max(-excess, 0.f) / 2 : 0;
    m_label->SetVerticalAlignment(AlignTop);
    m_label->setPosition(0, excess - lower);
    return excess > 0;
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
