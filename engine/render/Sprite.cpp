#include "engine/render/Sprite.h"

#include "engine/render/SheetCache.h"

namespace engine {

SpriteFrame* SpriteFrame::create(Texture* texture, Rect rect, Point offset) {
    return create(texture, rect, offset, rect.size, false);
}

SpriteFrame* SpriteFrame::create(Texture* texture, Rect rect, Point offset, Size original, bool turned) {
    auto* frame = new SpriteFrame;
    frame->m_texture = texture;
    frame->m_rect = rect;
    frame->m_offset = offset;
    frame->m_original = original;
    frame->m_turned = turned;
    return autoreleased(frame);
}

namespace {
template <class Init>
Sprite* made(Init&& init) {
    Sprite* sprite = autoreleased(new Sprite);
    init(*sprite);
    return sprite;
}
}  // namespace

Sprite* Sprite::create() { return autoreleased(new Sprite); }
Sprite* Sprite::create(const std::string& file) {
    return made([&](Sprite& s) { s.init(file); });
}
Sprite* Sprite::create(const std::string& file, Rect rect) {
    return made([&](Sprite& s) { s.init(file, rect); });
}
Sprite* Sprite::create(Texture* texture) {
    return made([&](Sprite& s) { s.init(texture); });
}
Sprite* Sprite::create(Texture* texture, Rect rect) {
    return made([&](Sprite& s) { s.init(texture, rect); });
}
Sprite* Sprite::createWithFrame(const std::string& name) {
    return made([&](Sprite& s) { s.initWithFrame(name); });
}

Sprite::Sprite() { setAnchor({0.5f, 0.5f}); }

bool Sprite::init() {
    show(nullptr, {}, {}, {}, false);
    return true;
}

bool Sprite::init(const std::string& file) { return init(TextureCache::load(file)); }
bool Sprite::init(const std::string& file, Rect rect) { return init(TextureCache::load(file), rect); }

bool Sprite::init(Texture* texture) {
    return init(texture,
                texture ? Rect(0, 0, float(texture->getWidth()), float(texture->getHeight())) : Rect());
}

bool Sprite::init(Texture* texture, Rect rect) {
    if (!texture) rect = {};
    show(texture, rect, {}, rect.size, false);
    return texture;
}

bool Sprite::initWithFrame(const std::string& name) {
    SpriteFrame* frame = SheetCache::frame(name);
    if (!frame) return init(), false;
    setFrame(frame);
    return true;
}

void Sprite::setFrame(SpriteFrame* frame) {
    if (!frame) return;
    show(frame->getTexture(), frame->getRect(), frame->getOffset(), frame->getOriginalSize(),
         frame->isTurned());
}

void Sprite::setTextureRect(float left, float top, float width, float height) {
    show(m_texture, {left, top, width, height}, {}, {width, height}, false);
}

void Sprite::show(Texture* texture, Rect rect, Point offset, Size original, bool turned) {
    m_texture = texture;
    if (texture) adoptAlpha(texture->isPremultiplied());
    m_rect = rect;
    m_turned = turned;
    m_box = Rect((original.width - rect.size.width) / 2 + offset.x,
                 (original.height - rect.size.height) / 2 + offset.y, rect.size.width, rect.size.height);
    setContentSize(original);
    if (!texture) return;
    float width = float(texture->getWidth()), height = float(texture->getHeight());
    m_u0 = rect.minX() / width;
    m_v0 = rect.minY() / height;
    m_u1 = (rect.minX() + (turned ? rect.size.height : rect.size.width)) / width;
    m_v1 = (rect.minY() + (turned ? rect.size.width : rect.size.height)) / height;
}

Point Sprite::textureCorner(float x, float y) const {
    // Stored turned clockwise, the picture's upper edge runs down the right side.
    if (m_turned) return {m_u0 + (m_u1 - m_u0) * y, m_v0 + (m_v1 - m_v0) * x};
    return {m_u0 + (m_u1 - m_u0) * x, m_v1 + (m_v0 - m_v1) * y};
}

void Sprite::setShader(const std::string& key) {
    m_shader = key == "ShaderPositionTextureGray" ? Shader::Gray : Shader::Normal;
}

void Sprite::draw(Renderer& renderer) {
    Color4 color = vertexColor();
    if (!m_texture || m_box.size.width <= 0 || m_box.size.height <= 0 || color.a == 0) return;
    Vertex* v = renderer.quads(m_texture, getBlend(), m_shader, 1);
    if (!v) return;
    const Transform& t = drawTransform();
    Point corner = t.apply(m_box.origin);
    float rx = t.a * m_box.size.width, ry = t.b * m_box.size.width;
    float ux = t.c * m_box.size.height, uy = t.d * m_box.size.height;
    if (m_turned) {
        v[0] = {corner.x, corner.y, m_u0, m_v0, color};
        v[1] = {corner.x + rx, corner.y + ry, m_u0, m_v1, color};
        v[2] = {corner.x + ux, corner.y + uy, m_u1, m_v0, color};
        v[3] = {corner.x + rx + ux, corner.y + ry + uy, m_u1, m_v1, color};
        return;
    }
    v[0] = {corner.x, corner.y, m_u0, m_v1, color};
    v[1] = {corner.x + rx, corner.y + ry, m_u1, m_v1, color};
    v[2] = {corner.x + ux, corner.y + uy, m_u0, m_v0, color};
    v[3] = {corner.x + rx + ux, corner.y + ry + uy, m_u1, m_v0, color};
}

}  // namespace engine
