#include "engine/text/BitmapLabel.h"

#include "engine/base/Utf8.h"
#include "engine/text/Alignment.h"
#include "engine/text/BitmapFont.h"
#include "engine/text/EvenLines.h"

namespace engine {

namespace {

bool isIn(std::u32string_view letters, char32_t c) { return letters.find(c) != letters.npos; }
bool isVowel(char32_t c) { return isIn(U"aeiouyäöüàâéèêëîïôùûAEIOUÄÖÜÉ", c); }
bool isLetter(char32_t c) {
    return (c >= U'a' && c <= U'z') || (c >= U'A' && c <= U'Z') ||
           (c >= 0xC0 && c < 0x250 && c != 0xD7 && c != 0xF7);
}

// Returns how many letters from i on are one sound, such as "sch".
size_t soundAt(std::u32string_view text, size_t i) {
    for (std::u32string_view sound : {U"sch", U"ch", U"ck", U"ph", U"th", U"sh", U"gn", U"qu"})
        if (text.substr(i, sound.size()) == sound) return sound.size();
    return 1;
}

// Whether a new syllable of the word from `begin` on begins at i: with the last sound before a vowel.
bool beginsSyllable(std::u32string_view text, size_t begin, size_t i) {
    constexpr size_t shortest = 2;
    if (i < begin + shortest || i + shortest > text.size()) return false;
    const size_t vowel = i + soundAt(text, i);
    const bool leadsToVowel = vowel < text.size() && isVowel(text[vowel]);
    if (!leadsToVowel || isVowel(text[i])) return false;
    // No syllable begins inside "sch", "ch", "ck", "ph", "th" or "sh", or at the k of "pk", "sk" or "tk".
    const bool inSch = text[i] == U'c' && text[i - 1] == U's' && text.substr(i, 2) == U"ch";
    const bool inSound = inSch || (isIn(U"hk", text[i]) && isIn(U"cpts", text[i - 1]));
    if (inSound) return false;
    for (size_t k = begin; k <= vowel; ++k)
        if (!isLetter(text[k])) return false;
    return std::any_of(text.begin() + long(begin), text.begin() + long(i), isVowel);
}

// Whether a line may end after the hyphen at i, as in "Lance-cailloux".
bool isJoint(std::u32string_view text, size_t i) {
    return text[i] == U'-' && i > 0 && i + 1 < text.size() && isLetter(text[i - 1]) && isLetter(text[i + 1]);
}

// Whether no line may end at this space: numbers stay with their sign and percent, as in "+ 12 %".
bool staysTogether(std::u32string_view text, size_t space) {
    const char32_t before = space ? text[space - 1] : 0,
                   after = space + 1 < text.size() ? text[space + 1] : 0;
    return after == U'%' || (isIn(U"+-−", before) && after >= U'0' && after <= U'9');
}

}  // namespace

BitmapLabel::BitmapLabel() {
    setAnchor({0.5f, 0.5f});
    // The glyphs are children, and look as the label does.
    setCascadeColorEnabled(true);
    setCascadeOpacityEnabled(true);
}

BitmapLabel::~BitmapLabel() = default;

BitmapLabel* BitmapLabel::create(const std::string& text, const std::string& font, float maxWidth,
                                 int alignment) {
    auto* label = autoreleased(new BitmapLabel);
    return label->init(text, font, maxWidth, alignment) ? label : nullptr;
}

bool BitmapLabel::init(const std::string& text, const std::string& font, float maxWidth, int alignment) {
    m_font = BitmapFont::load(font);
    if (!m_font) return false;
    m_text = text;
    m_maxWidth = maxWidth;
    m_alignment = alignment;
    updateLabel();
    return true;
}

template <class T>
void BitmapLabel::change(T& member, const T& value) {
    if (value == member) return;
    member = value;
    updateLabel();
}

void BitmapLabel::setText(const std::string& text) { change(m_text, text); }
void BitmapLabel::setAlignment(int alignment) { change(m_alignment, alignment); }
void BitmapLabel::setMaxWidth(float width) { change(m_maxWidth, width); }
void BitmapLabel::setBreakAnywhere(bool breaks) { change(m_breakAnywhere, breaks); }

void BitmapLabel::setBlend(int source, int destination) {
    TintedNode::setBlend(source, destination);
    for (const Glyph& glyph : m_glyphs) glyph.sprite->setBlend(source, destination);
}

void BitmapLabel::updateLabel() { makeGlyphs(wrappedText()); }

std::u32string BitmapLabel::wrappedText() const {
    const std::u32string text = toUtf32(m_text);
    if (m_maxWidth <= 0) return text;
    std::u32string lines = wrapped(text, m_maxWidth);
    const auto feeds = [](const std::u32string& all) { return std::ranges::count(all, U'\n'); };
    if (feeds(lines) == feeds(text)) return lines;
    const float lastWidth = widthOf(lines.substr(lines.rfind(U'\n') + 1));
    if (m_alignment != TextAlignment::Centre && lastWidth >= m_maxWidth * minLastLineOfWords) return lines;
    const auto fits = [&](float width) { return feeds(wrapped(text, width)) <= feeds(lines); };
    // Even lines are no reason to divide a word at its hyphen.
    float narrowest = widestWord();
    for (size_t begin = 0, end = 0; begin < text.size(); begin = end + 1) {
        end = std::min(text.find_first_of(U" \n", begin), text.size());
        const float width = widthOf(std::u32string_view(text).substr(begin, end - begin));
        if (width <= m_maxWidth) narrowest = std::max(narrowest, width);
    }
    return wrapped(text, narrowestWidth(narrowest, m_maxWidth, fits));
}

float BitmapLabel::widthOf(std::u32string_view letters) const {
    float width = 0;
    for (char32_t c : letters)
        if (auto* glyph = m_font->glyph(c)) width += glyph->advance;
    return width;
}

float BitmapLabel::widestWord() const {
    constexpr char32_t firstIdeograph = 0x2E80;
    const std::u32string text = toUtf32(m_text);
    float widest = 0, word = 0;
    for (size_t at = 0; at < text.size(); ++at) {
        const char32_t c = text[at];
        if (c == U'\n' || c >= firstIdeograph || (c == U' ' && !staysTogether(text, at))) word = 0;
        if (const auto* glyph = m_font->glyph(c)) word += glyph->advance;
        widest = std::max(widest, word);
        if (isJoint(text, at)) word = 0;
    }
    return widest;
}

std::u32string BitmapLabel::wrapped(const std::u32string& text, float most) const {
    std::u32string lines;
    float used = 0;            // width of this line so far
    size_t space = text.npos;  // last space of this line, as an index of `lines`
    char32_t before = 0;
    for (size_t at = 0; at < text.size(); ++at) {
        const char32_t c = text[at];
        const BitmapFont::Glyph* glyph = m_font->glyph(c);
        float advance = glyph ? glyph->advance + m_font->kerning(before, c) : 0;
        if (c == U'\n') {
            used = 0;
            space = text.npos;
        } else if (used + advance > most && c != U' ' && used > 0) {
            if (space != text.npos) {
                lines[space] = U'\n';
                used = widthOf(std::u32string_view(lines).substr(space + 1));
                space = text.npos;
            } else if (m_breakAnywhere) {
                used = divideWord(text, at, lines, most);
            }
        }
        if (c == U' ' && !staysTogether(text, at)) space = lines.size();
        lines += c;
        if (c != U'\n') used += advance;
        before = c;
    }
    return lines;
}

// Breaks the word that fills the last line, before the letter at `next`: at its own hyphen or between
// syllables, if one of them fits, else right before that letter. Returns the width of the part that is in the
// new line.
float BitmapLabel::divideWord(const std::u32string& text, size_t next, std::u32string& lines,
                              float most) const {
    const size_t feed = lines.rfind(U'\n'), begin = feed == lines.npos ? 0 : feed + 1;
    const std::u32string word = lines.substr(begin);
    const size_t wordInText = next - word.size();
    const auto divide = [&](size_t letters, std::u32string_view end) {
        lines.insert(begin + letters, end);
        return widthOf(std::u32string_view(word).substr(letters));
    };
    for (size_t i = word.size(); i > 0; --i)
        if (isJoint(text, wordInText + i - 1)) return divide(i, U"\n");
    for (size_t i = word.size(); i > 0; --i) {
        if (!beginsSyllable(text, wordInText, wordInText + i)) continue;
        const float width = widthOf(std::u32string_view(word).substr(0, i)) + widthOf(U"-");
        if (width <= most) return divide(i, U"-\n");
    }
    return divide(word.size(), U"\n");
}

void BitmapLabel::makeGlyphs(const std::u32string& lines) {
    size_t count = 0;
    float pen = 0;
    char32_t before = 0;
    m_lineWidths.clear();
    for (char32_t c : lines) {
        if (c == U'\n') {
            m_lineWidths.push_back(std::exchange(pen, 0));
            before = 0;
            continue;
        }
        const BitmapFont::Glyph* glyph = m_font->glyph(c);
        if (!glyph) continue;
        pen += m_font->kerning(before, c);
        before = c;
        if (count == m_glyphs.size()) {
            m_glyphs.push_back({.sprite = Sprite::create(m_font->texture(), Rect())});
            m_glyphs.back().sprite->setAnchor({0, 1});
            addChild(m_glyphs.back().sprite);
        }
        Glyph& placed = m_glyphs[count++];
        placed.sprite->setTextureRect(glyph->x, glyph->y, glyph->width, glyph->height);
        placed.line = int(m_lineWidths.size());
        placed.x = pen + glyph->offsetX;
        placed.below = glyph->offsetY;
        pen += glyph->advance;
    }
    m_lineWidths.push_back(pen);
    while (m_glyphs.size() > count) {
        m_glyphs.back().sprite->remove();
        m_glyphs.pop_back();
    }
    setContentSize({std::ranges::max(m_lineWidths), m_font->lineHeight() * float(m_lineWidths.size())});
    alignLines();
}

void BitmapLabel::alignLines() {
    Size size = getContentSize();
    const float partAtLeft = float(m_alignment) / 2;  // of the free space: none, half or all
    for (const Glyph& glyph : m_glyphs) {
        float left = (size.width - m_lineWidths[size_t(glyph.line)]) * partAtLeft;
        float top = size.height - m_font->lineHeight() * float(glyph.line) - glyph.below;
        glyph.sprite->setPosition(Point{std::floor(left) + glyph.x, top});
    }
}

}  // namespace engine
