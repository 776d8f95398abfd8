// A node with colour, opacity and blending: what sprites, labels and nine-slices share.
#pragma once

#include "engine/render/Carriers.h"
#include "engine/render/Renderer.h"
#include "engine/scene/Node.h"

namespace engine {

class TintedNode : public Node, public ColorCarrier, public BlendCarrier {
public:
    void setColor(Color3 color) override;
    Color3 getColor() const override { return m_color; }
    Color3 getDisplayedColor() const override { return m_shownColor; }
    void setCascadeColorEnabled(bool cascade) override;
    bool isCascadeColorEnabled() const override { return m_cascadeColor; }
    void updateDisplayedColor(Color3 parent) override;

    void setOpacity(uint8_t opacity) override;
    uint8_t getOpacity() const override { return m_opacity; }
    uint8_t getDisplayedOpacity() const override { return m_shownOpacity; }
    void setCascadeOpacityEnabled(bool cascade) override;
    bool isCascadeOpacityEnabled() const override { return m_cascadeOpacity; }
    void updateDisplayedOpacity(uint8_t parent) override;

    void setOpacityModifyRGB(bool modify) override { m_modifyRGB = modify; }
    bool isOpacityModifyRGB() const override { return m_modifyRGB; }

    void setBlend(int source, int destination) override { m_blend = {source, destination}; }
    Blend getBlend() const { return m_blend; }

    void addChild(Node* child, int z, int tag) override;
    using Node::addChild;

protected:
    Color4 vertexColor() const {
        if (m_modifyRGB && m_shownOpacity < 255) return multiplied();
        return {m_shownColor.r, m_shownColor.g, m_shownColor.b, m_shownOpacity};
    }
    // Called when the node gets another picture. `premultiplied`: whether its colours are multiplied by
    // alpha. If that has changed, sets the usual blending for it.
    void adoptAlpha(bool premultiplied);

private:
    Color4 multiplied() const;

    Color3 m_color, m_shownColor;
    uint8_t m_opacity = 255, m_shownOpacity = 255;
    bool m_cascadeColor = false, m_cascadeOpacity = false, m_modifyRGB = true;
    bool m_premultiplied = true;
    Blend m_blend;
};

}  // namespace engine
