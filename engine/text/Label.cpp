#include "engine/text/Label.h"

#include "engine/render/Renderer.h"
#include "engine/text/Alignment.h"
#include "engine/text/Fonts.h"
#include "engine/text/TextLayout.h"

namespace engine {

Label::Label() : m_layout(std::make_unique<TextLayout>()) { setAnchor({0.5f, 0.5f}); }
Label::~Label() = default;

Label* Label::create(const std::string& text, const std::string& font, float size) {
    auto* label = autoreleased(new Label);
    return label->init(text, font, size) ? label : nullptr;
}

bool Label::init(const std::string& text, const std::string&, float size) {
    m_text = text;
    m_fontSize = size;
    layOut();
    return true;
}

void Label::setText(const std::string& text) {
    if (text == m_text) return;
    m_text = text;
    layOut();
}

void Label::setFontSize(float size) {
    if (size == m_fontSize) return;
    m_fontSize = size;
    layOut();
}

void Label::setDimensions(Size dimensions) {
    if (dimensions == m_dimensions) return;
    m_dimensions = dimensions;
    layOut();
}

void Label::setAlignment(int horizontal) {
    if (horizontal == m_alignment) return;
    m_alignment = horizontal;
    layOut();
}
void Label::setVerticalAlignment(int vertical) { m_verticalAlignment = vertical; }

void Label::setHeavy(bool heavy) {
    if (heavy == m_heavy) return;
    m_heavy = heavy;
    layOut();
}

float Label::widestWord() const { return m_layout->widestWord; }

void Label::layOut() {
    *m_layout = TextLayout::make(shownText(), m_fontSize, m_dimensions.width, m_heavy,
                                 m_alignment == TextAlignment::Centre);
    Size size = m_layout->size;
    if (m_dimensions.width > 0 && m_dimensions.height > 0) size = m_dimensions;
    setContentSize(size);
}

void Label::draw(Renderer& renderer) {
    if (!renderer.surface() || !getDisplayedOpacity()) return;
    const Color4 color = vertexColor();
    if (!m_heavy) return draw(renderer, Stroke::Plain, color);
    // All edges are drawn first, so that none covers another letter.
    constexpr Color3 ink{0x3B, 0x2A, 0x3A};  // the colour of outlines in our pictures
    Color4 edge = color;
    edge.r = uint8_t(color.r * ink.r / 255), edge.g = uint8_t(color.g * ink.g / 255),
    edge.b = uint8_t(color.b * ink.b / 255);
    draw(renderer, Stroke::Edge, edge);
    draw(renderer, Stroke::Heavy, color);
}

void Label::draw(Renderer& renderer, Stroke stroke, Color4 color) {
    const TextLayout& layout = *m_layout;
    Size box = getContentSize();
    float top = box.height - (box.height - layout.size.height) * float(m_verticalAlignment) / 2;
    // The baseline that leaves room for accents above and tails below.
    float baseline = std::round(m_fontSize * 0.9f);
    const Transform& t = drawTransform();

    for (const PlacedGlyph& glyph : layout.glyphs) {
        const GlyphPicture& picture = Fonts::shared().picture(glyph.font, m_fontSize, glyph.glyph, stroke);
        if (!picture.page) continue;
        float lineWidth = layout.lineWidths[size_t(glyph.line)];
        float x =
            std::round((box.width - lineWidth) * float(m_alignment) / 2 + glyph.x) + float(picture.left);
        float y = std::round(top - baseline - float(glyph.line) * layout.lineHeight + glyph.y) +
                  float(picture.top - picture.height);
        Vertex* v = renderer.quads(picture.page, getBlend(), Shader::Normal, 1);
        if (!v) return;
        for (int i = 0; i < 4; ++i) {
            int right = i % 2, up = i / 2;
            Point at = t.apply(Point{x + float(right * picture.width), y + float(up * picture.height)});
            float pageWidth = float(picture.page->getWidth()), pageHeight = float(picture.page->getHeight());
            *v++ = {at.x, at.y, float(picture.x + right * picture.width) / pageWidth,
                    float(picture.y + (1 - up) * picture.height) / pageHeight, color};
        }
    }
}

}  // namespace engine
