#include "Classes/Logic/scene/node/Outline.h"

#include <span>

#include "engine/scene/Director.h"

using namespace engine;

namespace {

constexpr Point Itself[] = {{0, 0}};
constexpr Point AllSides[] = {{1, 0},  {0.7f, 0.7f},   {0, 1},  {-0.7f, 0.7f},
                              {-1, 0}, {-0.7f, -0.7f}, {0, -1}, {0.7f, -0.7f}};

// Draws the picture once for each direction in `m_ways`, moved by the width of the line. Together they cover
// the picture and its outline.
class Moved : public Node {
public:
    Moved(const Sprite& picture, std::span<const Point> ways) : m_picture(picture), m_ways(ways) {}

    void draw(Renderer& renderer) override {
        constexpr float widthOf720 = 2;  // pixels
        const float width = widthOf720 * Director::winSize().height / 720;
        Vertex* corners = renderer.quads(m_picture.getTexture(), {}, Shader::Normal, int(m_ways.size()));
        if (!corners) return;
        const Transform& place = m_picture.drawTransform();
        const Rect& box = m_picture.pictureBox();
        for (const Point way : m_ways)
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
    const std::span<const Point> m_ways;
};

// Arguments of `drawMasked`.
constexpr float Thin = 0.5f;
constexpr bool Within = false, Outside = true;

void fill(Renderer& renderer, const Sprite& picture, Color4 color) {
    const Rect around = picture.drawTransform().apply(picture.pictureBox());
    constexpr float margin = 8;
    Vertex* corners = renderer.quads(renderer.white(), {}, Shader::Normal, 1);
    for (int i = 0; corners && i < 4; ++i)
        corners[i] = {i % 2 ? around.maxX() + margin : around.minX() - margin,
                      i / 2 ? around.maxY() + margin : around.minY() - margin, 0.5f, 0.5f, color};
}

// Fills the outline and all inside it.
void drawWhole(Renderer& renderer, const Sprite& picture, Color3 color) {
    Moved shape(picture, AllSides);
    renderer.drawMasked(&shape, {}, Thin, Within, [&] {
        fill(renderer, picture, {color.r, color.g, color.b, 255});
    });
}

bool isSolid(const Sprite& picture) { return picture.getTexture() && picture.getDisplayedOpacity() == 255; }

}  // namespace

class Outline::Over : public LateNode {
public:
    Over(Color3 color, Color3 filling) : m_color(color), m_filling(filling) {}

    void draw(Renderer& renderer) override {
        const auto& picture = *static_cast<const Sprite*>(getParent()->getParent());
        if (!isSolid(picture)) return;
        Moved inside(picture, Itself);
        Shapes before(hiding);
        renderer.drawMasked(&before, {}, Thin, Within, [&] {
            renderer.drawMasked(&inside, {}, Thin, Outside, [&] { drawWhole(renderer, picture, m_color); });
            constexpr float part = 0.62f;
            const auto dim = [](uint8_t value) { return uint8_t(part * float(value)); };
            renderer.drawMasked(&inside, {}, Thin, Within, [&] {
                fill(renderer, picture, {dim(m_filling.r), dim(m_filling.g), dim(m_filling.b), dim(255)});
            });
        });
    }

    Pictures hiding;

private:
    struct Shapes : Node {
        explicit Shapes(const Pictures& pictures) : pictures(pictures) {}
        void draw(Renderer& renderer) override {
            for (const auto& picture : pictures)
                if (picture && picture->isVisibleInTree()) Moved(*picture, Itself).draw(renderer);
        }
        const Pictures& pictures;
    };
    const Color3 m_color, m_filling;
};

Outline::Outline(Color3 color, Color3 filling)
    : m_color(color), m_over(autoreleased(new Over(color, filling))) {
    m_over->setVisible(false);
    addChild(m_over);
}

void Outline::showOver(Pictures hiding, LateLayer* layer) {
    m_over->setVisible(!hiding.empty());
    m_over->hiding = std::move(hiding);
    m_over->waitFor(layer);
}

void Outline::draw(Renderer& renderer) {
    const auto& picture = *static_cast<const Sprite*>(getParent());
    if (isSolid(picture)) drawWhole(renderer, picture, m_color);
}
