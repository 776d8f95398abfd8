// A picture in main memory.
#pragma once

#include <cstdint>
#include <string_view>
#include <vector>

#include "engine/base/Ref.h"

namespace engine {

class Image : public Ref {
public:
    // By content, never by name: PNG, JPEG, PVR and packed PVR. Null when it doesn't decode.
    static Image* create(std::string_view bytes);
    // From pixels, top row first, 3 or 4 bytes each.
    static Image* create(int width, int height, int bytesPerPixel, const uint8_t* pixels = nullptr);

    int getWidth() const { return m_width; }
    int getHeight() const { return m_height; }
    int getBytesPerPixel() const { return m_bytesPerPixel; }
    bool hasAlpha() const { return m_bytesPerPixel == 4; }
    uint8_t* pixels() { return m_pixels.data(); }
    const uint8_t* pixels() const { return m_pixels.data(); }
    size_t rowBytes() const { return size_t(m_width) * m_bytesPerPixel; }

    // The colours are multiplied by alpha already, as PVR art is drawn; or will be when a texture is made
    // (PNG).
    bool isPremultiplied() const { return m_premultiplied; }
    bool becomesPremultiplied() const { return m_becomesPremultiplied; }
    void premultiply();

    bool savePng(const std::string& path) const;

private:
    friend Image* readPvr(std::string_view bytes);
    int m_width = 0, m_height = 0, m_bytesPerPixel = 4;
    bool m_premultiplied = false, m_becomesPremultiplied = false;
    std::vector<uint8_t> m_pixels;
};

// Uncompressed PVR files of version 2 and 3, plain or inside a "CCZ!" packet. Null when broken.
Image* readPvr(std::string_view bytes);
bool isPvr(std::string_view bytes);

}  // namespace engine
