#include "engine/render/Texture.h"

#include <GLES2/gl2.h>

#include <unordered_map>

#include "engine/files/Files.h"
#include "engine/files/KnownPaths.h"
#include "engine/render/PictureReader.h"
#include "engine/render/Renderer.h"
#include "engine/render/SolidPicture.h"
#include "engine/render/Sprite.h"

namespace engine {

namespace {

std::unordered_map<std::string, Texture*>& cache() {
    static auto* textures = new std::unordered_map<std::string, Texture*>;  // never released
    return *textures;
}

// Larger than any texture, since sprites may show parts beside it, which repeat its edge.
constexpr float Far = 1'000'000;
Rect everywhere() { return {-Far, -Far, 2 * Far, 2 * Far}; }

// The part of a picture that has to be drawn, since pixels of zeros change nothing. One more row on each side
// is for the filter.
Rect filledPart(const Image& image) {
    const int width = image.getWidth(), height = image.getHeight();
    if (!image.hasAlpha()) return everywhere();
    const auto isFilled = [](uint32_t pixel) { return pixel != 0; };
    int left = width, right = 0, top = height, bottom = 0;
    for (int y = 0; y < height; ++y) {
        const auto* row = reinterpret_cast<const uint32_t*>(image.pixels() + size_t(y) * image.rowBytes());
        const int first = int(std::find_if(row, row + width, isFilled) - row);
        if (first == width) continue;
        const auto last =
            std::find_if(std::reverse_iterator(row + width), std::reverse_iterator(row + right), isFilled);
        left = std::min(left, first);
        right = int(last.base() - row);
        top = std::min(top, y);
        bottom = y + 1;
    }
    if (bottom == 0) return everywhere();
    const float x = left > 1 ? float(left - 1) : -Far, y = top > 1 ? float(top - 1) : -Far;
    return {x, y, (right < width - 1 ? float(right + 1) : Far) - x,
            (bottom < height - 1 ? float(bottom + 1) : Far) - y};
}

}  // namespace

ReadPicture readPicture(const std::string& path) {
    const auto bytes = readPath(path);
    ReadPicture picture{Ptr<Image>::adopt(bytes ? Image::decode(*bytes) : nullptr), {}};
    if (!picture.image) return picture;
    if (picture.image->becomesPremultiplied()) picture.image->premultiply();
    picture.filled = filledPart(*picture.image);
    picture.image->addAlpha();
    return picture;
}

Texture* Texture::create(const Image& image) {
    auto* texture = new Texture;
    texture->m_image =
        Image::create(image.getWidth(), image.getHeight(), image.getBytesPerPixel(), image.pixels());
    if (image.becomesPremultiplied()) texture->m_image->premultiply();
    texture->m_premultiplied = image.isPremultiplied() || image.becomesPremultiplied();
    texture->m_width = image.getWidth();
    texture->m_height = image.getHeight();
    texture->m_filled = everywhere();  // its pixels may change
    return autoreleased(texture);
}

Texture::~Texture() {
    if (m_name && m_surface == Renderer::shared().surface()) glDeleteTextures(1, &m_name);
}

void Texture::setNearest(bool nearest) {
    if (nearest == m_nearest) return;
    m_nearest = nearest;
    if (!m_name || m_surface != Renderer::shared().surface()) return;
    Renderer::shared().flush();
    setFilter();
}

void Texture::setFilter() {
    GLint filter = m_nearest ? GL_NEAREST : GL_LINEAR;
    glBindTexture(GL_TEXTURE_2D, m_name);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MIN_FILTER, filter);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MAG_FILTER, filter);
}

void Texture::replace(int x, int y, const Image& part) {
    if (m_image)
        for (int row = 0; row < part.getHeight(); ++row)
            std::memcpy(m_image->pixels() + size_t(y + row) * m_image->rowBytes() +
                            size_t(x) * m_image->getBytesPerPixel(),
                        part.pixels() + row * part.rowBytes(), part.rowBytes());
    if (!m_name || m_surface != Renderer::shared().surface()) return;
    Renderer::shared().flush();
    glBindTexture(GL_TEXTURE_2D, m_name);
    glPixelStorei(GL_UNPACK_ALIGNMENT, 1);
    glTexSubImage2D(GL_TEXTURE_2D, 0, x, y, part.getWidth(), part.getHeight(),
                    part.hasAlpha() ? GL_RGBA : GL_RGB, GL_UNSIGNED_BYTE, part.pixels());
}

