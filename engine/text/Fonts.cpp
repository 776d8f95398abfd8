// `picture` draws a glyph at its first use, and stores it on a page with many others.
#include "engine/text/Fonts.h"

#include <ft2build.h>
#include FT_FREETYPE_H
#include FT_GLYPH_H
#include FT_OUTLINE_H
#include FT_STROKER_H
#include FT_TRUETYPE_TABLES_H
#include <hb-ft.h>

#include <cstring>

#include "engine/base/Log.h"
#include "engine/files/Files.h"

namespace engine {

namespace {
// Font files, in the order in which they are searched. The last is large, and has a face for each country:
// this one centres punctuation marks in their square, as in Taiwan and Hong Kong.
struct File {
    const char* name;
    int face = 0;
};
constexpr File files[] = {
    {"font/rounded.ttf"}, {"font/arabic.ttf"}, {"font/DejaVuSans.ttf"}, {"font/NotoSansCJK-Regular.ttc", 3}};

constexpr int pageSize = 1024;
constexpr int gap = 1;           // between the glyphs on a page, so that none shines through beside another
constexpr size_t mostPages = 8;  // of 4 MB each; room for some ten thousand glyphs
constexpr int loadFlags = FT_LOAD_TARGET_LIGHT;

// Parts of the font size. They make letters as strong as those of the bitmap fonts, which may be beside them.
constexpr float edgeWidth = 2.5f / 32, addedWeight = 1.5f / 32;
constexpr int heavyFrom = 700;  // fonts of this weight aren't made heavier

int in64ths(float pixels) { return int(pixels * 64); }  // FreeType's unit
}  // namespace

struct Fonts::Font {
    std::string bytes;  // FreeType reads from them for as long as the font is open
    FT_Face face = nullptr;
    hb_font_t* shaper = nullptr;
    int size = 0;  // in 64ths of a pixel
    bool isHeavy = false;

    bool has(char32_t character) const { return FT_Get_Char_Index(face, character) != 0; }
    void setSize(int to) {
        if (to == size) return;
        size = to;
        FT_Set_Char_Size(face, 0, to, 72, 72);
        hb_ft_font_changed(shaper);
    }
};

// A texture with the pictures of many glyphs, filled in rows from the top.
struct Fonts::Page {
    Ptr<Texture> texture;
    int x = 0, y = 0, rowHeight = 0;  // where the next picture is placed, and the height of that row

