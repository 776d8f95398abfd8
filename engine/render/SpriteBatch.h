// Sprites of one texture, all blended alike.
#pragma once

#include "engine/render/Sprite.h"

namespace engine {

class SpriteBatch : public Node, public BlendCarrier {
public:
    static SpriteBatch* create(const std::string& file, int capacity = 32);

    // Can be called again with another file, which removes the children. The capacity is ignored.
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
