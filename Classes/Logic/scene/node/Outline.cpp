#include "Classes/Logic/scene/node/Outline.h"

#include <functional>
#include <span>

#include "engine/scene/Director.h"

using namespace engine;

namespace {

constexpr Point Itself[] = {{0, 0}};
constexpr Point AllSides[] = {{1, 0},  {0.7f, 0.7f},   {0, 1},  {-0.7f, 0.7f},
                              {-1, 0}, {-0.7f, -0.7f}, {0, -1}, {0.7f, -0.7f}};

// Draws copies of a picture, each moved in one of `m_directions` by the width of the line. The copies for
// `AllSides` cover the picture and its outline, the one for `Itself` only the picture.
class Copies : public Node {
public:
    Copies(const Sprite& picture, std::span<const Point> directions)
        : m_picture(picture), m_directions(directions) {}

    void draw(Renderer& renderer) override {
        // Width of the outline: 2 pixels in a window that is 720 pixels high.
        const float width = 2 * Director::winSize().height / 720;
        Vertex* corners =
            renderer.quads(m_picture.getTexture(), {}, Shader::Normal, int(m_directions.size()));
        if (!corners) return;
        const Transform& place = m_picture.drawTransform();
        const Rect& box = m_picture.pictureBox();
        for (const Point direction : m_directions)
            for (int i = 0; i < 4; ++i) {  // the corners have the order that `quads` expects
                const float x = float(i % 2), y = float(i / 2);
                const Point at = place.apply(box.origin + Point{x * box.size.width, y * box.size.height}) +
                                 direction * width;
                const Point part = m_picture.textureCorner(x, y);
                *corners++ = {at.x, at.y, part.x, part.y, Color4()};
            }
    }

private:
    const Sprite& m_picture;
    const std::span<const Point> m_directions;
};

constexpr float leastOpacity = 0.5f;  // pixels with a lower opacity don't belong to a shape

// Draw the content only inside the shape, or only outside.
void drawInside(Renderer& renderer, Node& shape, const std::function<void()>& content) {
    constexpr bool inverted = false;
    renderer.drawMasked(&shape, {}, leastOpacity, inverted, content);
}
void drawOutside(Renderer& renderer, Node& shape, const std::function<void()>& content) {
    constexpr bool inverted = true;
    renderer.drawMasked(&shape, {}, leastOpacity, inverted, content);
}

// Fills a box that contains the picture and its outline.
void fill(Renderer& renderer, const Sprite& picture, Color4 color) {
    const Rect around = picture.drawTransform().apply(picture.pictureBox());
    constexpr float margin = 8;  // more than the width of the line
    renderer.fill({around.minX() - margin, around.minY() - margin, around.size.width + 2 * margin,
                   around.size.height + 2 * margin},
                  color);
}

// Fills the outline and all inside it.
void drawWhole(Renderer& renderer, const Sprite& picture, Color3 color) {
    Copies shape(picture, AllSides);
    drawInside(renderer, shape, [&] { fill(renderer, picture, {color.r, color.g, color.b, 255}); });
}

// Returns a translucent colour, whose red, green and blue are already multiplied by its opacity.
Color4 translucent(Color3 color) {
    constexpr float opacity = 0.62f;
    const auto part = [](uint8_t value) { return uint8_t(opacity * float(value)); };
    return {part(color.r), part(color.g), part(color.b), part(255)};
}

bool isSolid(const Sprite& picture) { return picture.getTexture() && picture.getDisplayedOpacity() == 255; }

}  // namespace

class Outline::Over : public LateNode {
public:
    Over(Color3 color, Color3 filling) : m_color(color), m_filling(filling) {}

    void draw(Renderer& renderer) override {
        const Node* outline = getParent();
        const auto& picture = *static_cast<const Sprite*>(outline->getParent());
        if (!isSolid(picture)) return;
        HidingShapes inFront(hiding);
        Copies shape(picture, Itself);
        drawInside(renderer, inFront, [&] {
            drawOutside(renderer, shape, [&] { drawWhole(renderer, picture, m_color); });
            drawInside(renderer, shape, [&] { fill(renderer, picture, translucent(m_filling)); });
        });
    }

    Pictures hiding;  // the pictures over which the outline is drawn

private:
    struct HidingShapes : Node {
        explicit HidingShapes(const Pictures& pictures) : pictures(pictures) {}
        void draw(Renderer& renderer) override {
            for (const auto& picture : pictures)
                if (picture && picture->isVisibleInTree()) Copies(*picture, Itself).draw(renderer);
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
