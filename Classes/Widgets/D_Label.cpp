// Begin reading at `render`: it draws the text with a bitmap font or with the outline font, and smaller if a
// line or a word is too wide.
#include "Classes/Widgets/D_Label.h"

#include <algorithm>
#include <cmath>

#include "Classes/Data/TextTables.h"
#include "Classes/Platform/base/Globals.h"
#include "Classes/Widgets/D_LabelBMFont.h"
#include "Classes/Widgets/D_UI.h"
#include "Classes/Widgets/LabelText.h"
#include "engine/actions/Actions.h"
#include "engine/base/Utf8.h"
#include "engine/files/KnownPaths.h"
#include "engine/text/BitmapFont.h"
#include "engine/text/Label.h"

using namespace engine;

namespace {
constexpr int textZ = 999;                    // Z order of the text
constexpr int fadeOutTag = 1, fadeInTag = 2;  // tags of actions

// How much larger the letters of the present language are, in pixels.
float fontAdjustment() { return uiScaled(g_FontFixed); }

// Returns where a text of this length begins in `room` if it is placed at the lower end (`side` 0), in the
// middle (1) or at the upper end (2). Rounded to whole pixels, so that letters are sharp.
float aligned(int side, float room, float length) { return std::round((room - length) * 0.5f * float(side)); }

// Whether all labels use the outline font. Arabic has no bitmap glyphs: the first label that asks for them
// switches all labels to outlines, until the language changes again.
bool outlinesOnly() {
    static bool byLanguage = false;
    if (IsArial()) {
        byLanguage = byLanguage || !g_IsFontTTF;
        g_IsFontTTF = true;
    } else if (byLanguage) {
        byLanguage = false;
        g_IsFontTTF = false;
    }
    return g_IsFontTTF;
}

// Returns the path of a bitmap font: that of the present language, or else the common one; empty if it is
// missing.
std::string findFont(const std::string& file) {
    for (const std::string& folder : {g_strFontFolder, g_strFontRoot})
        if (!knownPath(folder + file).empty()) return folder + file;
    return {};
}

// Whether a bitmap font has all letters of a text. Names and messages of players may be in any script.
bool hasLetters(const std::string& font, const std::string& text) {
    constexpr char32_t firstBeyondAscii = 0x80, unreadable = 0xFFFD;
    const BitmapFont* letters = nullptr;
    for (size_t at = 0; at < text.size();) {
        const char32_t letter = nextCharacter(text, at);
        if (letter < firstBeyondAscii || letter == unreadable) continue;
        if (!letters) letters = BitmapFont::load(findFont(font));
        if (!letters || !letters->glyph(letter)) return false;
    }
    return true;
}
}  // namespace

D_Label::D_Label(float width, float height)
    : D_Control(CtrlLabel), m_fontSize(height), m_baseFontSize(height - fontAdjustment()) {
    setContentSize({width, height});
    m_releaseTexture = false;
}

D_Label::~D_Label() = default;

// --- Text

void D_Label::SetText(const std::string& text, bool force) {
    m_textId = 0;
    if (!force && !text.empty() && text == m_text) return;
    m_text = text;
    m_stale = true;
    if (force || text.empty() || mayHaveTextures()) render();
}

void D_Label::SetTextId(uint32_t textId, bool force) {
    SetText(GetTextInfo(textId), force);
    m_textId = textId;
}

void D_Label::render() {
    if (IsArial() && m_multiline && m_horizontal != AlignCenter) m_horizontal = AlignRight;
    const bool needsBitmap = hasBitmapLetters();
    const bool isOfOtherFont = needsBitmap ? bool(m_ttf) : bool(m_bitmap);
    if (IsBmpFont() && isOfOtherFont) removeText();
    m_stale = false;
    if (!textNode()) {
        if (m_text.empty()) return;
        if (needsBitmap) makeBitmap();
    }
    if (m_bitmap)
        renderBitmap();
    else
        renderOutline();
}

// For a text with several lines: returns the font size at which no word has to be divided, but at most
// `size`, and not less than can be read.
float D_Label::sizeForWholeWords(float size, float widestWord) const {
    constexpr float smallest = 18;  // in units of layouts
    const float whole = size * (getContentSize().width - 1) / std::max(widestWord, 1.f);
    return whole < size ? std::max(std::floor(whole), std::min(size, uiScaled(smallest))) : size;
}

// Returns the scale at which a single line of bitmap letters, which is `length` long without a scale, fits
// into the label.
float D_Label::scaleForLine(float length) const {
    const float room = getContentSize().width, full = m_fontSize / m_lineHeight;
    if (room <= 0) return full;
    // A text that is too long shrinks in steps, so that neighbouring labels tend to look alike.
    constexpr float step = 0.1f, hair = 0.001f;
    int steps = 0;
    while (length * (full - step * steps) > room + hair) ++steps;
    const float scale = full - step * steps;
    return scale > 0 ? scale : room / length;
}

