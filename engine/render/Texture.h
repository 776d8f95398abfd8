// Pictures on the graphics chip, shared by all who show them.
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
    // Beyond it there is nothing but air, so nobody needs to draw it. From the top left.
    const Rect& getFilledPart() const { return m_filled; }
    bool isPremultiplied() const { return m_premultiplied; }
    Blend defaultBlend() const { return m_premultiplied ? Blend{1, 771} : Blend{770, 771}; }
    void setNearest(bool nearest);
    // Replaces pixels from the top left on; for pictures that grow, such as a font's.
    void replace(int x, int y, const Image& part);

    // Made at the first use, and again after the surface was lost. 0 without a surface.
    unsigned name();

private:
    friend struct TextureCache;
    friend class RenderTexture;
    Texture() = default;
    void upload(const Image& image);
    void setFilter();

    int m_width = 0, m_height = 0;
    Rect m_filled;
    bool m_premultiplied = false, m_nearest = false;
    bool m_expected = false;  // somebody will ask for it again
    unsigned m_name = 0;
    int m_surface = 0;   // the surface that m_name belongs to
    std::string m_path;  // where the pixels come from again,
    Ptr<Image> m_image;  // or, without a file, the pixels themselves
};

// By full path. An entry stays until it is removed. retainCount() of a texture: 1 for the cache and 1 for
// each frame, sprite and batch that uses it.
struct TextureCache {
    static Texture* load(const std::string& file);  // null when missing or broken
    // It will be wanted soon: another thread reads it meanwhile, and load only hands it over. What is there
    // stays, whoever removes it.
    static void preload(const std::string& file);
    static bool isReading();  // some of what was expected
    static void remove(Texture* texture);
    static void removeUnused();  // and what was expected in vain
    // Files have changed: whoever asks from now on gets the new picture, whoever shows the old one keeps it.
    static void removeAll();
};

}  // namespace engine
