// A picture that other nodes are drawn into.
#pragma once

#include "engine/render/Sprite.h"

namespace engine {

class Image;
// What is drawn there.
Image* readPicture(unsigned frameBuffer, int width, int height);

// Its position is the picture's centre. What it holds may be lost with the surface.
class RenderTexture : public TintedNode {
public:
    static RenderTexture* create(int width, int height);
    ~RenderTexture() override;

    void clear(float r, float g, float b, float a);
    // Outside the tree; coordinates count from the picture's bottom left. The node's own blending holds:
    // (0, 771) erases.
    void draw(Node* node);
    void draw(Renderer& renderer) override;
    Texture* getTexture() const { return m_texture; }
    bool saveJpg(const std::string& path);

private:
    bool ready();
    Ptr<Texture> m_texture;
    unsigned m_frameBuffer = 0, m_stencilBuffer = 0;
    int m_surface = 0;
};

}  // namespace engine
