#include "engine/render/RenderTexture.h"

#include <GLES2/gl2.h>
#include <SDL_image.h>

#include <algorithm>
#include <vector>

#include "engine/base/Log.h"
#include "engine/render/Image.h"

namespace engine {

namespace {
// Uses another frame buffer until the end of the scope.
class FrameBufferScope {
public:
    explicit FrameBufferScope(unsigned frameBuffer) {
        glGetIntegerv(GL_FRAMEBUFFER_BINDING, &m_outer);
        glBindFramebuffer(GL_FRAMEBUFFER, frameBuffer);
    }
    ~FrameBufferScope() { glBindFramebuffer(GL_FRAMEBUFFER, unsigned(m_outer)); }
    FrameBufferScope(const FrameBufferScope&) = delete;

private:
    GLint m_outer = 0;
};
}  // namespace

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

Size RenderTexture::pictureSize() const {
    return {float(m_texture->getWidth()), float(m_texture->getHeight())};
}

bool RenderTexture::prepareBuffers() {
    const int surface = Renderer::shared().surface();
    if (!surface) return false;
    if (surface == m_surface) return true;
    m_surface = surface;
    unsigned name = m_texture->name();
    glGenFramebuffers(1, &m_frameBuffer);
    const FrameBufferScope scope(m_frameBuffer);
    glFramebufferTexture2D(GL_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, GL_TEXTURE_2D, name, 0);
    glGenRenderbuffers(1, &m_stencilBuffer);
    glBindRenderbuffer(GL_RENDERBUFFER, m_stencilBuffer);
    glRenderbufferStorage(GL_RENDERBUFFER, GL_STENCIL_INDEX8, m_texture->getWidth(), m_texture->getHeight());
    glFramebufferRenderbuffer(GL_FRAMEBUFFER, GL_STENCIL_ATTACHMENT, GL_RENDERBUFFER, m_stencilBuffer);
    return true;
}

void RenderTexture::clear(float r, float g, float b, float a) {
    if (!prepareBuffers()) return;
    Renderer::shared().drawInto(m_frameBuffer, pictureSize(), [=] {
        glClearColor(r, g, b, a);
        glClear(GL_COLOR_BUFFER_BIT | GL_STENCIL_BUFFER_BIT);
    });
}

void RenderTexture::draw(Node* node) {
    if (!prepareBuffers()) return;
    Renderer& renderer = Renderer::shared();
    constexpr bool parentMoved = true;  // here, the picture takes the place of the node's parent
    renderer.drawInto(m_frameBuffer, pictureSize(), [&] { node->visit(renderer, Transform{}, parentMoved); });
    node->markMoved();
}

Image* copyFrameBuffer(unsigned frameBuffer, int width, int height) {
    constexpr int rgba = 4, rgb = 3;  // bytes of a pixel
    std::vector<uint8_t> rows(size_t(width) * height * rgba);
    {
        const FrameBufferScope scope(frameBuffer);
        glReadPixels(0, 0, width, height, GL_RGBA, GL_UNSIGNED_BYTE, rows.data());
    }
    Image* image = Image::create(width, height, rgb);
    for (int y = 0; y < height; ++y)  // OpenGL's first row is the lowest
        for (int x = 0; x < width; ++x)
            std::copy_n(&rows[(size_t(height - 1 - y) * width + x) * rgba], rgb,
                        image->pixels() + (size_t(y) * width + x) * rgb);
    return image;
}

bool RenderTexture::saveJpg(const std::string& path) {
    if (!prepareBuffers()) return false;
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
    const float x = pictureSize().width / 2, y = pictureSize().height / 2;
    Color4 color = vertexColor();
    for (int i = 0; i < 4; ++i) {
        bool right = i % 2, up = i / 2;
        Point at = drawTransform().apply(Point{right ? x : -x, up ? y : -y});
        *v++ = {at.x, at.y, float(right), float(up), color};  // OpenGL's first row is the lowest
    }
}

}  // namespace engine
