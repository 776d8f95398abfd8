// Sprites of one texture, all drawn with the batch's blending in place of their own.
#pragma once

#include "engine/render/Sprite.h"

namespace engine {

class SpriteBatch : public Node, public BlendCarrier {
public:
    static SpriteBatch* create(const std::string& file, int capacity = 32);  // null when the file is missing

    // Can be called again with another file, which removes the children. The capacity is ignored. False when
    // the file is missing.
    bool init(const std::string& file, int capacity);
    Texture* getTexture() const { return m_texture; }

    void setBlend(int source, int destination) override { m_blend = {source, destination}; }
    Blend getBlend() const { return m_blend; }
    void drawTree(Renderer& renderer) override;

private:
    Ptr<Texture> m_texture;
    Blend m_blend;
};

}  // namespace engine
