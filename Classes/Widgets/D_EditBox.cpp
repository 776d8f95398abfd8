#include "Classes/Widgets/D_EditBox.h"

#include "Classes/Widgets/D_Canvas.h"
#include "Classes/Widgets/D_Scale9Sprite.h"

using namespace engine;

D_EditBox::D_EditBox(float width, float height, float marginX, float marginY, float fontSize, bool password)
    : D_Control(CtrlEditBox), m_margin{marginX, marginY}, m_fontSize(fontSize) {
    setContentSize({width, height});
    m_field = autoreleased(new D_TextField(width - 2 * marginX, height - 2 * marginY, fontSize, password));
    m_field->setPosition(marginX, marginY);
    m_field->setFinished([this] { pressEnterButton(); });
    addChild(m_field);
}

D_EditBox::~D_EditBox() = default;

void D_EditBox::SetColor(Color3 color) { m_field->setColor(color); }
Color3 D_EditBox::GetColor() const { return m_field->getColor(); }

void D_EditBox::SetBackground(const std::string& file) {
    if (m_back) m_back->remove();
    Picture picture{ImgFile, file};
    picture.resolve();
    m_back = D_Scale9Sprite::create(picture);
    if (!m_back) return;
    m_back->setAnchor({0, 0});
    m_back->setContentSize(getContentSize());
    addChild(m_back, BackgroundZ);
}

// The field inside takes touches with the priority of its control, so that controls in front of it come
// first.
void D_EditBox::onEnter() {
    m_field->setTouchPriority(effectivePriority());
    D_Control::onEnter();
}

D_Control* D_EditBox::enterButton() const {
    if (m_enterButton.empty()) return nullptr;
    for (const D_Canvas* canvas = GetCanvas(); canvas; canvas = canvas->GetCanvas())
        if (D_Control* button = canvas->GetControl(m_enterButton)) return button;
    return nullptr;
}

// Presses the button as a finger would: not if it is disabled, hidden or covered.
void D_EditBox::pressEnterButton() {
    const D_Control* button = enterButton();
    if (!button || !button->isEntered()) return;
    const Point middle = button->toWorld({float(button->Width()) / 2, float(button->Height()) / 2});
    for (auto phase : {TouchDispatcher::Down, TouchDispatcher::Up})
        TouchDispatcher::dispatch(phase, LastTap::NoFinger, middle);
}

void D_EditBox::setVisible(bool visible) {
    m_field->setVisible(visible);
    if (m_back) m_back->setVisible(visible);
    D_Control::setVisible(visible);
}
