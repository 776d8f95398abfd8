#include "engine/render/Texture.h"

#include <GLES2/gl2.h>

#include <cstring>
#include <unordered_map>

#include "engine/files/Files.h"
#include "engine/files/KnownPaths.h"
#include "engine/render/PictureReader.h"
#include "engine/render/Renderer.h"

namespace engine {

namespace {

std::unordered_map<std::string, Texture*>& cache() {
    static auto* textures = new std::unordered_map<std::string, Texture*>;  // never released
    return *textures;
}

GLenum formatOf(const Image& image) { return image.hasAlpha() ? GL_RGBA : GL_RGB; }

}  // namespace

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
    if (isUploaded()) glDeleteTextures(1, &m_name);
}

bool Texture::isUploaded() const { return m_name && m_surface == Renderer::shared().surface(); }

void Texture::setNearest(bool nearest) {
    if (nearest == m_nearest) return;
    m_nearest = nearest;
    if (!isUploaded()) return;
    Renderer::shared().flush();  // what waits to be drawn still shows the old state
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
    if (!isUploaded()) return;
    Renderer::shared().flush();  // what waits to be drawn still shows the old state
    glBindTexture(GL_TEXTURE_2D, m_name);
    glPixelStorei(GL_UNPACK_ALIGNMENT, 1);  // rows follow each other without a gap
    glTexSubImage2D(GL_TEXTURE_2D, 0, x, y, part.getWidth(), part.getHeight(), formatOf(part),
                    GL_UNSIGNED_BYTE, part.pixels());
}

void Texture::upload(const Image& image) {
    const DriverScope turn;
    glGenTextures(1, &m_name);
    setFilter();
    glPixelStorei(GL_UNPACK_ALIGNMENT, 1);  // rows follow each other without a gap
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_S, GL_CLAMP_TO_EDGE);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_T, GL_CLAMP_TO_EDGE);
    const GLenum format = formatOf(image);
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

std::string TextureCache::pathOf(const Texture* texture) {
    const auto known =
        std::ranges::find_if(cache(), [&](const auto& entry) { return entry.second == texture; });
    return known == cache().end() ? std::string() : known->first;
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

}  // namespace engine
