#include "engine/render/RenderTexture.h"

#include <GLES2/gl2.h>
#include <SDL_image.h>

#include <algorithm>
#include <vector>

#include "engine/base/Log.h"
#include "engine/render/Image.h"

namespace engine {

RenderTexture* RenderTexture::create(int width, int height) {
    auto* target = autoreleased(new RenderTexture);
    Image* blank = Image::create(width, height, 4);
    blank->premultiply();  // since blending multiplies what is drawn into it by alpha
    target->m_texture = Texture::create(*blank);
    return target;
}

RenderTexture::~RenderTexture() {
    if (!m_frameBuffer || m_surface != Renderer::shared().surface()) return;
    glDeleteFramebuffers(1, &m_frameBuffer);
    glDeleteRenderbuffers(1, &m_stencilBuffer);
}

bool RenderTexture::ready() {
    int surface = Renderer::shared().surface();
    if (!surface || surface == m_surface) return surface;
    m_surface = surface;
    unsigned name = m_texture->name();
    GLint outer = 0;
    glGetIntegerv(GL_FRAMEBUFFER_BINDING, &outer);
    glGenFramebuffers(1, &m_frameBuffer);
    glBindFramebuffer(GL_FRAMEBUFFER, m_frameBuffer);
    glFramebufferTexture2D(GL_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, GL_TEXTURE_2D, name, 0);
    glGenRenderbuffers(1, &m_stencilBuffer);
    glBindRenderbuffer(GL_RENDERBUFFER, m_stencilBuffer);
    glRenderbufferStorage(GL_RENDERBUFFER, GL_STENCIL_INDEX8, m_texture->getWidth(), m_texture->getHeight());
    glFramebufferRenderbuffer(GL_FRAMEBUFFER, GL_STENCIL_ATTACHMENT, GL_RENDERBUFFER, m_stencilBuffer);
    glBindFramebuffer(GL_FRAMEBUFFER, unsigned(outer));
    return true;
}

void RenderTexture::clear(float r, float g, float b, float a) {
    if (!ready()) return;
    Renderer::shared().drawInto(m_frameBuffer, {float(m_texture->getWidth()), float(m_texture->getHeight())},
                                [=] {
                                    glClearColor(r, g, b, a);
                                    glClear(GL_COLOR_BUFFER_BIT | GL_STENCIL_BUFFER_BIT);
                                });
}

void RenderTexture::draw(Node* node) {
    if (!ready()) return;
    Renderer& renderer = Renderer::shared();
    renderer.drawInto(m_frameBuffer, {float(m_texture->getWidth()), float(m_texture->getHeight())},
                      [&] { node->visit(renderer, Transform{}, true); });
    node->markMoved();
}

Image* copyFrameBuffer(unsigned frameBuffer, int width, int height) {
    std::vector<uint8_t> rows(size_t(width) * height * 4);
    GLint outer = 0;
    glGetIntegerv(GL_FRAMEBUFFER_BINDING, &outer);
    glBindFramebuffer(GL_FRAMEBUFFER, frameBuffer);
    glReadPixels(0, 0, width, height, GL_RGBA, GL_UNSIGNED_BYTE, rows.data());
    glBindFramebuffer(GL_FRAMEBUFFER, unsigned(outer));
    Image* image = Image::create(width, height, 3);
    for (int y = 0; y < height; ++y)  // OpenGL's first row is the lowest
        for (int x = 0; x < width; ++x)
            std::copy_n(&rows[(size_t(height - 1 - y) * width + x) * 4], 3,
                        image->pixels() + (size_t(y) * width + x) * 3);
    return image;
}

bool RenderTexture::saveJpg(const std::string& path) {
    if (!ready()) return false;
    constexpr int quality = 88;
    const Image* image = copyFrameBuffer(m_frameBuffer, m_texture->getWidth(), m_texture->getHeight());
    SDL_Surface* surface = SDL_CreateRGBSurfaceWithFormatFrom(const_cast<uint8_t*>(image->pixels()),
                                                              image->getWidth(), image->getHeight(), 24,
                                                              int(image->rowBytes()), SDL_PIXELFORMAT_RGB24);
    const bool saved = surface && IMG_SaveJPG(surface, path.c_str(), quality) == 0;
    if (!saved) log("picture not written: %s", path.c_str());
    SDL_FreeSurface(surface);
    return saved;
}

void RenderTexture::draw(Renderer& renderer) {
    Vertex* v = renderer.quads(m_texture, getBlend(), Shader::Normal, 1);
    if (!v) return;
    float x = float(m_texture->getWidth()) / 2, y = float(m_texture->getHeight()) / 2;
    Color4 color = vertexColor();
    for (int i = 0; i < 4; ++i) {
        bool right = i % 2, up = i / 2;
        Point at = drawTransform().apply(Point{right ? x : -x, up ? y : -y});
        *v++ = {at.x, at.y, float(right), float(up), color};  // OpenGL's first row is the lowest
    }
}

}  // namespace engine
