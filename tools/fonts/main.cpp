// Draws the bitmap fonts: fonts FOLDER HEAVY.ttf PLAIN.ttf
#include <hb-ft.h>
#include FT_FREETYPE_H
#include FT_GLYPH_H
#include FT_OUTLINE_H
#include FT_STROKER_H

#include <algorithm>
#include <cmath>
#include <cstdio>

#include "engine/base/Color.h"
#include "engine/files/Files.h"
#include "engine/render/Image.h"

using namespace engine;

namespace {

// The size of a label is the height of its lines. The letters are as large as they can be without touching
// the next line, so that they are easy to read. Labels of 18 to 40 units look clean.
constexpr int lineHeight = 38, baseline = 32;
constexpr int pageWidth = 1024;
constexpr Color3 ink{0x3B, 0x2A, 0x3A};  // the colour of outlines in the game's pictures

// Latin, Greek and Cyrillic with what their languages add, digits, punctuation, money and a few signs.
constexpr std::pair<int, int> selection[] = {
    {0x20, 0x7E},     {0xA0, 0x17F},    {0x218, 0x21B},   {0x384, 0x3CE},   {0x400, 0x45F},
    {0x490, 0x491},   {0x1E80, 0x1E85}, {0x1E9E, 0x1E9E}, {0x2010, 0x2026}, {0x2030, 0x2030},
    {0x2039, 0x203A}, {0x20AC, 0x20AC}, {0x20BD, 0x20BD}, {0x2116, 0x2116}, {0x2122, 0x2122},
    {0x2190, 0x2193}, {0x2212, 0x2212}, {0x221E, 0x221E}};

// French texts have this space before some signs, but not every font has it.
constexpr int narrowSpace = 0x202F;

struct Glyph {
    int id = 0, advance = 0;
    int left = 0, top = 0, width = 0, height = 0;  // from the pen on the baseline, y up
    std::vector<uint8_t> picture;                  // four bytes a pixel
    int x = 0, y = 0;
};

class Font {
public:
    // Makes thin strokes, which are hard to read in small texts, wider by `growth` pixels.
    Font(const char* file, int size, float outline, float growth)
        : m_size(size), m_outline(outline), m_growth(growth) {
        if (FT_Init_FreeType(&m_library) || FT_New_Face(m_library, file, 0, &m_face)) return;
        FT_Set_Pixel_Sizes(m_face, 0, FT_UInt(size));
        FT_Stroker_New(m_library, &m_stroker);
        FT_Stroker_Set(m_stroker, FT_Fixed(outline * 64), FT_STROKER_LINECAP_ROUND, FT_STROKER_LINEJOIN_ROUND,
                       0);
        for (auto [first, last] : selection)
            for (int id = first; id <= last; ++id)
                if (FT_Get_Char_Index(m_face, FT_ULong(id))) m_glyphs.push_back(draw(id));
        // This typeface has its … at half height, as Japanese writes it.
        auto glyph = [&](int id) { return std::ranges::find(m_glyphs, id, &Glyph::id); };
        if (auto dots = glyph(0x2026), stop = glyph('.'); dots != m_glyphs.end())
            dots->top = stop->top - stop->height + dots->height;
        Glyph space = draw(' ');
        space.id = narrowSpace;
        space.advance /= 2;
        m_glyphs.push_back(space);
    }
    ~Font() {
        FT_Stroker_Done(m_stroker);
        FT_Done_FreeType(m_library);
    }

    bool write(const std::string& folder, const std::string& name) {
        if (m_glyphs.empty()) return false;
        int height = place();
        Image* page = Image::create(pageWidth, height, 4);
        for (const Glyph& g : m_glyphs)
            for (int row = 0; row < g.height; ++row)
                std::copy_n(&g.picture[size_t(row) * g.width * 4], size_t(g.width) * 4,
                            page->pixels() + (size_t(g.y + row) * pageWidth + g.x) * 4);
        return page->savePng(folder + "/" + name + ".png") &&
               writeFile(folder + "/" + name + ".fnt", list(name, height));
    }

private:
    Glyph draw(int id) {
        Glyph g{.id = id};
        if (FT_Load_Char(m_face, FT_ULong(id), FT_LOAD_TARGET_LIGHT)) return g;
        g.advance = int((m_face->glyph->advance.x + 32) >> 6);
        FT_Outline* letter = &m_face->glyph->outline;
        FT_Outline_Embolden(letter, FT_Pos(m_growth * 64));
        FT_Outline_Translate(letter, FT_Pos(m_growth * -32), FT_Pos(m_growth * -32));
        FT_Glyph fill = nullptr, edge = nullptr;
        FT_Get_Glyph(m_face->glyph, &fill);
        FT_Glyph_Copy(fill, &edge);
        if (m_outline > 0) FT_Glyph_StrokeBorder(&edge, m_stroker, false, true);
        FT_Glyph_To_Bitmap(&fill, FT_RENDER_MODE_NORMAL, nullptr, true);
        FT_Glyph_To_Bitmap(&edge, FT_RENDER_MODE_NORMAL, nullptr, true);

        auto* outer = reinterpret_cast<FT_BitmapGlyph>(edge);
        g.left = outer->left;
        g.top = outer->top;
        g.width = int(outer->bitmap.width);
        g.height = int(outer->bitmap.rows);
        g.picture.resize(size_t(g.width) * g.height * 4);
        for (int y = 0; y < g.height; ++y)
            for (int x = 0; x < g.width; ++x) {
                int white = coverage(fill, g.left + x, g.top - y);
                int dark = m_outline > 0 ? coverage(edge, g.left + x, g.top - y) * (255 - white) / 255 : 0;
                uint8_t* p = &g.picture[(size_t(y) * g.width + x) * 4];
                int alpha = white + dark;
                auto mix = [&](int shade) {
                    return uint8_t(alpha ? (255 * white + shade * dark) / alpha : 255);
                };
                p[0] = mix(ink.r), p[1] = mix(ink.g), p[2] = mix(ink.b), p[3] = uint8_t(alpha);
            }
        FT_Done_Glyph(fill);
        FT_Done_Glyph(edge);
        return g;
    }

