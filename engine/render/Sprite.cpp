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
    show(nullptr, {});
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
    show(texture, rect);
    return texture;
}

bool Sprite::initWithFrame(const std::string& name) {
    SpriteFrame* frame = SheetCache::frame(name);
    if (frame)
        setFrame(frame);
    else
        init();
    return frame;
}

void Sprite::setFrame(SpriteFrame* frame) {
    if (!frame) return;
    show(frame->getTexture(), frame->getRect(), frame->getOffset(), frame->getOriginalSize(),
         frame->isTurned());
}

void Sprite::setTextureRect(float left, float top, float width, float height) {
    show(m_texture, {left, top, width, height});
}

void Sprite::show(Texture* texture, Rect rect) { show(texture, rect, {}, rect.size, false); }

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
    trim();
}

void Sprite::trim() {
    if (!m_texture) return;
    const bool hasToDrawAll = m_turned || m_diamond;
    const Rect filled = hasToDrawAll ? m_rect : m_rect.intersection(m_texture->getFilledPart());
    const Point low{filled.minX() - m_rect.minX(), m_rect.maxY() - filled.maxY()};
    m_drawn = {m_box.origin + low, filled.size};
    m_drawnLow = textureCorner(low.x / m_rect.size.width, low.y / m_rect.size.height);
    m_drawnHigh = textureCorner((low.x + filled.size.width) / m_rect.size.width,
                                (low.y + filled.size.height) / m_rect.size.height);
}

void Sprite::setDiamond(bool on) {
    m_diamond = on;
    trim();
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
    if (!m_texture || m_drawn.size.width <= 0 || m_drawn.size.height <= 0 || color.a == 0) return;
    Vertex* v = renderer.quads(m_texture, getBlend(), m_shader, 1);
    if (!v) return;
    const Transform& t = drawTransform();
    const Point corner = t.apply(m_drawn.origin), low = m_drawnLow, high = m_drawnHigh;
    // From the corner, (rx, ry) leads along the lower edge, and (ux, uy) up the left one.
    float rx = t.a * m_drawn.size.width, ry = t.b * m_drawn.size.width;
    float ux = t.c * m_drawn.size.height, uy = t.d * m_drawn.size.height;
    if (m_diamond) {
        const Point middle = (low + high) * 0.5f;
        v[0] = {corner.x + ux / 2, corner.y + uy / 2, low.x, middle.y, color};
        v[1] = {corner.x + rx / 2, corner.y + ry / 2, middle.x, low.y, color};
        v[2] = {corner.x + rx / 2 + ux, corner.y + ry / 2 + uy, middle.x, high.y, color};
        v[3] = {corner.x + rx + ux / 2, corner.y + ry + uy / 2, high.x, middle.y, color};
        return;
    }
    v[0] = {corner.x, corner.y, low.x, low.y, color};
    v[1] = {corner.x + rx, corner.y + ry, m_turned ? low.x : high.x, m_turned ? high.y : low.y, color};
    v[2] = {corner.x + ux, corner.y + uy, m_turned ? high.x : low.x, m_turned ? low.y : high.y, color};
    v[3] = {corner.x + rx + ux, corner.y + ry + uy, high.x, high.y, color};
}

}  // namespace engine