void D_Label::renderBitmap() {
    m_bitmap->setText(drawnText(*this));
    const float room = getContentSize().width;
    if (m_multiline && m_lineHeight > 0 && m_fontSize > 0 && room > 0) {
        const float full = m_fontSize / m_lineHeight;
        const float scale = sizeForWholeWords(m_fontSize, m_bitmap->widestWord() * full) / m_lineHeight;
        m_bitmap->setScale(scale);
        m_bitmap->setMaxWidth(room / scale);
    }
    if (!m_multiline && m_lineHeight > 0.01f)
        m_bitmap->setScale(scaleForLine(m_bitmap->getContentSize().width));
    alignText();
}

void D_Label::renderOutline() {
    const Size room = getContentSize();
    if (m_ttf) {
        m_ttf->setText(drawnText(*this));
    } else {
        if (m_text.empty()) return;
        makeOutline();
    }
    // Texts in the outline font have to fit into the label, too.
    if (m_multiline && room.width > 0) {
        const float size = std::min(m_fontSize, room.height);
        m_ttf->setFontSize(size);
        m_ttf->setFontSize(sizeForWholeWords(size, m_ttf->widestWord()));
    }
    const float length = m_ttf->getContentSize().width;
    const bool isTooLong = !m_multiline && room.width > 0 && length > room.width;
    m_ttf->setScale(isTooLong ? room.width / length : 1);
    alignText();
}

// Places the text in the label.
void D_Label::alignText() {
    Node* text = textNode();
    const Size room = getContentSize(), size = text->getContentSize() * text->getScale();
    const int fromBelow = AlignBottom - m_vertical;  // vertical alignments count from the top
    text->setPosition(aligned(m_horizontal, room.width, size.width),
                      aligned(fromBelow, room.height, size.height));
}

bool D_Label::hasBitmapLetters() const { return IsBmpFont() && hasLetters(m_font, m_text); }

Node* D_Label::textNode() const { return m_bitmap ? static_cast<Node*>(m_bitmap.get()) : m_ttf.get(); }

ColorCarrier* D_Label::textColor() const {
    return m_bitmap ? static_cast<ColorCarrier*>(m_bitmap.get()) : m_ttf.get();
}

void D_Label::removeText() {
    if (Node* node = textNode()) node->remove();
    m_bitmap = nullptr;
    m_ttf = nullptr;
    m_stale = true;
}

Size D_Label::getFontContentSize() {
    if (m_stale || !textNode()) {
        // For an empty text, `render` makes no bitmap label.
        if (!textNode() && hasBitmapLetters()) makeBitmap();
        render();
    }
    const Node* text = textNode();
    return text ? text->getContentSize() * text->getScale() : getContentSize();
}

Rect D_Label::textRect() const {
    const Node* text = textNode();
    if (!text) return {};
    const Size size = text->getContentSize();
    return {text->getPosition(), {size.width * text->getScaleX(), size.height * text->getScaleY()}};
}

bool D_Label::dividesWord() const {
    float widestWord = 0;
    if (m_bitmap)
        widestWord = m_bitmap->widestWord() * m_bitmap->getScale();
    else if (m_ttf)
        widestWord = m_ttf->widestWord();
    return m_multiline && getContentSize().width > 0 && widestWord > getContentSize().width;
}

// --- Font

bool D_Label::IsBmpFont() const { return !m_font.empty() && !outlinesOnly(); }

void D_Label::SetBmpFont(const std::string& file, bool force) {
    if (outlinesOnly()) {
        if (m_font.empty()) m_font = file;
        return;
    }
    if (!file.empty() && findFont(file).empty()) {
        m_font.clear();
        return;
    }
    m_font = file;
    removeText();
    if (force || mayHaveTextures()) render();
}

// Makes the engine's label for the present bitmap font. `renderBitmap` sets its text.
void D_Label::makeBitmap() {
    constexpr float unlimited = 0;  // the width for lines of any length
    const std::string font = findFont(m_font);
    m_bitmap = font.empty() ? nullptr : D_LabelBMFont::create("0", font, unlimited);
    if (!m_bitmap) {
        m_font.clear();
        return;
    }
    m_lineHeight = m_bitmap->getContentSize().height;
    m_bitmap->setBreakAnywhere(m_multiline);  // divides words that are longer than their line
    m_bitmap->setAlignment(m_horizontal);
    m_bitmap->setColor(m_color);
    m_bitmap->setAnchor({0, 0});
    m_bitmap->setScale(m_lineHeight > 0 ? m_fontSize / m_lineHeight : 1);
    addChild(m_bitmap, textZ);
}

