// Begin reading at `TextLayout::make`, at the end: it breaks the lines, divides each into runs of one font
// and direction, and places their glyphs.
#include "engine/text/TextLayout.h"

#include <fribidi.h>

#include <numeric>

#include "engine/base/Utf8.h"
#include "engine/base/WholeWords.h"
#include "engine/text/EvenLines.h"
#include "engine/text/Fonts.h"

namespace engine {

namespace {

// Characters in a row that are shaped together.
struct Run {
    size_t begin, end;
    int font;
    FriBidiLevel level;  // odd: read from right to left
};

float inPixels(hb_position_t position) { return float(position) / 64; }

bool isDigit(char32_t c) { return c >= '0' && c <= '9'; }

// Chinese, Japanese and Korean characters, between which a line may end without a space.
bool isIdeograph(char32_t c) {
    return (c >= 0x2E80 && c < 0xA4D0) || (c >= 0xAC00 && c < 0xD7B0) || (c >= 0xF900 && c < 0xFB00) ||
           (c >= 0xFF00 && c < 0xFFE0) || c >= 0x20000;
}

// "+20" and "20%" are read from left to right, also where the words around them aren't.
bool belongsToNumber(const std::u32string& text, size_t i) {
    if (isDigit(text[i])) return true;
    const char32_t before = i > 0 ? text[i - 1] : U' ', after = i + 1 < text.size() ? text[i + 1] : U' ';
    if (text[i] == U'%') return isDigit(before);
    return (text[i] == U'+' || text[i] == U'-') && isDigit(after) && (before == U' ' || before == U'(');
}

// The text between two line feeds.
struct Paragraph {
    std::u32string text;
    // For each character:
    std::vector<FriBidiLevel> levels;
    std::vector<int> fonts;
    std::vector<hb_script_t> scripts;

    Paragraph(std::u32string content, bool heavy)
        : text(std::move(content)), levels(text.size()), fonts(text.size()), scripts(text.size()) {
        if (text.empty()) return;
        findLevels();
        findFonts(heavy);
    }

    // Finds out which characters are read from right to left: those of an odd level.
    void findLevels() {
        const auto length = FriBidiStrIndex(text.size());
        const auto* characters = reinterpret_cast<const FriBidiChar*>(text.data());
        std::vector<FriBidiCharType> types(text.size());
        std::vector<FriBidiBracketType> brackets(text.size());
        fribidi_get_bidi_types(characters, length, types.data());
        fribidi_get_bracket_types(characters, length, types.data(), brackets.data());
        for (size_t i = 0; i < text.size(); ++i)
            if (belongsToNumber(text, i)) types[i] = FRIBIDI_TYPE_EN;
        // A sentence with letters that are read from right to left is read so as a whole, even if it begins
        // with a foreign name or a number.
        FriBidiParType direction = FRIBIDI_PAR_ON;
        for (FriBidiCharType type : types)
            if (FRIBIDI_IS_RTL(type) && FRIBIDI_IS_LETTER(type)) direction = FRIBIDI_PAR_RTL;
        if (!fribidi_get_par_embedding_levels_ex(types.data(), brackets.data(), length, &direction,
                                                 levels.data()))
            std::fill(levels.begin(), levels.end(), FriBidiLevel(0));
    }

    void findFonts(bool heavy) {
        // Digits and names between ideographs use the font of these: in another they would look stressed.
        // Heavy texts look like those of the bitmap fonts.
        const auto ideograph = std::find_if(text.begin(), text.end(), isIdeograph);
        const int common = heavy || ideograph == text.end() ? 0 : Fonts::shared().fontFor(*ideograph);

        constexpr char32_t firstChineseSign = 0x3000;
        hb_unicode_funcs_t* unicode = hb_unicode_funcs_get_default();
        hb_script_t script = HB_SCRIPT_LATIN;
        for (size_t i = 0; i < text.size(); ++i) {
            hb_script_t own = hb_unicode_script(unicode, text[i]);
            const bool shared = own == HB_SCRIPT_COMMON || own == HB_SCRIPT_INHERITED;
            if (!shared) script = own;
            scripts[i] = script;
            // Blanks and signs stay in the font of the word before them, if it has them. Digits look the same
            // behind any word.
            const bool follows = shared && i > 0 && text[i] < firstChineseSign && !belongsToNumber(text, i);
            fonts[i] = Fonts::shared().fontFor(text[i], follows ? fonts[i - 1] : common);
        }
    }

    std::vector<Run> runs(size_t begin, size_t end) const {
        std::vector<Run> found;
        for (size_t i = begin; i < end; ++i) {
            bool same = i > begin && fonts[i] == fonts[i - 1] && levels[i] == levels[i - 1] &&
                        scripts[i] == scripts[i - 1];
            if (same)
                found.back().end = i + 1;
            else
                found.push_back({i, i + 1, fonts[i], levels[i]});
        }
        return found;
    }

