#include "engine/render/ProgressTimer.h"

#include <numbers>

namespace engine {

ProgressTimer* ProgressTimer::create(Sprite* sprite) {
    auto* timer = autoreleased(new ProgressTimer);
    timer->m_sprite = sprite;
    timer->setContentSize(sprite->getContentSize());
    timer->setColor(sprite->getColor());
    timer->setOpacity(sprite->getOpacity());
    timer->setOpacityModifyRGB(sprite->isOpacityModifyRGB());
    timer->setBlend(sprite->getBlend().source, sprite->getBlend().destination);
    return timer;
}

void ProgressTimer::draw(Renderer& renderer) {
    const Rect& box = m_sprite->pictureBox();
    if (!m_sprite->getTexture() || !(m_percent > 0) || box.size.width <= 0 || !getDisplayedOpacity()) return;

    // The shown part is a fan around the centre: from the top, over the corners that the hand has passed, to
    // the hand. Positions are parts of the box, y up. `edge` returns where the hand meets the box's edge
    // after a part of its turn.
    auto edge = [](float turn) {
        float angle = turn * 2 * std::numbers::pi_v<float>;
        float x = std::sin(angle), y = std::cos(angle);
        float reach = 0.5f / std::max(std::abs(x), std::abs(y));
        return Point{0.5f + x * reach, 0.5f + y * reach};
    };
    Point fan[6];  // the start, up to four corners, and the hand
    int count = 0;
    fan[count++] = edge(0);
    for (float corner : {0.125f, 0.375f, 0.625f, 0.875f})
        if (corner < m_percent / 100) fan[count++] = edge(corner);
    fan[count++] = edge(m_percent / 100);

    Vertex* v = renderer.quads(m_sprite->getTexture(), getBlend(), m_sprite->getShader(), count - 1);
    if (!v) return;
    Color4 color = vertexColor();
    auto put = [&](Point p) {
        if (m_reverse) p.x = 1 - p.x;
        Point at = drawTransform().apply(box.origin + Point{p.x * box.size.width, p.y * box.size.height});
        Point place = m_sprite->textureCorner(p.x, p.y);
        *v++ = {at.x, at.y, place.x, place.y, color};
    };
    for (int i = 0; i + 1 < count; ++i) {
        put({0.5f, 0.5f});
        put(fan[i]);
        put(fan[i + 1]);
        put(fan[i + 1]);  // a triangle, drawn as a quad
    }
}

}  // namespace engine
