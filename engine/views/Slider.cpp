#include "engine/views/Slider.h"

#include <algorithm>

namespace engine {

Slider* Slider::create(const std::string& track, const std::string& covered, const std::string& thumb) {
    auto* slider = autoreleased(new Slider);
    Sprite* ground = Sprite::create(track);
    slider->setContentSize(ground->getContentSize());
    slider->m_covered = Sprite::create(covered);
    slider->m_thumb = Sprite::create(thumb);
    for (Sprite* picture : {ground, slider->m_covered}) picture->setAnchor({0, 0});
    for (Sprite* picture : {ground, slider->m_covered, slider->m_thumb}) slider->addChild(picture);
    slider->setValue(0);
    return slider;
}

void Slider::setRange(float least, float most) {
    m_least = least;
    m_most = std::max(least, most);
    setValue(m_value);
}

void Slider::setValue(float value) {
    m_value = std::clamp(value, m_least, m_most);
    const Size size = getContentSize();
    const float x = m_most > m_least ? size.width * (m_value - m_least) / (m_most - m_least) : 0;
    m_covered->setTextureRect(0, 0, x, size.height);
    m_thumb->setPosition(x, size.height / 2);
    m_changed(this);
}

void Slider::onEnter() {
    Node::onEnter();
    TouchDispatcher::add(this, 0, true);
}

void Slider::onExit() {
    TouchDispatcher::remove(this);
    Node::onExit();
}

bool Slider::touchBegan(Touch* touch) {
    const Size size = getContentSize(), thumb = m_thumb->getContentSize();
    // The thumb may extend beyond the track on all sides.
    const Rect reach{-thumb.width / 2, (size.height - thumb.height) / 2, size.width + thumb.width,
                     std::max(size.height, thumb.height)};
    if (!reach.contains(toLocal(touch->getLocation()))) return false;
    touchMoved(touch);
    return true;
}

void Slider::touchMoved(Touch* touch) {
    if (const float width = getContentSize().width; width > 0)
        setValue(m_least + (m_most - m_least) * toLocal(touch->getLocation()).x / width);
}

}  // namespace engine
