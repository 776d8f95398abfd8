#include "Classes/Logic/scene/node/Outline.h"

#include "engine/scene/Director.h"

using namespace engine;

namespace {

// The picture, moved by the line's width to all sides: what it covers then is the line, and the picture itself.
class Widened : public Node {
public:
    explicit Widened(const Sprite& picture) : m_picture(picture) {}

    void draw(Renderer& renderer) override {
        constexpr Point ways[] = {{1, 0},  {0.7f, 0.7f},   {0, 1},  {-0.7f, 0.7f},
                                  {-1, 0}, {-0.7f, -0.7f}, {0, -1}, {0.7f, -0.7f}};
        constexpr float widthOf720 = 2;  // pixels
        const float width = widthOf720 * Director::winSize().height / 720;
        Vertex* corners = renderer.quads(m_picture.getTexture(), {}, Shader::Normal, int(std::size(ways)));
        if (!corners) return;
        const Transform& place = m_picture.drawTransform();
        const Rect& box = m_picture.pictureBox();
        for (const Point way : ways)
            for (int i = 0; i < 4; ++i) {
                const float x = float(i % 2), y = float(i / 2);
                const Point at =
                    place.apply(box.origin + Point{x * box.size.width, y * box.size.height}) + way * width;
                const Point part = m_picture.textureCorner(x, y);
                *corners++ = {at.x, at.y, part.x, part.y, {255, 255, 255, 255}};
            }
    }

private:
    const Sprite& m_picture;
};

}  // namespace

void Outline::draw(Renderer& renderer) {
    const auto& picture = *static_cast<const Sprite*>(getParent());
    if (!picture.getTexture() || picture.getDisplayedOpacity() < 255) return;
    constexpr float thin = 0.5f;
    Widened shape(picture);
    renderer.drawMasked(&shape, {}, thin, false, [&] {
        const Rect around = picture.drawTransform().apply(picture.pictureBox());
        constexpr float margin = 8;
        Vertex* corners = renderer.quads(renderer.white(), {}, Shader::Normal, 1);
        for (int i = 0; corners && i < 4; ++i)
            corners[i] = {i % 2 ? around.maxX() + margin : around.minX() - margin,
                          i / 2 ? around.maxY() + margin : around.minY() - margin,
                          0.5f,
                          0.5f,
                          {m_color.r, m_color.g, m_color.b, 255}};
    });
}
