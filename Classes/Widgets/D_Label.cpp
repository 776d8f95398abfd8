// Begin reading at `render`: it draws the text with a bitmap font or with the outline font, and smaller if a
// line or a word is too wide.
#include "Classes/Widgets/D_Label.h"

#include "Classes/Data/TextTables.h"
#include "Classes/Platform/base/Globals.h"
#include "Classes/Widgets/D_LabelBMFont.h"
#include "Classes/Widgets/D_UI.h"
#include "Classes/Widgets/LabelManager.h"
#include "engine/actions/Actions.h"
#include "engine/base/FormatText.h"
#include "engine/base/Thousands.h"
#include "engine/base/Utf8.h"
#include "engine/files/KnownPaths.h"
#include "engine/text/BitmapFont.h"
#include "engine/text/Label.h"

using namespace engine;

namespace {
constexpr int textZ = 999;
constexpr int fadeOutTag = 1, fadeInTag = 2;

float fontAdjustment() { return uiScaled(g_FontFixed); }

// Returns where a text of this length begins in a space, by its alignment: 0 at the lower end, 1 in the
// middle, 2 at the upper end. Rounded to whole pixels, so that letters are sharp.
float aligned(int alignment, float room, float length) {
    return std::round((room - length) * 0.5f * float(alignment));
}

// Whether a label shows names, ids or the like, judged by its own name in the layout. Digits in them stay as
// they are: a player may be called 12345.
bool saysWho(const std::string& label) {
    constexpr std::string_view words[] = {"Name", "Id", "Title", "Content", "Consortia", "Proclaim"};
    return std::any_of(std::begin(words), std::end(words),
                       [&](std::string_view word) { return label.find(word) != std::string::npos; });
}

bool isDigit(char c) { return c >= '0' && c <= '9'; }

// Whether a text contains words. Digits among them may be a name, and stay as they are.
bool hasWords(const std::string& text) {
    return std::any_of(text.begin(), text.end(),
                       [](char c) { return std::isalpha(uint8_t(c)) || uint8_t(c) >= 0x80; });
}

bool isDate(const std::string& text) {
    return std::ranges::any_of(std::string_view("./-"),
                               [&](char sign) { return std::ranges::count(text, sign) > 1; });
}

// Separates the thousands of the numbers in a text, except in dates.
std::string grouped(const std::string& text) {
    if (isDate(text)) return text;
    const std::string sign(1, thousandsSign());
    std::string result, number;
    for (char c : text)
        if (isDigit(c))
            number += c;
        else
            result += inThousands(std::exchange(number, {}), sign) + c;
    return result + inThousands(number, sign);
}

// Writes percent signs as the language does: German and French have a small space before them.
std::string withPercentSigns(std::string text) {
    constexpr uint32_t TextPercentSign = 994333;
    for (size_t at = text.size(); at-- > 1;)
        if (text[at] == '%' && isDigit(text[at - 1]))
            text.replace(at, 1, formatText(GetTextInfo(TextPercentSign)));
    return text;
}

std::string drawn(const D_Label& label) {
    const std::string& text = label.GetText();
    const bool asWritten = label.IsVerbatim() || saysWho(label.GetName()) || hasWords(text);
    return asWritten ? text : withPercentSigns(grouped(text));
}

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
    const bool bitmap = IsBmpFont() && hasLetters(m_font, m_text);
    if (IsBmpFont() && (bitmap ? bool(m_ttf) : bool(m_bitmap))) removeText();
    m_stale = false;
    if (!m_bitmap && !m_ttf) {
        if (m_text.empty()) return;
        if (bitmap) makeBitmap();
    }
    if (m_bitmap)
        renderBitmap();
    else
        renderOutline();
}

// For a text with several lines: returns the font size at which no word has to be divided, but not less than
// can be read.
float D_Label::sizeForWholeWords(float size, float widestWord) const {
    constexpr float smallest = 18;
    const float whole = size * (getContentSize().width - 1) / std::max(widestWord, 1.f);
    return whole < size ? std::max(std::floor(whole), std::min(size, uiScaled(smallest))) : size;
}

