// A text, drawn with a bitmap font or with the outline font.
#pragma once

#include "Classes/Widgets/D_Control.h"
#include "engine/base/Color.h"

namespace engine {
class ColorCarrier;
class Label;
}  // namespace engine
class D_LabelBMFont;

enum D_TextAlignmentH { AlignLeft = 0, AlignCenter = 1, AlignRight = 2 };
enum D_TextAlignmentV { AlignTop = 0, AlignMiddle = 1, AlignBottom = 2 };

class D_Label : public D_Control {
public:
    D_Label(float width, float height);
    ~D_Label() override;

    // While the label is hidden, a new text is only stored, and drawn when the label appears. `force` draws
    // it at once, even if it hasn't changed.
    void SetText(const std::string& text, bool force = false);
    void SetTextId(uint32_t textId, bool force = false);
    const std::string& GetText() const { return m_text; }

    void SetBmpFont(const std::string& file, bool force = false);  // a file such as "font_1.fnt"
    // False if the label has no bitmap font, or if all labels use the outline font.
    bool IsBmpFont() const;
    const std::string& GetBmpFont() const { return m_font; }
    void SetFontSize(float size);  // in pixels
    float GetFontSize() const { return m_fontSize; }
    void SetColor(engine::Color3 color);
    engine::Color3 GetColor() const { return m_color; }
    void SetTTFColor(engine::Color3 color);  // only for the outline font; `SetColor` is for both fonts
    engine::Color3 GetTTFColor() const { return m_ttfColor; }
    void SetHorizontalAlignment(D_TextAlignmentH alignment);
    D_TextAlignmentH GetHorizontalAlignment() const { return m_horizontal; }
    void SetVerticalAlignment(D_TextAlignmentV alignment);
    D_TextAlignmentV GetVerticalAlignment() const { return m_vertical; }
    void SetMultline(bool on);  // breaks the text into lines; otherwise a long text shrinks
    bool IsMultline() const { return m_multiline; }
    // For digits that are a name, not an amount: they are drawn as they are written, without separators.
    void SetVerbatim(bool on) { m_verbatim = on; }
    bool IsVerbatim() const { return m_verbatim; }

    // Returns the size of the text, and draws it first if that hasn't happened. An empty text may have the
    // label's size.
    engine::Size getFontContentSize();
    engine::Rect textRect() const;  // position and size of the text in the label
    // Whether a word is divided, since it is wider than a line.
    bool dividesWord() const;
    // These change the text, but not the label's background. They do nothing before the text has been drawn.
    void FadeIn(float seconds);
    void FadeOut(float seconds);
    void StopFadeIn();
    void StopFadeOut();
    void setOpacity(uint8_t opacity);

    // Called after the language or the kind of font has changed. A text that was set by its id is then shown
    // in the new language.
    void ReflashFont() override;
    void releaseTexture() override;
    void reloadTexture() override;
    D_Control* Clone() override;

private:
    bool hasBitmapLetters() const;            // whether the text can be drawn with the bitmap font
    engine::Node* textNode() const;           // `m_bitmap` or `m_ttf`; null if there is none
    engine::ColorCarrier* textColor() const;  // the same object as `textNode`
    void makeBitmap();
    void makeOutline();
    void removeText();
    void refresh();  // draws the text again if it is visible
    void render();
    void renderBitmap();
    void renderOutline();
    // The scale of the bitmap font with which a line of this length fits into the label.
    float scaleForLine(float length) const;
    // The font size, at most `size`, with which the widest word fits into a line; not too small to read.
    float sizeForWholeWords(float size, float widestWord) const;
    void alignText();

    // The text in the bitmap font or in the outline font. At most one of them exists.
    engine::Ptr<D_LabelBMFont> m_bitmap;
    engine::Ptr<engine::Label> m_ttf;
    D_TextAlignmentV m_vertical = AlignMiddle;
    D_TextAlignmentH m_horizontal = AlignCenter;
    bool m_multiline = false, m_verbatim = false;
    bool m_stale = true;     // something changed since the text was drawn
    float m_lineHeight = 0;  // line height of the bitmap font, without a scale
    float m_fontSize;        // in pixels
    float m_baseFontSize;    // font size without `g_FontFixed`, the language's adjustment
    engine::Color3 m_color{0, 0, 0}, m_ttfColor{0, 0, 0};
    std::string m_font;  // file of the bitmap font; empty if there is none
    std::string m_text;
    uint32_t m_textId = 0;  // the id of the text, or 0
};