// Makes the engine's label for the outline font.
void D_Label::makeOutline() {
    const Size room = getContentSize();
    m_ttf = Label::create(drawnText(*this), "Arial", std::min(m_fontSize, room.height));
    m_ttf->setDimensions(m_multiline ? Size{room.width, 0} : Size{});
    m_ttf->setAlignment(m_horizontal);
    m_ttf->setVerticalAlignment(m_vertical);
    m_ttf->setColor(m_ttfColor);
    // As heavy as the bitmap font that it replaces.
    const BitmapFont* letters = m_font.empty() ? nullptr : BitmapFont::load(findFont(m_font));
    m_ttf->setHeavy(letters && letters->isHeavy());
    m_ttf->setAnchor({0, 0});
    addChild(m_ttf, textZ);
}

void D_Label::SetFontSize(float size) {
    m_baseFontSize = size - fontAdjustment();
    if (size == m_fontSize) return;
    m_fontSize = size;
    if (m_ttf) m_ttf->setFontSize(size);
    if (m_bitmap && m_lineHeight > 0) m_bitmap->setScale(size / m_lineHeight);
    refresh();
}

void D_Label::refresh() {
    m_stale = true;
    if (textNode() && mayHaveTextures()) render();
}

void D_Label::ReflashFont() {
    if (m_textId) m_text = GetTextInfo(m_textId);
    const bool isBitmap = IsBmpFont();
    if (isBitmap || m_bitmap) {
        removeText();
        // The adjustment makes bitmap letters larger, but outlines smaller. All devices do so.
        m_fontSize = m_baseFontSize + (isBitmap ? fontAdjustment() : -fontAdjustment());
    }
    m_stale = true;
    if (mayHaveTextures()) render();
}

// --- Looks

void D_Label::SetColor(Color3 color) {
    m_color = m_ttfColor = color;
    if (auto* text = textColor()) text->setColor(color);
}

void D_Label::SetTTFColor(Color3 color) {
    m_ttfColor = color;
    if (m_ttf) m_ttf->setColor(color);
}

void D_Label::SetHorizontalAlignment(D_TextAlignmentH alignment) {
    if (alignment == m_horizontal) return;
    m_horizontal = alignment;
    if (m_bitmap) m_bitmap->setAlignment(alignment);
    if (m_ttf) m_ttf->setAlignment(alignment);
    refresh();
}

void D_Label::SetVerticalAlignment(D_TextAlignmentV alignment) {
    if (alignment == m_vertical) return;
    m_vertical = alignment;
    if (m_ttf) m_ttf->setVerticalAlignment(alignment);
    refresh();
}

void D_Label::SetMultline(bool on) {
    if (on == m_multiline) return;
    m_multiline = on;
    const bool wasDrawn = textNode();
    removeText();
    if (wasDrawn && mayHaveTextures()) render();
}

void D_Label::FadeIn(float seconds) {
    if (Node* text = textNode()) text->run(engine::FadeIn::create(seconds))->setTag(fadeInTag);
}

void D_Label::FadeOut(float seconds) {
    if (Node* text = textNode()) text->run(engine::FadeOut::create(seconds))->setTag(fadeOutTag);
}

void D_Label::StopFadeIn() {
    if (Node* text = textNode()) text->stopActions(fadeInTag);
}

void D_Label::StopFadeOut() {
    if (Node* text = textNode()) text->stopActions(fadeOutTag);
}

void D_Label::setOpacity(uint8_t opacity) {
    if (auto* text = textColor()) text->setOpacity(opacity);
}

void D_Label::releaseTexture() {
    if (!m_releaseTexture) return;
    D_Control::releaseTexture();
    removeText();
}

void D_Label::reloadTexture() {
    if (m_text.empty() || !mayHaveTextures()) return;
    D_Control::reloadTexture();
    if (m_stale || !textNode()) render();
}

D_Control* D_Label::Clone() {
    auto* copy = makeControl<D_Label>(getContentSize().width, getContentSize().height);
    copy->m_color = m_color;
    copy->m_ttfColor = m_ttfColor;
    copy->SetFontSize(float(int(m_fontSize)));  // whole pixels
    copy->m_horizontal = m_horizontal;
    copy->m_vertical = m_vertical;
    copy->m_multiline = m_multiline;
    copy->m_verbatim = m_verbatim;
    copy->m_font = m_font;
    copy->SetText(m_text);
    copy->m_textId = m_textId;
    copy->AttributeClone(this);
    return copy;
}
