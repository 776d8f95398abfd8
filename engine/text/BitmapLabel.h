// Text from a bitmap font: one sprite for each glyph.
#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "engine/render/Sprite.h"

namespace engine {

class BitmapFont;

class BitmapLabel : public TintedNode {
public:
    // Null if the font is missing. `maxWidth` is in the label's own units, before its scale; 0: no wrapping.
    // `alignment`: a TextAlignment.
    static BitmapLabel* create(const std::string& text, const std::string& font, float maxWidth,
                               int alignment);
    BitmapLabel();
    ~BitmapLabel() override;
    bool init(const std::string& text, const std::string& font, float maxWidth, int alignment);

    void setText(const std::string& text);
    const std::string& getText() { return m_text; }
    void setAlignment(int alignment);
    void setMaxWidth(float width);
    // Whether a word that is wider than the line may be divided.
    void setBreakAnywhere(bool breaks);
    // The width of the widest word, in the label's own units. A shorter line divides the word only after
    // `setBreakAnywhere(true)`.
    float widestWord() const;

    // Makes the glyphs of the text. Derived classes may arrange them differently.
    virtual void updateLabel();

    void setBlend(int source, int destination) override;

protected:
    struct Glyph {
        Ptr<Sprite> sprite;
        int line = 0;
        float x = 0, below = 0;  // position from the line's beginning, and from its top
    };
    // The text broken into lines, with U+000A between them.
    std::u32string wrappedText() const;
    // Makes the glyphs of these lines, and aligns them.
    void makeGlyphs(const std::u32string& lines);
    void alignLines();

private:
    // Sets a member. If that changes it, the glyphs are made again.
    template <class T>
    void change(T& member, const T& value);
    float widthOf(std::u32string_view letters) const;
    // Breaks the text into lines that are at most `most` wide, if possible.
    std::u32string wrapped(const std::u32string& text, float most) const;
    // Breaks the last word of `lines`, and returns the width of the part in the new line.
    float divideWord(const std::u32string& text, size_t next, std::u32string& lines, float most) const;

    Ptr<BitmapFont> m_font;
    std::string m_text;
    float m_maxWidth = 0;
    int m_alignment = 0;
    bool m_breakAnywhere = false;
    std::vector<Glyph> m_glyphs;
    std::vector<float> m_lineWidths;
};

}  // namespace engine
