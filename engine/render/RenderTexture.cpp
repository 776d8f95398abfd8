#include "engine/render/RenderTexture.h"

#include <GLES2/gl2.h>

namespace engine {

RenderTexture* RenderTexture::create(int width, int height) {
    auto* target = autoreleased(new RenderTexture);
    Image* blank = Image::create(width, height, 4);
    blank->premultiply();  // as everything that will be drawn into it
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
    node->placeAnew();
}

void RenderTexture::draw(Renderer& renderer) {
    Vertex* v = renderer.quads(m_texture, getBlend(), Shader::Normal, 1);
    if (!v) return;
    float x = float(m_texture->getWidth()) / 2, y = float(m_texture->getHeight()) / 2;
    Color4 color = vertexColor();
    for (int i = 0; i < 4; ++i) {
        bool right = i % 2, up = i / 2;
        Point at = drawTransform().apply(Point{right ? x : -x, up ? y : -y});
        *v++ = {at.x, at.y, float(right), float(up), color};  // the chip's first row is the lowest
    }
}

}  // namespace engine
