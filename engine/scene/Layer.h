// A node that can take touches, at first as large as the window.
#pragma once

#include "engine/scene/Node.h"
#include "engine/scene/Touch.h"

namespace engine {

class Layer : public Node, public TouchDelegate {
public:
    static Layer* create() { return autoreleased(new Layer); }
    Layer();

    // An enabled layer is registered with the dispatcher while it is in the scene. Its children aren't
    // affected.
    void setTouchEnabled(bool enabled);
    bool isTouchEnabled() const { return m_touchEnabled; }
    // Registers the layer for touches with priority 0; the layers behind it get its touches, too. Layers with
    // other priorities override this.
    virtual void registerWithTouchDispatcher() { TouchDispatcher::add(this, 0, false); }
    bool touchBegan(Touch*) override { return false; }

    // Calls `didAccelerate` with the tilt of the device, from -1 to 1 on both axes, if it has a sensor.
    void setAccelerometerEnabled(bool enabled);
    virtual void didAccelerate(float /*x*/, float /*y*/) {}

    void onEnter() override;
    void onExit() override;

private:
    bool m_touchEnabled = false;
};

}  // namespace engine
