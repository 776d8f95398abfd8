// The fonts of outline texts. A character is drawn with the first font that has it, unless another is
// preferred.
#pragma once

#include <hb.h>

#include <cstdint>
#include <memory>
#include <unordered_map>
#include <vector>

#include "engine/render/Texture.h"

namespace engine {

// A glyph's picture on a shared page, in pixels. Its upper left corner is drawn `left` to the right of the
// pen, and `top` above the baseline.
struct GlyphPicture {
    Texture* page = nullptr;  // null for blanks
    int x = 0, y = 0, width = 0, height = 0, left = 0, top = 0;
};

// How letters are drawn: titles and buttons have heavy ones, over a dark edge.
enum class Stroke : uint8_t { Plain, Heavy, Edge };

class Fonts {
public:
    static Fonts& shared();

    // Has to be true before `sized` and `picture` are called.
    bool hasAny();
    // Returns the index of the font that draws a character; 0 if no font has it. `preferred` is tried first.
    int fontFor(char32_t character, int preferred = 0);
    // Whether a font has the character.
    bool canDraw(char32_t character);
    // The font that shapes texts of this size, in pixels. Another call of `sized` or `picture` may change it.
    hb_font_t* sized(int font, float size);
    // Valid until the next call, so call this again whenever you draw.
    const GlyphPicture& picture(int font, float size, uint32_t glyph, Stroke stroke = Stroke::Plain);

private:
    struct Font;
    struct Page;
    bool openNext();  // opens another font, when a letter is missing in the open ones; false: no more
    GlyphPicture draw(int font, float size, uint32_t glyph, Stroke stroke);
    Page& pageWithRoom(int width, int height);

    std::vector<std::unique_ptr<Font>> m_fonts;
    std::vector<std::unique_ptr<Page>> m_pages;
    size_t m_tried = 0;  // number of font files that were opened, or are missing or broken
    std::unordered_map<uint64_t, GlyphPicture> m_pictures;
};

}  // namespace engine
