#include "engine/render/NineSlice.h"

#include "engine/scene/Director.h"

namespace engine {

NineSlice::NineSlice() : m_picture(Sprite::create()) { setAnchor({0.5f, 0.5f}); }

NineSlice* NineSlice::create(const std::string& file) {
    auto* slice = autoreleased(new NineSlice);
    return slice->init(file) ? slice : nullptr;
}

NineSlice* NineSlice::createWithFrame(const std::string& name) {
    auto* slice = autoreleased(new NineSlice);
    return slice->initWithFrame(name) ? slice : nullptr;
}

bool NineSlice::init(const std::string& file) {
    m_picture->init(file);
    return adoptPicture();
}

bool NineSlice::initWithFrame(const std::string& name) {
    m_picture->initWithFrame(name);
    return adoptPicture();
}

bool NineSlice::adoptPicture() {
    if (!m_picture->getTexture()) return false;
    adoptAlpha(m_picture->getTexture()->isPremultiplied());
    setContentSize(m_picture->getContentSize());
    return true;
}

float NineSlice::unit() const {
    if (m_unit > 0) return m_unit;
    // 1 in a window of 1280 x 720, and also in a narrower one up to 4:3.
    const Size window = Director::winSize();
    return std::min(window.width / 960, window.height / 720);
}

void NineSlice::draw(Renderer& renderer) {
    Size size = getContentSize(), picture = m_picture->pictureBox().size;
    if (!m_picture->getTexture() || size.width <= 0 || size.height <= 0 || !getDisplayedOpacity()) return;
    Vertex* v = renderer.quads(m_picture->getTexture(), getBlend(), m_picture->getShader(), 9);
    if (!v) return;

    // Each edge is a third of the picture; if the box is too small, it is half the box.
    float edgeX = std::min(unit() * picture.width / 3, size.width / 2),
          edgeY = std::min(unit() * picture.height / 3, size.height / 2);
    const float x[4] = {0, edgeX, size.width - edgeX, size.width};
    const float y[4] = {0, edgeY, size.height - edgeY, size.height};
    Point corners[4][4], places[4][4];  // of the nine parts: in the window, and in the texture
    for (int i = 0; i < 4; ++i)
        for (int j = 0; j < 4; ++j) {
            corners[i][j] = drawTransform().apply(Point{x[i], y[j]});
            places[i][j] = m_picture->textureCorner(float(i) / 3, float(j) / 3);
        }
    Color4 color = vertexColor();
    for (int i = 0; i < 3; ++i)
        for (int j = 0; j < 3; ++j)
            for (int corner = 0; corner < 4; ++corner) {
                int a = i + corner % 2, b = j + corner / 2;
                *v++ = {corners[a][b].x, corners[a][b].y, places[a][b].x, places[a][b].y, color};
            }
}

}  // namespace engine
