// Pictures in the memory of the graphics chip, shared by all nodes that show them.
#pragma once

#include <string>

#include "engine/base/Geometry.h"
#include "engine/render/Carriers.h"
#include "engine/render/Image.h"
#include "engine/render/Renderer.h"

namespace engine {

class Texture : public Ref {
public:
    static Texture* create(const Image& image);
    ~Texture() override;

    int getWidth() const { return m_width; }
    int getHeight() const { return m_height; }
    // The part outside which the picture is fully transparent, so that it needn't be drawn. From the top
    // left.
    const Rect& getFilledPart() const { return m_filled; }
    bool isPremultiplied() const { return m_premultiplied; }
    Blend defaultBlend() const { return Blend::usual(m_premultiplied); }
    void setNearest(bool nearest);  // true: shows enlarged pixels as squares; false: blends them
    // Replaces the pixels from (x, y) on, counted from the top left; for pictures that fill up, such as a
    // font's.
    void replace(int x, int y, const Image& part);

    // OpenGL's name of the texture, which is made anew if the surface was lost. 0 if there is no surface, or
    // if the file is gone.
    unsigned name();

private:
    friend struct TextureCache;
    friend class RenderTexture;
    Texture() = default;
    bool isUploaded() const;  // whether the present surface has the texture
    void upload(const Image& image);
    void setFilter();

    int m_width = 0, m_height = 0;
    Rect m_filled;
    bool m_premultiplied = false, m_nearest = false;
    bool m_expected = false;  // preloaded again: `TextureCache::remove` keeps it
    unsigned m_name = 0;
    int m_surface = 0;   // the surface that m_name belongs to
    std::string m_path;  // the file with the pixels
    Ptr<Image> m_image;  // without a file, the pixels themselves
};

// Textures by full path. An entry stays until it is removed. retainCount() of a texture: 1 for the cache, and
// 1 for each frame, sprite or other object that holds it.
struct TextureCache {
    static Texture* load(const std::string& file);  // null when missing or broken
    // Reads a picture in another thread, so that a later `load` takes less time. If its texture exists
    // already, `remove` keeps it until that `load`.
    static void preload(const std::string& file);
    static bool isReading();  // whether preloaded pictures are still being read
    // The file of a texture; empty if the texture isn't in the cache.
    static std::string pathOf(const Texture* texture);
    static void remove(Texture* texture);
    static void removeUnused();  // also drops preloaded pictures that weren't used
    // Call this when files have changed: `load` then reads the new pictures. Nodes that show old ones keep
    // them.
    static void removeAll();
};

}  // namespace engine
