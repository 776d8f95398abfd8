// A picture that other nodes are drawn into.
#pragma once

#include "engine/render/Sprite.h"

namespace engine {

class Image;
// Copies the picture in a frame buffer. Frame buffer 0 is the surface.
Image* copyFrameBuffer(unsigned frameBuffer, int width, int height);

// The node's position is the picture's centre. The picture may be lost with the surface.
class RenderTexture : public TintedNode {
public:
    static RenderTexture* create(int width, int height);
    ~RenderTexture() override;

    void clear(float r, float g, float b, float a);  // each from 0 to 1
    // Draws a node, which needn't be in the tree, into the picture. Its position is relative to the picture's
    // bottom left. Its own blending applies: with `Zero` and `OneMinusSourceAlpha`, it erases.
    void draw(Node* node);
    void draw(Renderer& renderer) override;
    Texture* getTexture() const { return m_texture; }
    bool saveJpg(const std::string& path);

private:
    bool prepareBuffers();  // makes the buffers anew for each surface; false without a surface
    Size pictureSize() const;
    Ptr<Texture> m_texture;
    unsigned m_frameBuffer = 0, m_stencilBuffer = 0;
    int m_surface = 0;  // the surface that both buffers belong to
};

}  // namespace engine
