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

template <class T>
void Label::change(T& member, const T& value) {
    if (value == member) return;
    member = value;
    layOut();
}

void Label::setText(const std::string& text) { change(m_text, text); }
void Label::setFontSize(float size) { change(m_fontSize, size); }
void Label::setDimensions(Size dimensions) { change(m_dimensions, dimensions); }
void Label::setAlignment(int horizontal) { change(m_alignment, horizontal); }
void Label::setVerticalAlignment(int vertical) { m_verticalAlignment = vertical; }
void Label::setHeavy(bool heavy) { change(m_heavy, heavy); }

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
    if (!m_heavy) return drawGlyphs(renderer, Stroke::Plain, color);
    // All edges are drawn first, so that none covers another letter.
    constexpr Color3 ink{0x3B, 0x2A, 0x3A};  // the colour of outlines in our pictures
    const Color4 edge{uint8_t(color.r * ink.r / 255), uint8_t(color.g * ink.g / 255),
                      uint8_t(color.b * ink.b / 255), color.a};
    drawGlyphs(renderer, Stroke::Edge, edge);
    drawGlyphs(renderer, Stroke::Heavy, color);
}

void Label::drawGlyphs(Renderer& renderer, Stroke stroke, Color4 color) {
    const TextLayout& layout = *m_layout;
    Size box = getContentSize();
    // The alignments 0, 1 and 2 leave none, half or all of the free space at the left or above the text.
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
        const float pageWidth = float(picture.page->getWidth()),
                    pageHeight = float(picture.page->getHeight());
        for (int corner = 0; corner < 4; ++corner) {
            int right = corner % 2, up = corner / 2;  // 0 or 1
            Point at = t.apply(Point{x + float(right * picture.width), y + float(up * picture.height)});
            *v++ = {at.x, at.y, float(picture.x + right * picture.width) / pageWidth,
                    float(picture.y + (1 - up) * picture.height) / pageHeight, color};
        }
    }
}

}  // namespace engine