    static int coverage(FT_Glyph glyph, int x, int y) {
        auto* drawn = reinterpret_cast<FT_BitmapGlyph>(glyph);
        int column = x - drawn->left, row = drawn->top - y;
        bool inside =
            column >= 0 && row >= 0 && column < int(drawn->bitmap.width) && row < int(drawn->bitmap.rows);
        return inside ? drawn->bitmap.buffer[row * drawn->bitmap.pitch + column] : 0;
    }

    // Arranges the glyphs on a page in rows, the highest first. Returns the height of the page.
    int place() {
        std::vector<Glyph*> order;
        for (Glyph& g : m_glyphs) order.push_back(&g);
        std::stable_sort(order.begin(), order.end(),
                         [](Glyph* a, Glyph* b) { return a->height > b->height; });
        int x = 1, y = 1, row = 0;
        for (Glyph* g : order) {
            if (x + g->width + 1 > pageWidth) {
                x = 1;
                y += row + 1;
                row = 0;
            }
            g->x = x;
            g->y = y;
            x += g->width + 1;
            row = std::max(row, g->height);
        }
        return y + row + 1;
    }

    std::string list(const std::string& name, int height) {
        std::string text;
        char line[200];
        auto put = [&](const char* format, auto... values) {
            std::snprintf(line, sizeof line, format, values...);
            text += line;
        };
        put("info face=\"%s\" size=%d\n", name.c_str(), m_size);
        put("common lineHeight=%d base=%d scaleW=%d scaleH=%d pages=1\n", lineHeight, baseline, pageWidth,
            height);
        put("page id=0 file=\"%s.png\"\n", name.c_str());
        put("style outline=%d\n", int(std::ceil(m_outline)));
        put("chars count=%d\n", int(m_glyphs.size()));
        for (const Glyph& g : m_glyphs)
            put("char id=%d x=%d y=%d width=%d height=%d xoffset=%d yoffset=%d xadvance=%d page=0\n", g.id,
                g.x, g.y, g.width, g.height, g.left, baseline - g.top, g.advance);
        hb_font_t* shaper = hb_ft_font_create_referenced(m_face);
        for (char first = 'A'; first <= 'z'; ++first)
            for (char second = 'A'; second <= 'z'; ++second)
                if (int by = kerning(shaper, first, second))
                    put("kerning first=%d second=%d amount=%d\n", first, second, by);
        hb_font_destroy(shaper);
        return text;
    }

    // By how many pixels the second letter moves away from the first: negative if it moves towards it.
    static int kerning(hb_font_t* shaper, char first, char second) {
        const char pair[] = {first, second};
        auto widthOf = [&](hb_feature_t feature) {
            hb_buffer_t* buffer = hb_buffer_create();
            hb_buffer_add_utf8(buffer, pair, 2, 0, 2);
            hb_buffer_guess_segment_properties(buffer);
            hb_shape(shaper, buffer, &feature, 1);
            unsigned count = 0;
            int width = 0;
            const hb_glyph_position_t* places = hb_buffer_get_glyph_positions(buffer, &count);
            for (unsigned i = 0; i < count; ++i) width += places[i].x_advance;
            hb_buffer_destroy(buffer);
            return width;
        };
        const hb_tag_t tag = HB_TAG('k', 'e', 'r', 'n');
        return (widthOf({tag, 1, 0, 2}) - widthOf({tag, 0, 0, 2})) / 64;
    }

    FT_Library m_library = nullptr;
    FT_Face m_face = nullptr;
    FT_Stroker m_stroker = nullptr;
    int m_size;  // size of an em, in pixels
    float m_outline, m_growth;
    std::vector<Glyph> m_glyphs;
};

}  // namespace

int main(int argc, char** argv) {
    if (argc != 4) {
        std::fprintf(stderr, "fonts FOLDER HEAVY.ttf PLAIN.ttf\n");
        return 2;
    }
    std::string folder = argv[1];
    bool written = makeFolder(folder) && Font(argv[2], 37, 2.5f, 0).write(folder, "font_1") &&
                   Font(argv[3], 35, 0, 0.9f).write(folder, "font_2");
    if (!written)
        std::fprintf(stderr, "fonts: nothing written to %s: folder or font files can't be used\n", argv[1]);
    return written ? 0 : 1;
}
