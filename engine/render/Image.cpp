#include "engine/render/Image.h"

#include <SDL_image.h>

#include <algorithm>
#include <cstring>

#include "engine/base/Log.h"

namespace engine {

namespace {

// Whether a picture of this size fits into memory: a broken file may claim any size.
bool isSane(size_t width, size_t height) {
    constexpr size_t mostPixels = 4096 * 4096;
    return width && height && width * height <= mostPixels;
}

// The decoder fills missing parts with grey, so a picture that was cut off is recognised by its missing end
// mark.
bool isWholeJpeg(std::string_view bytes) {
    // A mark is 0xff and one of these bytes. Its segment follows, which begins with its length in two bytes;
    // marks from `FirstAlone` to `LastAlone` have none.
    enum : uint8_t { Frame = 0xc0, LastFrame = 0xcf, FirstAlone = 0xd0, LastAlone = 0xd8, End = 0xd9 };
    enum : uint8_t { Tables = 0xc4, Extension = 0xc8, Coding = 0xcc };  // in the frames' range, but no frames
    constexpr size_t markSize = 2, heightInFrame = 5, widthInFrame = 7;
    auto byte = [&](size_t at) { return at < bytes.size() ? uint8_t(bytes[at]) : 0; };
    auto number = [&](size_t at) { return size_t(byte(at) << 8 | byte(at + 1)); };
    for (size_t at = markSize; at + 1 < bytes.size();) {  // behind the mark that begins the file
        const uint8_t mark = byte(at) == 0xff ? byte(at + 1) : 0;
        if (mark == End) return true;
        const bool isFrame =
            mark >= Frame && mark <= LastFrame && mark != Tables && mark != Extension && mark != Coding;
        if (isFrame && !isSane(number(at + widthInFrame), number(at + heightInFrame))) return false;
        const bool hasSegment = mark >= Frame && mark != 0xff && !(mark >= FirstAlone && mark <= LastAlone);
        at += hasSegment ? markSize + number(at + markSize) : 1;
    }
    return false;
}

// If a chunk claims to be longer than the file, the decoder never ends. A chunk is its length and its name,
// of 4 bytes each, then its contents, and 4 bytes of a checksum.
bool isWholePng(std::string_view bytes) {
    auto byte = [&](size_t at) { return size_t(uint8_t(bytes[at])); };
    const auto number = [&](size_t at) {
        return byte(at) << 24 | byte(at + 1) << 16 | byte(at + 2) << 8 | byte(at + 3);
    };
    constexpr size_t firstChunk = 8, width = 16, height = 20, behindHeight = 24;  // positions in the file
    constexpr size_t aroundContents = 12;                                         // bytes of a chunk
    if (bytes.size() < behindHeight || !isSane(number(width), number(height))) return false;
    for (size_t at = firstChunk; at + aroundContents <= bytes.size();) {
        const size_t length = number(at);
        if (length > bytes.size() - at - aroundContents) return false;
        if (bytes.substr(at + 4, 4) == "IEND") return true;
        at += aroundContents + length;
    }
    return false;
}

}  // namespace

Image::Image(int width, int height, int bytesPerPixel)
    : m_width(width),
      m_height(height),
      m_bytesPerPixel(bytesPerPixel),
      m_pixels(std::make_unique_for_overwrite<uint8_t[]>(size())) {}

Image* Image::create(int width, int height, int bytesPerPixel, const uint8_t* pixels) {
    auto* image = new Image(width, height, bytesPerPixel);
    if (pixels)
        std::copy_n(pixels, image->size(), image->pixels());
    else
        std::fill_n(image->pixels(), image->size(), uint8_t(0));
    return autoreleased(image);
}

Image* Image::create(std::string_view bytes) {
    Image* image = decode(bytes);
    return image ? autoreleased(image) : nullptr;
}

Image* Image::decode(std::string_view bytes) {
    if (isPvr(bytes)) return readPvr(bytes);
    bool png = bytes.starts_with("\x89PNG"), jpeg = bytes.starts_with("\xff\xd8");
    if (!(png && isWholePng(bytes)) && !(jpeg && isWholeJpeg(bytes))) return nullptr;

    constexpr int closesReader = 1;
    SDL_Surface* loaded = IMG_Load_RW(SDL_RWFromConstMem(bytes.data(), int(bytes.size())), closesReader);
    if (!loaded) return nullptr;
    bool alpha = png && (loaded->format->Amask || SDL_HasColorKey(loaded));
    SDL_Surface* surface =
        SDL_ConvertSurfaceFormat(loaded, alpha ? SDL_PIXELFORMAT_RGBA32 : SDL_PIXELFORMAT_RGB24, 0);
    SDL_FreeSurface(loaded);
    if (!surface) return nullptr;

    auto* image = new Image(surface->w, surface->h, alpha ? 4 : 3);
    image->m_becomesPremultiplied = png;
    for (int y = 0; y < surface->h; ++y)
        std::memcpy(image->pixels() + y * image->rowBytes(),
                    static_cast<uint8_t*>(surface->pixels) + size_t(y) * surface->pitch, image->rowBytes());
    SDL_FreeSurface(surface);
    return image;
}

void Image::addAlpha() {
    if (hasAlpha()) return;
    const size_t count = size_t(m_width) * m_height;
    auto pixels = std::make_unique_for_overwrite<uint8_t[]>(4 * count);
    for (size_t i = 0; i < count; ++i) {
        std::copy_n(m_pixels.get() + 3 * i, 3, pixels.get() + 4 * i);
        pixels[4 * i + 3] = 255;
    }
    m_pixels = std::move(pixels);
    m_bytesPerPixel = 4;
}

void Image::premultiply() {
    if (m_premultiplied) return;
    m_premultiplied = true;
    if (!hasAlpha()) return;
    for (size_t i = 0, end = size(); i < end; i += 4) {
        uint8_t* p = &m_pixels[i];
        for (int c = 0; c < 3; ++c) p[c] = uint8_t((p[c] * p[3] + 127) / 255);
    }
}

bool Image::savePng(const std::string& path) const {
    SDL_Surface* surface = SDL_CreateRGBSurfaceWithFormatFrom(
        const_cast<uint8_t*>(pixels()), m_width, m_height, m_bytesPerPixel * 8, int(rowBytes()),
        hasAlpha() ? SDL_PIXELFORMAT_RGBA32 : SDL_PIXELFORMAT_RGB24);
    bool saved = surface && IMG_SavePNG(surface, path.c_str()) == 0;
    if (!saved) log("picture not written: %s", path.c_str());
    SDL_FreeSurface(surface);
    return saved;
}

}  // namespace engine