    // Begins a new row if this one is full. False if the page is full.
    bool makeRoom(int width, int height) {
        if (x + width > pageSize) {
            x = 0;
            y += rowHeight;
            rowHeight = 0;
        }
        return y + height <= pageSize;
    }
};

Fonts& Fonts::shared() {
    static auto* fonts = new Fonts;  // labels may be deleted at exit
    return *fonts;
}

bool Fonts::openNext() {
    static FT_Library library = nullptr;
    if (!library && FT_Init_FreeType(&library)) return false;
    while (m_tried < std::size(files)) {
        const File& file = files[m_tried++];
        auto bytes = readFile(file.name);
        if (!bytes) {
            log("font missing: %s", file.name);
            continue;
        }
        auto font = std::make_unique<Font>();
        font->bytes = std::move(*bytes);
        if (FT_New_Memory_Face(library, reinterpret_cast<const FT_Byte*>(font->bytes.data()),
                               FT_Long(font->bytes.size()), file.face, &font->face)) {
            log("font broken: %s", file.name);
            continue;
        }
        font->shaper = hb_ft_font_create_referenced(font->face);
        hb_ft_font_set_load_flags(font->shaper, loadFlags);
        const auto* style = static_cast<TT_OS2*>(FT_Get_Sfnt_Table(font->face, FT_SFNT_OS2));
        font->isHeavy = style && style->usWeightClass >= heavyFrom;
        m_fonts.push_back(std::move(font));
        return true;
    }
    return false;
}

bool Fonts::hasAny() { return !m_fonts.empty() || openNext(); }

int Fonts::fontFor(char32_t character, int preferred) {
    if (preferred && m_fonts[size_t(preferred)]->has(character)) return preferred;
    for (size_t i = 0; i < m_fonts.size() || openNext(); ++i)
        if (m_fonts[i]->has(character)) return int(i);
    return 0;
}

bool Fonts::canDraw(char32_t character) {
    return hasAny() && m_fonts[size_t(fontFor(character))]->has(character);
}

hb_font_t* Fonts::sized(int font, float size) {
    m_fonts[size_t(font)]->setSize(in64ths(size));
    return m_fonts[size_t(font)]->shaper;
}

Fonts::Page& Fonts::pageWithRoom(int width, int height) {
    if (!m_pages.empty() && m_pages.back()->makeRoom(width, height)) return *m_pages.back();
    if (m_pages.size() == mostPages) {
        // All pages are full, for instance after a long chat in many sizes. Glyphs that are still on the
        // screen are made again when they are drawn.
        Renderer::shared().flush();
        m_pictures.clear();
        m_pages.clear();
    }
    Image* blank = Image::create(pageSize, pageSize, 4);
    blank->premultiply();
    m_pages.push_back(std::make_unique<Page>(Page{Texture::create(*blank)}));
    return *m_pages.back();
}

const GlyphPicture& Fonts::picture(int font, float size, uint32_t glyph, Stroke stroke) {
    // 8 bits for the font, 24 for the size, 8 for the stroke; fonts have at most 65'536 glyphs.
    uint64_t key = uint64_t(font) << 56 | uint64_t(uint32_t(in64ths(size)) & 0xffffff) << 32 |
                   uint64_t(stroke) << 24 | glyph;
    if (auto known = m_pictures.find(key); known != m_pictures.end()) return known->second;
    // `draw` may clear m_pictures to make space, so this picture is added afterwards.
    GlyphPicture picture = draw(font, size, glyph, stroke);
    return m_pictures[key] = picture;
}

GlyphPicture Fonts::draw(int font, float size, uint32_t glyph, Stroke stroke) {
    Font& from = *m_fonts[size_t(font)];
    from.setSize(in64ths(size));
    if (FT_Load_Glyph(from.face, glyph, loadFlags)) return {};
    FT_GlyphSlot slot = from.face->glyph;
    // The first font has its … at half height, as in Japanese: moves it down to the baseline.
    if (font == 0 && glyph == FT_Get_Char_Index(from.face, U'…') && slot->format == FT_GLYPH_FORMAT_OUTLINE) {
        FT_BBox box;
        FT_Outline_Get_CBox(&slot->outline, &box);
        FT_Outline_Translate(&slot->outline, 0, -box.yMin);
    }
    if (stroke != Stroke::Plain && !from.isHeavy && slot->format == FT_GLYPH_FORMAT_OUTLINE) {
        const FT_Pos weight = in64ths(size * addedWeight);
        FT_Outline_Embolden(&slot->outline, weight);
        FT_Outline_Translate(&slot->outline, -weight / 2, -weight / 2);
    }
    FT_Glyph shape = nullptr;
    if (FT_Get_Glyph(slot, &shape)) return {};
    constexpr bool replacesShape = true;
    if (stroke == Stroke::Edge) {
        FT_Stroker stroker = nullptr;
        FT_Stroker_New(slot->library, &stroker);
        FT_Stroker_Set(stroker, in64ths(size * edgeWidth), FT_STROKER_LINECAP_ROUND,
                       FT_STROKER_LINEJOIN_ROUND, 0);
        constexpr bool inside = false;
        FT_Glyph_StrokeBorder(&shape, stroker, inside, replacesShape);
        FT_Stroker_Done(stroker);
    }
    const bool isDrawn = !FT_Glyph_To_Bitmap(&shape, FT_RENDER_MODE_NORMAL, nullptr, replacesShape);
    const std::unique_ptr<FT_GlyphRec_, void (*)(FT_Glyph)> owner(shape, FT_Done_Glyph);
    if (!isDrawn) return {};
    const auto* drawn = reinterpret_cast<FT_BitmapGlyph>(shape);
    const FT_Bitmap& bitmap = drawn->bitmap;
    int width = int(bitmap.width), height = int(bitmap.rows);
    if (width == 0 || height == 0 || width + gap > pageSize || height + gap > pageSize) return {};

    // White, with the colours multiplied by alpha.
    Image* image = Image::create(width, height, 4);
    for (int y = 0; y < height; ++y)
        for (int x = 0; x < width; ++x)
            std::memset(image->pixels() + (size_t(y) * width + x) * 4, bitmap.buffer[y * bitmap.pitch + x],
                        4);
    Page& page = pageWithRoom(width + gap, height + gap);
    page.texture->replace(page.x, page.y, *image);
    const GlyphPicture picture{.page = page.texture,
                               .x = page.x,
                               .y = page.y,
                               .width = width,
                               .height = height,
                               .left = drawn->left,
                               .top = drawn->top};
    page.x += width + gap;
    page.rowHeight = std::max(page.rowHeight, height + gap);
    return picture;
}

}  // namespace engine
