// Darkens the game and takes every touch while a window of the device lies over it.
#pragma once

#include "engine/scene/Layer.h"

class Mask : public engine::Node, public engine::TouchDelegate {
public:
    // On a layer whose own touches rest until the mask is removed.
    static engine::Ptr<Mask> show(engine::Layer* layer);

    void onEnter() override;
    void onExit() override;
    bool touchBegan(engine::Touch*) override { return true; }

private:
    Mask();

    engine::Weak<engine::Layer> m_layer;
    bool m_layerWasTouchable = false;
};