void D_Label::renderBitmap() {
    m_bitmap->setText(drawn(*this));
    Size room = getContentSize();
    float scale = m_bitmap->getScale();
    if (m_multiline && m_lineHeight > 0 && m_fontSize > 0 && room.width > 0) {
        scale = m_fontSize / m_lineHeight;
        scale = sizeForWholeWords(m_fontSize, m_bitmap->widestWord() * scale) / m_lineHeight;
        m_bitmap->setScale(scale);
        m_bitmap->setMaxWidth(room.width / scale);
    }
    const Size size = m_bitmap->getContentSize();
    if (!m_multiline && m_lineHeight > 0.01f) {
        scale = m_fontSize / m_lineHeight;
        if (room.width > 0) {
            // A text that is too long shrinks in steps, so that neighbouring labels tend to look alike.
            constexpr float step = 0.1f, hair = 0.001f;
            int steps = 0;
            while (size.width * (scale - step * steps) > room.width + hair) ++steps;
            scale -= step * steps;
            if (scale <= 0) scale = room.width / size.width;
        }
        m_bitmap->setScale(scale);
    }
    m_bitmap->setPosition(aligned(m_horizontal, room.width, size.width * scale),
                          aligned(AlignBottom - m_vertical, room.height, size.height * scale));
}

void D_Label::renderOutline() {
    Size room = getContentSize();
    if (m_ttf) {
        m_ttf->setText(drawn(*this));
    } else {
        if (m_text.empty()) return;
        m_ttf = Label::create(drawn(*this), "Arial", std::min(m_fontSize, room.height));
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
    // Texts in the outline font have to fit into the label, too.
    if (m_multiline && room.width > 0) {
        const float size = std::min(m_fontSize, room.height);
        m_ttf->setFontSize(size);
        m_ttf->setFontSize(sizeForWholeWords(size, m_ttf->widestWord()));
    }
    Size size = m_ttf->getContentSize();
    const bool tooWide = !m_multiline && room.width > 0 && size.width > room.width;
    const float scale = tooWide ? room.width / size.width : 1;
    m_ttf->setScale(scale);
    m_ttf->setPosition(aligned(m_horizontal, room.width, size.width * scale),
                       aligned(AlignBottom - m_vertical, room.height, size.height * scale));
}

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
        if (!textNode() && IsBmpFont() && hasLetters(m_font, m_text)) makeBitmap();
        render();
    }
    if (m_bitmap) return m_bitmap->getContentSize() * m_bitmap->getScale();
    return m_ttf ? m_ttf->getContentSize() * m_ttf->getScale() : getContentSize();
}

Rect D_Label::textRect() const {
    const Node* text = textNode();
    if (!text) return {};
    const Size size = text->getContentSize();
    return {text->getPosition(), {size.width * text->getScaleX(), size.height * text->getScaleY()}};
}

bool D_Label::dividesWord() const {
    const float widest = m_bitmap ? m_bitmap->widestWord() * m_bitmap->getScale()
                         : m_ttf  ? m_ttf->widestWord()
                                  : 0;
    return m_multiline && getContentSize().width > 0 && widest > getContentSize().width;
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

// Makes the engine's label with the present font. `renderBitmap` sets its text.
void D_Label::makeBitmap() {
    std::string font = findFont(m_font);
    m_bitmap = font.empty() ? nullptr : D_LabelBMFont::create("0", font, 0);
    if (!m_bitmap) {
        m_font.clear();
        return;
    }
    m_lineHeight = m_bitmap->getContentSize().height;
    float scale = m_lineHeight > 0 ? m_fontSize / m_lineHeight : 1;
    m_bitmap->setBreakAnywhere(m_multiline);  // divides words that are longer than their line
    m_bitmap->setAlignment(m_horizontal);
    m_bitmap->setColor(m_color);
    m_bitmap->setAnchor({0, 0});
    m_bitmap->setScale(scale);
    addChild(m_bitmap, textZ);
}

void D_Label::SetFontSize(float size) {
    m_baseFontSize = size - fontAdjustment();
    resize(size);
}

void D_Label::resize(float size) {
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
    bool bitmap = IsBmpFont();
    if (bitmap || m_bitmap) {
        removeText();
        m_fontSize = m_baseFontSize + (bitmap ? fontAdjustment() : -fontAdjustment());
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
    bool shown = textNode();
    removeText();
    if (shown && mayHaveTextures()) render();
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
    copy->SetFontSize(float(int(m_fontSize)));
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

// --- Labels over the map

LabelManager* LabelManager::Instance() {
    static LabelManager manager;
    return &manager;
}

D_Label* LabelManager::Create() {
    if (D_Label* label = m_labels.take()) {
        label->stopActions();
        label->setScale(1);
        return label;
    }
    auto* label = makeControl<D_Label>(300.f, 80.f);
    label->SetBmpFont("font_1.fnt");
    return m_labels.add(label);
}
