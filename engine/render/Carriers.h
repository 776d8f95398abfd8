// Interfaces of nodes with colour, opacity or blending. They are found by dynamic_cast; plain nodes and
// layers have none of these interfaces.
#pragma once

#include <cstdint>

#include "engine/base/Color.h"

namespace engine {

// Colour and opacity apply to the node's own picture; the cascade switches pass them on to its children.
class ColorCarrier {
public:
    virtual ~ColorCarrier() = default;
    virtual void setColor(Color3 color) = 0;
    virtual Color3 getColor() const = 0;
    virtual Color3 getDisplayedColor() const = 0;
    virtual void setOpacity(uint8_t opacity) = 0;
    virtual uint8_t getOpacity() const = 0;
    virtual uint8_t getDisplayedOpacity() const = 0;
    // Whether the colour is multiplied by the opacity. Pictures need that if their pixels are multiplied by
    // alpha.
    virtual void setOpacityModifyRGB(bool on) = 0;
    virtual bool isOpacityModifyRGB() const = 0;
    virtual void setCascadeColorEnabled(bool on) = 0;
    virtual bool isCascadeColorEnabled() const = 0;
    // Computes the displayed colour from the parent's, which is white if the parent doesn't pass its own on.
    // `updateDisplayedOpacity` does the same with the opacity.
    virtual void updateDisplayedColor(Color3 parent) = 0;
    virtual void setCascadeOpacityEnabled(bool on) = 0;
    virtual bool isCascadeOpacityEnabled() const = 0;
    virtual void updateDisplayedOpacity(uint8_t parent) = 0;
};

// The parameters are OpenGL's blend factors: see `Blend` in Renderer.h.
class BlendCarrier {
public:
    virtual ~BlendCarrier() = default;
    virtual void setBlend(int source, int destination) = 0;
};

}  // namespace engine
