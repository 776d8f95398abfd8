// A picture in main memory.
#pragma once

#include <cstdint>
#include <memory>
#include <string_view>

#include "engine/base/Ref.h"

namespace engine {

class Image : public Ref {
public:
    // By content, never by name: PNG, JPEG, PVR and packed PVR. Null when it doesn't decode.
    static Image* create(std::string_view bytes);
    // From pixels, top row first, 3 or 4 bytes each. Without them it is black, or clear.
    static Image* create(int width, int height, int bytesPerPixel, const uint8_t* pixels = nullptr);
    // The first create for other threads, which have no pool: the caller gets the count.
    static Image* decode(std::string_view bytes);

    int getWidth() const { return m_width; }
    int getHeight() const { return m_height; }
    int getBytesPerPixel() const { return m_bytesPerPixel; }
    bool hasAlpha() const { return m_bytesPerPixel == 4; }
    uint8_t* pixels() { return m_pixels.get(); }
    const uint8_t* pixels() const { return m_pixels.get(); }
    size_t rowBytes() const { return size_t(m_width) * m_bytesPerPixel; }
    size_t size() const { return rowBytes() * m_height; }

    // The colours are multiplied by alpha already, as PVR art is drawn; or will be when a texture is made
    // (PNG).
    bool isPremultiplied() const { return m_premultiplied; }
    bool becomesPremultiplied() const { return m_becomesPremultiplied; }
    void premultiply();
    // Opaque, with four bytes a pixel: as drivers take it without looking at each.
    void addAlpha();

    bool savePng(const std::string& path) const;

private:
    friend Image* readPvr(std::string_view bytes);
    Image(int width, int height, int bytesPerPixel)  // whose pixels are written next
        : m_width(width),
          m_height(height),
          m_bytesPerPixel(bytesPerPixel),
          m_pixels(std::make_unique_for_overwrite<uint8_t[]>(size())) {}
    friend Image* unpackPvr(std::string_view pixels, uint32_t width, uint32_t height,
                            const struct PvrFormat& format);

    int m_width, m_height, m_bytesPerPixel;
    bool m_premultiplied = false, m_becomesPremultiplied = false;
    std::unique_ptr<uint8_t[]> m_pixels;
};

// Uncompressed PVR files of version 2 and 3, plain or inside a "CCZ!" packet. Null when broken. The caller
// gets the count.
Image* readPvr(std::string_view bytes);
bool isPvr(std::string_view bytes);

}  // namespace engine
