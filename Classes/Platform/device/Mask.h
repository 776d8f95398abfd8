// Darkens the game and takes every touch while a window of the device covers it.
#pragma once

#include "engine/scene/Layer.h"

class Mask : public engine::Node, public engine::TouchDelegate {
public:
    // Shows a mask on a layer, which gets no touches itself until the mask is removed.
    static engine::Ptr<Mask> show(engine::Layer* layer);

    void onEnter() override;
    void onExit() override;
    bool touchBegan(engine::Touch*) override { return true; }

private:
    Mask();

    engine::Weak<engine::Layer> m_layer;
    bool m_layerWasTouchable = false;
};