void Texture::upload(const Image& image) {
    const DriverScope turn;
    glGenTextures(1, &m_name);
    setFilter();
    glPixelStorei(GL_UNPACK_ALIGNMENT, 1);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_S, GL_CLAMP_TO_EDGE);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_T, GL_CLAMP_TO_EDGE);
    GLenum format = image.hasAlpha() ? GL_RGBA : GL_RGB;
    glTexImage2D(GL_TEXTURE_2D, 0, GLint(format), image.getWidth(), image.getHeight(), 0, format,
                 GL_UNSIGNED_BYTE, image.pixels());
}

unsigned Texture::name() {
    int surface = Renderer::shared().surface();
    if (!surface || m_surface == surface) return m_name;
    m_surface = surface;
    m_name = 0;  // the old surface's name may be another picture in this one
    Ptr<Image> image = m_image ? m_image : readPicture(m_path).image;
    if (image) upload(*image);
    return m_name;
}

Texture* TextureCache::load(const std::string& file) {
    const std::string path = knownPath(file);
    if (path.empty()) return nullptr;
    if (auto known = cache().find(path); known != cache().end()) {
        known->second->m_expected = false;
        return known->second;
    }

    auto [image, filled] = PictureReader::shared().take(file, path);
    if (!image) return nullptr;
    auto* texture = new Texture;
    texture->m_path = path;
    texture->m_width = image->getWidth();
    texture->m_height = image->getHeight();
    texture->m_filled = filled;
    texture->m_premultiplied = image->isPremultiplied();
    if (int surface = Renderer::shared().surface()) {
        texture->m_surface = surface;
        texture->upload(*image);
    }
    cache()[path] = texture;
    return texture;
}

// This may be called for hundreds of pictures at once, so it doesn't search the disk.
void TextureCache::preload(const std::string& file) {
    for (const std::string& folder : searchPaths())
        if (auto known = cache().find(folder + file); known != cache().end()) {
            known->second->m_expected = true;
            return;
        }
    PictureReader::shared().preload(file);
}

bool TextureCache::isReading() { return PictureReader::shared().isReading(); }

void TextureCache::remove(Texture* texture) {
    if (!texture || texture->m_expected) return;
    auto known = cache().find(texture->m_path);
    if (known == cache().end() || known->second != texture) return;
    cache().erase(known);
    texture->release();
}

void TextureCache::removeUnused() {
    PictureReader::shared().forget();
    std::erase_if(cache(), [](const auto& entry) {
        bool unused = entry.second->retainCount() == 1;
        if (unused) entry.second->release();
        return unused;
    });
}

void TextureCache::removeAll() {
    forgetPaths();
    PictureReader::shared().forget();
    for (auto& [path, texture] : std::exchange(cache(), {})) texture->release();
}

// --- Opaque parts of pictures

bool isSolidAt(const Sprite& sprite, Point local) {
    constexpr size_t pixelBytes = 4, alpha = 3;
    constexpr uint8_t half = 127;
    const Rect& box = sprite.pictureBox();
    const auto known = std::ranges::find(cache(), sprite.getTexture(),
                                         [](const auto& entry) -> const Texture* { return entry.second; });
    if (known == cache().end() || !box.contains(local)) return false;
    const Ptr<Image> image = readPicture(known->first).image;
    if (!image) return false;
    const Point corner = sprite.textureCorner((local.x - box.minX()) / box.size.width,
                                              (local.y - box.minY()) / box.size.height);
    const int x = std::clamp(int(corner.x * float(image->getWidth())), 0, image->getWidth() - 1);
    const int y = std::clamp(int(corner.y * float(image->getHeight())), 0, image->getHeight() - 1);
    return image->pixels()[size_t(y) * image->rowBytes() + size_t(x) * pixelBytes + alpha] > half;
}

}  // namespace engine
