// Text from outline fonts, in any script and direction.
#pragma once

#include <string>

#include "engine/render/TintedNode.h"

namespace engine {

struct TextLayout;
enum class Stroke : uint8_t;

// The content size is correct directly after any setter, even if the label isn't shown.
class Label : public TintedNode {
public:
    // The font's name is ignored: all labels use the same fonts, which have glyphs for all languages of the
    // game.
    static Label* create(const std::string& text, const std::string& font, float size);
    Label();
    ~Label() override;
    bool init(const std::string& text, const std::string& font, float size);

    virtual void setText(const std::string& text);
    const std::string& getText() { return m_text; }
    void setFontSize(float size);

    // (0, 0): free; (w, 0): wrapped at w, as wide as the widest line; (w, h): exactly that box.
    void setDimensions(Size dimensions);
    void setAlignment(int horizontal);        // a TextAlignment
    void setVerticalAlignment(int vertical);  // 0 top, 1 centre, 2 bottom
    void setHeavy(bool heavy);                // heavy letters over a dark edge, as titles have them
    float widestWord() const;  // width of the longest word, which a shorter line divides; 0 without wrapping

    void draw(Renderer& renderer) override;

protected:
    // What is drawn and measured; getText() stays as it was set.
    virtual std::string shownText() { return m_text; }
    void layOut();  // called after each change of `shownText`

private:
    // Sets a member. If that changes it, the text is laid out again.
    template <class T>
    void change(T& member, const T& value);
    void drawGlyphs(Renderer& renderer, Stroke stroke, Color4 color);

    std::string m_text;
    float m_fontSize = 20;
    Size m_dimensions;
    int m_alignment = 0, m_verticalAlignment = 0;
    bool m_heavy = false;
    std::unique_ptr<TextLayout> m_layout;
};

}  // namespace engine
