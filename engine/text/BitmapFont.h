// A bitmap font: one picture with all glyphs, and a list of where they are.
#pragma once

#include <map>
#include <string>
#include <unordered_map>

#include "engine/render/Texture.h"

namespace engine {

class BitmapFont : public Ref {
public:
    struct Glyph {
        float x = 0, y = 0, width = 0, height = 0;  // in the picture, from the top left
        float offsetX = 0, offsetY = 0;             // from the pen and the line's top, downwards
        // How far the pen moves for the next glyph.
        float advance = 0;
    };

    // Reads a font once, and then keeps it for ever. Null if it is missing or broken.
    static BitmapFont* load(const std::string& file);

    // Null if the font doesn't have the character.
    const Glyph* glyph(char32_t character) const;
    // Returns what is added to the distance between these two characters.
    float kerning(char32_t first, char32_t second) const;
    float lineHeight() const { return m_lineHeight; }
    Texture* texture() const { return m_texture; }
    bool isHeavy() const { return m_heavy; }  // whether letters have a dark edge

private:
    bool parse(const std::string& file);
    float m_lineHeight = 0;
    bool m_heavy = false;
    Ptr<Texture> m_texture;
    std::unordered_map<char32_t, Glyph> m_glyphs;
    std::map<std::pair<char32_t, char32_t>, float> m_kerning;
};

}  // namespace engine
