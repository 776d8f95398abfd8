#include "engine/views/Button.h"

#include "engine/actions/Actions.h"

namespace engine {

namespace {
constexpr int zoomTag = 0x7a6f;  // only the action that changes the size of a pressed button has it
constexpr float pressedScale = 1.1f, zoomSeconds = 0.05f;
constexpr bool swallowsTouches = true;
}  // namespace

Button* Button::create(const std::string& title, const std::string& font, float size) {
    auto* button = autoreleased(new Button);
    button->setAnchor({0.5f, 0.5f});
    button->m_label = Label::create(title, font, size);
    button->addChild(button->m_label, 1);
    button->m_looks[Normal] = {.title = title, .color = Color3{}, .size = size};
    button->show(Normal);
    return button;
}

void Button::setTitle(const std::string& title, int state) {
    m_looks[state].title = title;
    show(m_state);
}

std::string Button::getTitle() { return m_label->getText(); }

void Button::setTitleColor(Color3 color, int state) {
    m_looks[state].color = color;
    show(m_state);
}

void Button::setTitleSize(float size, int state) {
    m_looks[state].size = size;
    show(m_state);
}

void Button::setPicture(NineSlice* picture, int state) {
    m_looks[state].picture = picture;
    show(m_state);
}

void Button::setPreferredSize(Size size) {
    m_preferred = size;
    layOut();
}

void Button::setTouchPriority(int priority) {
    m_priority = priority;
    if (isEntered()) TouchDispatcher::add(this, priority, swallowsTouches);
}

void Button::setEnabled(bool enabled) { show(enabled ? m_resting : Disabled); }

void Button::setSelected(bool selected) {
    m_resting = selected ? Selected : Normal;
    if (isEnabled()) show(m_resting);
}

void Button::show(State state) {
    m_state = state;
    const Look &look = m_looks[state], &normal = m_looks[Normal];
    m_label->setText(look.title ? *look.title : normal.title.value_or(""));
    m_label->setColor(look.color ? *look.color : normal.color.value_or(Color3{}));
    m_label->setFontSize(look.size > 0 ? look.size : normal.size);
    NineSlice* picture = look.picture ? look.picture.get() : normal.picture.get();
    if (picture != m_picture) {
        if (m_picture) m_picture->remove();
        m_picture = picture;
        if (picture) addChild(picture, 0);
    }
    layOut();
}

void Button::layOut() {
    Size size = m_label->getContentSize();
    if (m_picture) {
        Size own = m_picture->getContentSize();
        size = {std::max(size.width, own.width), std::max(size.height, own.height)};
    }
    if (m_preferred.width > 0) size.width = m_preferred.width;
    if (m_preferred.height > 0) size.height = m_preferred.height;
    setContentSize(size);
    m_label->setPosition(size.width / 2, size.height / 2);
    if (!m_picture) return;
    m_picture->setContentSize(size);
    m_picture->setPosition(size.width / 2, size.height / 2);
}

void Button::onEnter() {
    Node::onEnter();
    TouchDispatcher::add(this, m_priority, swallowsTouches);
}

void Button::onExit() {
    TouchDispatcher::remove(this);
    if (m_state == Highlighted) show(m_resting);
    if (m_zoomed || findAction(zoomTag)) {
        stopActions(zoomTag);
        setScale(m_ownScale.x, m_ownScale.y);
        m_zoomed = false;
    }
    Node::onExit();
}

bool Button::isInside(Touch* touch) const {
    return Rect({}, getContentSize()).contains(toLocal(touch->getLocation()));
}

bool Button::touchBegan(Touch* touch) {
    if (!isEnabled() || !isInside(touch)) return false;
    show(Highlighted);
    zoom(true);
    m_touchDown(this);
    return true;
}

void Button::touchMoved(Touch* touch) {
    if (isEnabled()) show(isInside(touch) ? Highlighted : m_resting);
}

void Button::touchEnded(Touch* touch) {
    const bool inside = isInside(touch);  // before the button shrinks
    letGo();
    if (inside && isEnabled()) m_touchUpInside(this);
}

void Button::touchCancelled(Touch*) { letGo(); }

void Button::letGo() {
    if (isEnabled()) show(m_resting);
    zoom(false);
}

void Button::zoom(bool pressed) {
    if (pressed == m_zoomed || (pressed && !m_pressZoom)) return;
    // If the button is pressed again while it returns to its size, `m_ownScale` is already set.
    if (pressed && !findAction(zoomTag)) m_ownScale = {getScaleX(), getScaleY()};
    m_zoomed = pressed;
    const Point scale = m_ownScale * (pressed ? pressedScale : 1);
    stopActions(zoomTag);
    run(ScaleTo::create(zoomSeconds, scale.x, scale.y))->setTag(zoomTag);
}

}  // namespace engine