    // Calls `f` for each glyph of the run, from left to right: with its number in the font, the index of its
    // first character, and its offset and width.
    template <class F>
    void shape(const Run& run, float size, F&& f) const {
        static hb_buffer_t* buffer = hb_buffer_create();
        hb_buffer_clear_contents(buffer);
        hb_buffer_add_utf32(buffer, reinterpret_cast<const uint32_t*>(text.data()), int(text.size()),
                            unsigned(run.begin), int(run.end - run.begin));
        hb_buffer_set_direction(buffer, run.level % 2 ? HB_DIRECTION_RTL : HB_DIRECTION_LTR);
        hb_buffer_set_script(buffer, scripts[run.begin]);
        hb_buffer_guess_segment_properties(buffer);
        hb_shape(Fonts::shared().sized(run.font, size), buffer, nullptr, 0);
        unsigned count = 0;
        const hb_glyph_info_t* glyphs = hb_buffer_get_glyph_infos(buffer, &count);
        const hb_glyph_position_t* positions = hb_buffer_get_glyph_positions(buffer, &count);
        for (unsigned i = 0; i < count; ++i) f(glyphs[i].codepoint, glyphs[i].cluster, positions[i]);
    }

    // Returns the width of each character: 0 for a character that is joined to the one before.
    std::vector<float> advances(float size) const {
        std::vector<float> widths(text.size());
        for (const Run& run : runs(0, text.size()))
            shape(run, size, [&](uint32_t, uint32_t character, const hb_glyph_position_t& position) {
                widths[character] += inPixels(position.x_advance);
            });
        return widths;
    }
};

bool isOneOf(std::u32string_view characters, char32_t c) { return characters.find(c) != characters.npos; }
// Whether a line mustn't begin with this: punctuation, and Chinese words that belong to the word before.
bool mustNotBegin(char32_t c) { return isOneOf(U"%!?:;»、。，．！？：；）」』】〉》”’…ー的了嗎呢吧們", c); }
bool mustNotEnd(char32_t c) { return isOneOf(U"「『（【〈《“‘", c); }

bool mayBreakBefore(const std::u32string& text, size_t i) {
    char32_t before = text[i - 1], c = text[i];
    if (c == U' ' || mustNotBegin(c) || mustNotEnd(before)) return false;
    if (isIdeograph(c) && (isDigit(before) || before == c)) return false;  // stays with its number or double
    return before == U' ' || before == U'-' || isIdeograph(before) || isIdeograph(c);
}

// Tells before which characters a line may end.
std::vector<bool> chancesIn(const std::u32string& text) {
    std::vector<bool> chances(text.size());
    for (size_t i = 1; i < text.size(); ++i) chances[i] = mayBreakBefore(text, i);
    for (size_t i = 0, length = 1; i < text.size(); i += length) {
        length = isIdeograph(text[i]) ? wholeWordAt(text, i) : 1;
        std::fill_n(chances.begin() + long(i) + 1, length - 1, false);
    }
    return chances;
}

// A paragraph that can be broken into lines.
struct Breakable {
    const std::u32string& text;
    std::vector<float> advances;  // see Paragraph::advances
    std::vector<bool> chances;    // see `chancesIn`
};

// Returns the end of each line: the index behind its last character.
std::vector<size_t> breakLines(const Breakable& paragraph, float width) {
    const auto& [text, advances, chances] = paragraph;
    std::vector<size_t> ends;
    size_t begin = 0, chance = 0;
    float used = 0;
    for (size_t i = 0; i < text.size(); ++i) {
        if (i > begin && chances[i]) chance = i;
        // Spaces may extend beyond the edge; a word that is too long breaks anywhere.
        if (i > begin && text[i] != U' ' && advances[i] > 0 && used + advances[i] > width) {
            size_t end = chance > begin ? chance : i;
            ends.push_back(end);
            begin = end;
            used = 0;
            for (size_t k = begin; k < i; ++k) used += advances[k];
        }
        used += advances[i];
    }
    // If the last line is a single ideograph, the word before it moves there, too.
    const auto isLetter = [](char32_t c) { return c != U' ' && !mustNotBegin(c); };
    if (!ends.empty() && isIdeograph(text[ends.back()]) &&
        std::count_if(text.begin() + long(ends.back()), text.end(), isLetter) < 2) {
        const size_t first = ends.size() > 1 ? ends[ends.size() - 2] : 0;
        size_t earlier = ends.back() - 1;
        while (earlier > first && !chances[earlier]) --earlier;
        if (earlier > first) ends.back() = earlier;
    }
    ends.push_back(text.size());
    return ends;
}

float widestWordOf(const Breakable& paragraph) {
    const auto& [text, advances, chances] = paragraph;
    float widest = 0, word = 0;
    for (size_t i = 0; i < text.size(); ++i) {
        if (chances[i]) word = 0;
        word += advances[i];
        if (text[i] != U' ') widest = std::max(widest, word);
    }
    return widest;
}

// Returns where to break a text into two lines of about the same length so that the first ends with a part of
// the sentence, at a comma for instance; 0 if there is no such place.
size_t endOfPart(const Breakable& paragraph, float width) {
    const auto& [text, advances, chances] = paragraph;
    const float all = std::accumulate(advances.begin(), advances.end(), 0.f);
    size_t best = 0;
    float longerOfBest = width;
    float first = 0;  // width of the first line if it ends before i
    for (size_t i = 1; i < text.size(); ++i) {
        first += advances[i - 1];
        const char32_t before = text[i - 1] == U' ' && i > 1 ? text[i - 2] : text[i - 1];
        const float longer = std::max(first, all - first);
        if (!chances[i] || longer > longerOfBest || !isOneOf(U",.!?:;،؛؟。，！？：；", before)) continue;
        best = i;
        longerOfBest = longer;
    }
    return best;
}

// Breaks the text into no more lines than `breakLines` does, but about equally long, if `even` or if the last
// one would be too short.
std::vector<size_t> breakFairly(const Breakable& paragraph, float width, bool even) {
    const std::vector<size_t> ends = breakLines(paragraph, width);
    const size_t lines = ends.size();
    if (lines < 2) return ends;
    const auto& [text, advances, chances] = paragraph;
    const float lastWidth = std::accumulate(advances.begin() + long(ends[lines - 2]), advances.end(), 0.f);
    // Chinese has the higher limit, since there the first of two even lines can often end with a part of the
    // sentence.
    const float minLastLine =
        std::ranges::any_of(text, isIdeograph) ? minLastLineOfIdeographs : minLastLineOfWords;
    if (!even && lastWidth >= width * minLastLine) return ends;
    const auto fits = [&](float tried) { return breakLines(paragraph, tried).size() <= lines; };
    const float narrowest = narrowestWidth(widestWordOf(paragraph), width, fits);
    constexpr float mostUneven = 1.25f;  // length of a line, in parts of `narrowest`
    if (lines == 2)
        if (const size_t end = endOfPart(paragraph, std::min(width, narrowest * mostUneven)))
            return {end, text.size()};
    return breakLines(paragraph, narrowest);
}

// Puts runs into the order in which they are seen from left to right: for each level, from the highest down,
// all neighbouring runs of at least this level are reversed.
void reorder(std::vector<Run>& runs) {
    int highest = 0;
    for (const Run& run : runs) highest = std::max(highest, int(run.level));
    for (int level = highest; level > 0; --level)
        for (size_t i = 0; i < runs.size(); ++i) {
            if (runs[i].level < level) continue;
            size_t end = i;
            while (end < runs.size() && runs[end].level >= level) ++end;
            std::reverse(runs.begin() + long(i), runs.begin() + long(end));
            i = end;  // `runs[end]` has a lower level, and is skipped
        }
}

// Rounding errors aren't worth a whole unit.
float roundedUp(float length) { return std::ceil(length - 1e-3f); }

// Adds a line to the layout, and places its glyphs from left to right.
void addLine(TextLayout& layout, const Paragraph& paragraph, size_t begin, size_t end, float fontSize) {
    const int line = int(layout.lineWidths.size());
    float pen = 0;
    std::vector<Run> runs = paragraph.runs(begin, end);
    reorder(runs);
    for (const Run& run : runs)
        paragraph.shape(run, fontSize, [&](uint32_t glyph, uint32_t, const hb_glyph_position_t& p) {
            layout.glyphs.push_back({.font = run.font,
                                     .glyph = glyph,
                                     .line = line,
                                     .x = pen + inPixels(p.x_offset),
                                     .y = inPixels(p.y_offset)});
            pen += inPixels(p.x_advance);
        });
    layout.lineWidths.push_back(pen);
    layout.size.width = std::max(layout.size.width, roundedUp(pen));
}

}  // namespace

float TextLayout::lineHeightOf(float fontSize) { return roundedUp(fontSize * 1.15f); }

TextLayout TextLayout::make(std::string_view utf8, float fontSize, float width, bool heavy, bool even) {
    TextLayout layout;
    layout.lineHeight = lineHeightOf(fontSize);
    bool hasFonts = Fonts::shared().hasAny() && fontSize >= 1;

    std::u32string all = toUtf32(utf8);
    for (size_t at = 0; at <= all.size();) {
        size_t feed = std::min(all.find(U'\n', at), all.size());
        Paragraph paragraph(all.substr(at, feed - at), heavy);
        at = feed + 1;

        std::vector<size_t> ends{paragraph.text.size()};
        if (width > 0 && hasFonts) {
            const Breakable breakable{paragraph.text, paragraph.advances(fontSize),
                                      chancesIn(paragraph.text)};
            layout.widestWord = std::max(layout.widestWord, widestWordOf(breakable));
            ends = breakFairly(breakable, width, even);
        }
        size_t begin = 0;
        for (size_t end : ends) {
            // Spaces at the end of a broken line aren't drawn.
            const bool isBroken = end < paragraph.text.size();
            size_t shown = end;
            while (isBroken && shown > begin && paragraph.text[shown - 1] == U' ') --shown;
            if (!hasFonts) shown = begin;
            addLine(layout, paragraph, begin, shown, fontSize);
            begin = end;
        }
    }
    layout.size.height = layout.lineHeight * float(layout.lineWidths.size());
    return layout;
}

}  // namespace engine
