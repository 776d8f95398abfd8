#include "engine/scene/Layer.h"

#include "engine/scene/Director.h"

namespace engine {

Layer::Layer() {
    setAnchor({0.5f, 0.5f});
    setPlacedByCorner(true);
    setContentSize(Director::winSize());
}

void Layer::setTouchEnabled(bool enabled) {
    if (m_touchEnabled == enabled) return;
    m_touchEnabled = enabled;
    if (!isEntered()) return;
    if (enabled)
        registerWithTouchDispatcher();
    else
        TouchDispatcher::remove(this);
}

void Layer::setAccelerometerEnabled(bool enabled) { Director::listenToTilt(this, enabled); }

void Layer::onEnter() {
    if (m_touchEnabled) registerWithTouchDispatcher();
    Node::onEnter();
}

void Layer::onExit() {
    TouchDispatcher::remove(this);
    Node::onExit();
}

}  // namespace engine
