// Turns a text into glyphs with positions: line breaks, reading direction, joined letters, fonts.
#pragma once

#include <cstdint>
#include <string_view>
#include <vector>

#include "engine/base/Geometry.h"

namespace engine {

struct PlacedGlyph {
    int font;        // as `Fonts::fontFor` returns it
    uint32_t glyph;  // the glyph's number in this font
    int line;
    float x, y;  // position of the pen, from the line's beginning and above the baseline
};

struct TextLayout {
    std::vector<PlacedGlyph> glyphs;  // in drawing order, line by line
    std::vector<float> lineWidths;
    float lineHeight = 0;
    Size size;             // in whole units
    float widestWord = 0;  // only of wrapped texts

    // Every line is 1.15 x the font size high, rounded up, whatever its glyphs.
    static float lineHeightOf(float fontSize);
    // Wraps the text at the width; 0: only at line feeds. Digits look like those of the bitmap fonts if
    // `heavy`, else like the ideographs beside them. If `even`, all lines are about equally long.
    static TextLayout make(std::string_view utf8, float fontSize, float width, bool heavy = false,
                           bool even = false);
};

}  // namespace engine
