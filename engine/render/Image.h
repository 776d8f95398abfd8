// A picture in main memory.
#pragma once

#include <cstdint>
#include <memory>
#include <string_view>

#include "engine/base/Ref.h"

namespace engine {

class Image : public Ref {
public:
    // Decodes PNG, JPEG, PVR and packed PVR, recognised by their content. Null if that fails.
    static Image* create(std::string_view bytes);
    // Copies pixels of 3 or 4 bytes each, top row first. Without pixels the image is black, or transparent
    // with 4 bytes a pixel.
    static Image* create(int width, int height, int bytesPerPixel, const uint8_t* pixels = nullptr);
    // Like the first `create`, but for other threads, which have no pool: the caller has to release the
    // image.
    static Image* decode(std::string_view bytes);

    int getWidth() const { return m_width; }
    int getHeight() const { return m_height; }
    int getBytesPerPixel() const { return m_bytesPerPixel; }
    bool hasAlpha() const { return m_bytesPerPixel == 4; }
    uint8_t* pixels() { return m_pixels.get(); }
    const uint8_t* pixels() const { return m_pixels.get(); }
    size_t rowBytes() const { return size_t(m_width) * m_bytesPerPixel; }
    size_t size() const { return rowBytes() * m_height; }

    // Whether the colours are multiplied by alpha: already, as in most PVR files, or once a texture is made,
    // as from PNG files.
    bool isPremultiplied() const { return m_premultiplied; }
    bool becomesPremultiplied() const { return m_becomesPremultiplied; }
    void premultiply();
    // Makes an image without alpha an opaque one with 4 bytes a pixel, which drivers needn't convert pixel by
    // pixel.
    void addAlpha();

    bool savePng(const std::string& path) const;

private:
    // The two friends are in Pvr.cpp.
    friend Image* readPvr(std::string_view bytes);
    Image(int width, int height, int bytesPerPixel);  // leaves the pixels unset
    friend Image* unpackPvr(std::string_view pixels, uint32_t width, uint32_t height,
                            const struct PvrFormat& format);

    int m_width, m_height, m_bytesPerPixel;
    bool m_premultiplied = false, m_becomesPremultiplied = false;
    std::unique_ptr<uint8_t[]> m_pixels;
};

// Decodes uncompressed PVR files of version 2 and 3, plain or inside a "CCZ!" packet. Null if the file is
// broken or its pixel format unknown. The caller has to release the image.
Image* readPvr(std::string_view bytes);
bool isPvr(std::string_view bytes);

}  // namespace engine
