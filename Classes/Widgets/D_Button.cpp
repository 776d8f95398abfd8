#include "Classes/Widgets/D_Button.h"

#include "engine/views/Button.h"

using namespace engine;

using enum Button::State;

static constexpr Button::State statesWithPicture[] = {Normal, Highlighted, Disabled};

D_Button::D_Button(float width, float height, const std::string& caption) : D_Control(CtrlButton) {
    setContentSize({width, height});
    const float fontSize = height / 2;
    m_button = Button::create(caption, "Arial", fontSize);
    m_button->setAnchor({0, 0});
    m_button->setPreferredSize({width, height});
    m_button->onTouchDown(bind(this, &D_Button::down));
    m_button->onTouchUpInside(bind(this, &D_Button::upInside));
    addChild(m_button);
}

D_Button::~D_Button() = default;

void D_Button::down(Node*) {
    m_touchActive = true;
    _touchDownEvt();
}

void D_Button::upInside(Node*) {
    Ptr<D_Button> alive(this);  // keeps the button alive, since a handler may delete it
    _touchUpEvt();
    m_touchActive = false;
}

// The button inside takes touches with the priority of its control.
void D_Button::onEnter() {
    m_button->setTouchPriority(effectivePriority());
    D_Control::onEnter();
}

void D_Button::setPicture(int state, const std::string& file) {
    m_pictures[state] = file;
    Picture picture{ImgFile, file};
    picture.resolve();
    m_button->setPicture(makeNineSlice(picture), state);
}

void D_Button::SetImage(const std::string& file) {
    for (int state : statesWithPicture) setPicture(state, file);
}

void D_Button::SetNormalImg(const std::string& file) { setPicture(Normal, file); }
void D_Button::SetHighlightedImg(const std::string& file) { setPicture(Highlighted, file); }
void D_Button::SetDisabledImg(const std::string& file) { setPicture(Disabled, file); }

void D_Button::SetText(const std::string& text) {
    for (int state = 0; state < Button::States; ++state) m_button->setTitle(text, state);
}

std::string D_Button::GetText() const { return m_button->getTitle(); }

void D_Button::SetTextColor(Color3 color) {
    for (int state = 0; state < Button::States; ++state) m_button->setTitleColor(color, state);
}

void D_Button::SetFontSize(float size) {
    for (int state = 0; state < Button::States; ++state) m_button->setTitleSize(size, state);
}

void D_Button::SetZoomOnTouchDown(bool on) { m_button->setPressZoom(on); }
void D_Button::SetEnabled(bool enabled) { m_button->setEnabled(enabled); }

void D_Button::setVisible(bool visible) {
    m_button->setVisible(visible);
    D_Control::setVisible(visible);
}

D_Control* D_Button::Clone() {
    auto* copy = makeControl<D_Button>(getContentSize().width, getContentSize().height, GetText());
    for (int state : statesWithPicture)
        if (!m_pictures[state].empty()) copy->setPicture(state, m_pictures[state]);
    copy->AttributeClone(this);
    return copy;
}
