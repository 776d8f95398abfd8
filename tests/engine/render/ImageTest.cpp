// Pictures in many formats, and broken files.
#include <SDL_image.h>
#include <png.h>
#include <zlib.h>

#include "engine/render/Image.h"

namespace {

using engine::Image;

// Libpng calls this for each piece of output. The pointer it hands back is the one given to
// png_set_write_fn, the address of the string in pngOf, so the pieces add up to the whole file in
// memory.
void append(png_struct* png, png_byte* bytes, size_t count) {
    static_cast<std::string*>(png_get_io_ptr(png))->append(reinterpret_cast<char*>(bytes), count);
}

// Returns a PNG file of two pixels, or of several equal rows. Indexed files get a palette of two colours.
std::string pngOf(int colors, int depth, const std::string& row, const std::string& alphas = {},
                  uint32_t width = 2, uint32_t height = 1) {
    std::string file;
    png_struct* png = png_create_write_struct(PNG_LIBPNG_VER_STRING, nullptr, nullptr, nullptr);
    png_info* info = png_create_info_struct(png);
    // The empty flush function is needed: with a null pointer libpng would fall back to its
    // default, which treats the string as a C FILE.
    png_set_write_fn(png, &file, append, [](png_struct*) {});
    png_set_IHDR(png, info, width, height, depth, colors, PNG_INTERLACE_NONE, PNG_COMPRESSION_TYPE_DEFAULT,
                 PNG_FILTER_TYPE_DEFAULT);
    const png_color palette[] = {{200, 100, 50}, {1, 2, 3}};
    // Index 0 stands for 200, 100, 50, so an indexed row that begins with a zero byte has the same
    // first pixel as the colour files.
    if (colors == PNG_COLOR_TYPE_PALETTE) png_set_PLTE(png, info, palette, 2);
    // One byte for each palette entry, from entry 0 on. Like the palette, it has to be set before
    // png_write_info writes the chunks that precede the picture data.
    if (!alphas.empty())
        png_set_tRNS(png, info, reinterpret_cast<const png_byte*>(alphas.data()), int(alphas.size()),
                     nullptr);
    png_write_info(png, info);
    // The same bytes serve for each y, so `row` must hold one full row: two pixels of 8-bit RGB
    // take 6 bytes, 10,000 pixels of one bit take 1,250.
    for (uint32_t y = 0; y < height; ++y) png_write_row(png, reinterpret_cast<const png_byte*>(row.data()));
    png_write_end(png, info);
    png_destroy_write_struct(&png, &info);
    return file;
}

// The picture has a single colour because JPEG is lossy: a flat area comes back as exactly 200,
// 100, 50, which the test compares without a tolerance.
std::string jpeg() {
    std::string file(65'536, 0);  // more bytes than the picture needs
    auto* surface = SDL_CreateRGBSurfaceWithFormat(0, 64, 64, 24, SDL_PIXELFORMAT_RGB24);
    SDL_FillRect(surface, nullptr, SDL_MapRGB(surface->format, 200, 100, 50));
    // The stream writes straight into the string's buffer and can't enlarge it, so the string must
    // have its full size beforehand.
    SDL_RWops* out = SDL_RWFromMem(file.data(), int(file.size()));
    // The 0 leaves the stream open, as its position is still needed to learn how many bytes were
    // written.
    IMG_SaveJPG_RW(surface, out, 0, 90);
    file.resize(size_t(SDL_RWtell(out)));
    SDL_RWclose(out);
    SDL_FreeSurface(surface);
    return file;
}

// Copies the values as they lie in memory, four bytes each, so the byte order is that of the
// machine: 52 becomes 34 00 00 00 in hex on a little-endian one.
std::string words(std::initializer_list<uint32_t> values) {
    return {reinterpret_cast<const char*>(values.begin()), values.size() * 4};
}

// PVR files of one pixel.
constexpr uint32_t premultiplied = 2;
// The offsets follow from pvr3(): 4 bytes of signature, 4 of flags, 8 of format and two words make
// 24. The height and the six words after it lead to 48. They must change together with that
// function.
constexpr size_t heightInPvr3 = 24, metadataInPvr3 = 48;  // offsets in bytes; the width follows the height
// `format` must have 8 bytes, four channel letters and then their four bit counts, or the fields
// behind it shift. The header takes 52 bytes and "meta" 4, as `metadata` says, so the pixel starts
// at byte 56.
std::string pvr3(const std::string& format, const std::string& pixel, uint32_t flags = premultiplied) {
    const uint32_t colourSpace = 0, channelType = 0, height = 1, width = 1, depth = 1, surfaces = 1,
                   faces = 1, mipmaps = 1, metadata = 4;
    return std::string("PVR\3") + words({flags}) + format +
           words({colourSpace, channelType, height, width, depth, surfaces, faces, mipmaps, metadata}) +
           "meta" + pixel;
}
enum Pvr2Format : uint32_t { AllChannels = 0x12, WithoutAlpha = 0x13, GreyAndAlpha = 0x17, BlueFirst = 0x1a };
// Eleven words, the four letters and the surface count make 13 x 4 = 52 bytes, the number that
// headerSize states. The size of the data is taken from `pixel`, so it is right for pixels of two
// and of four bytes.
std::string pvr2(Pvr2Format format, const std::string& pixel) {
    const uint32_t headerSize = 52, height = 1, width = 1, mipmaps = 0, surfaces = 1;
    const uint32_t bitsPerPixel = 0, mask = 0;  // the game doesn't read these values
    return words({headerSize, height, width, mipmaps, format, uint32_t(pixel.size()), bitsPerPixel, mask,
                  mask, mask, mask}) +
           "PVR!" + words({surfaces}) + pixel;
}

// Packs a file. `length`: the size that the packed file states.
std::string ccz(const std::string& plain, uint32_t length) {
    // The bound is the worst case. compress() then lowers `size` to the bytes really used, and the
    // rest of the buffer is cut off when the file is put together.
    uLongf size = compressBound(plain.size());
    std::string packed(size, 0);
    compress(reinterpret_cast<Bytef*>(packed.data()), &size, reinterpret_cast<const Bytef*>(plain.data()),
             plain.size());
    // The explicit 12 keeps the zero bytes; without it the string would end after "CCZ!". The swap
    // puts the high byte of the length first on a little-endian machine, so 60 is stored as 00 00
    // 00 3c.
    return std::string("CCZ!\0\0\0\0\0\0\0\0", 12) + words({__builtin_bswap32(length)}) +
           packed.substr(0, size);
}

// Returns one number per byte of the pixel, so a comparison checks the count of channels along
// with their values. A null image gives an empty list, which makes the expectation fail instead of
// crashing the test.
std::vector<int> firstPixel(Image* image) {
    if (!image) return {};
    return {image->pixels(), image->pixels() + image->getBytesPerPixel()};
}

}  // namespace

// The files reach Image::create without a name or a type, so it has nothing but their bytes to
// tell the formats apart.
TEST(Image, reads_every_format_by_its_content) {
    using namespace std::string_literals;
    // Three values mean that the result must have no alpha channel, four that it must have one,
    // even if the pixel is opaque.
    const std::vector<int> orange{200, 100, 50}, opaque{200, 100, 50, 255}, grey{100, 100, 100};
    const std::string pvr = pvr3("rgba\x08\x08\x08\x08", "\xc8\x64\x32\xff");
    // Rows with zero bytes carry the suffix s, as a plain literal would end at the first zero. Of
    // 16-bit PNG samples the high byte comes first and is the one expected. The PVR pixel 1f f8 is
    // the number 0xf81f: with four bits a channel that is 15, 8, 1, 15, widened by 17 to 255, 136,
    // 17, 255; with 5, 6 and 5 bits it is 255, 0, 255.
    struct {
        const char* name;
        std::string file;
        std::vector<int> pixel;
    } cases[] = {
        {"grey", pngOf(PNG_COLOR_TYPE_GRAY, 8, "\x64\xc8"), grey},
        {"grey of 16 bits", pngOf(PNG_COLOR_TYPE_GRAY, 16, "\x64\0\xc8\0"s), grey},
        {"grey, alpha", pngOf(PNG_COLOR_TYPE_GRAY_ALPHA, 8, "\x64\x80\xc8\0"s), {100, 100, 100, 128}},
        {"palette", pngOf(PNG_COLOR_TYPE_PALETTE, 8, "\0\1"s), orange},
        {"palette, a clear colour", pngOf(PNG_COLOR_TYPE_PALETTE, 8, "\0\1"s, "\xff\0"s), opaque},
        {"palette, alpha", pngOf(PNG_COLOR_TYPE_PALETTE, 8, "\0\1"s, "\x80\x40"), {200, 100, 50, 128}},
        {"colour", pngOf(PNG_COLOR_TYPE_RGB, 8, "\xc8\x64\x32\1\2\3"), orange},
        {"colour of 16 bits", pngOf(PNG_COLOR_TYPE_RGB, 16, "\xc8\0\x64\0\x32\0\1\0\2\0\3\0"s), orange},
        {"colour, alpha", pngOf(PNG_COLOR_TYPE_RGB_ALPHA, 8, "\xc8\x64\x32\xff\0\0\0\0"s), opaque},
        {"jpeg", jpeg(), orange},
        {"pvr 3", pvr, opaque},
        {"pvr 3, 16 bits", pvr3("rgba\x04\x04\x04\x04", "\x1f\xf8"), {255, 136, 17, 255}},
        {"pvr 2, 16 bits without alpha", pvr2(WithoutAlpha, "\x1f\xf8"), {255, 0, 255}},
        {"pvr 2, grey and alpha", pvr2(GreyAndAlpha, "\x64\x80"), {100, 100, 100, 128}},
        {"pvr 2, blue first", pvr2(BlueFirst, "\x32\x64\xc8\xff"), opaque},
        {"packed", ccz(pvr, uint32_t(pvr.size())), opaque},
    };
    // Each file is read whole and then cut at a quarter, a half and three quarters. For the PVR 3
    // file of 60 bytes these are 15, 30 and 45 bytes, which all end inside the header.
    for (const auto& c : cases) {
        EXPECT_EQ(firstPixel(Image::create(c.file)), c.pixel) << c.name;
        // A file that was cut off is refused.
        for (size_t length : {c.file.size() / 4, c.file.size() / 2, c.file.size() * 3 / 4})
            EXPECT_FALSE(Image::create(c.file.substr(0, length))) << c.name << " of " << length;
    }
}

TEST(Image, refuses_damaged_and_impossible_files) {
    using namespace std::string_literals;
    // The damaged PVR files below differ from `good` in a single respect, so a refusal can be
    // traced to that field.
    const std::string pixel = "\xc8\x64\x32\xff", good = pvr3("rgba\x08\x08\x08\x08", pixel);
    std::string huge = good, longMeta = good;
    // Height and width lie side by side, so one replacement sets both to 65,535. At four bytes a
    // pixel that would be about 17 GB, while the file still holds four bytes of picture.
    huge.replace(heightInPvr3, 8, words({0xffff, 0xffff}));
    // Added to the 52 bytes of the header in 32 bits, this length would wrap around to 51 and seem
    // to fit into the file.
    longMeta.replace(metadataInPvr3, 4, words({0xffffffff}));
    // The file ends after the name of its second chunk, which a careless decoder would read for ever.
    constexpr size_t signatureAndFirstChunk = 8 + 25;
    // The signature has 8 bytes and the first chunk 25: length, name, 13 bytes of data and
    // checksum. The second chunk states a length of zero and has no checksum.
    const std::string endless =
        pngOf(PNG_COLOR_TYPE_GRAY, 8, "\x64\xc8").substr(0, signatureAndFirstChunk) + "\0\0\0\0tEXt"s;
    // 10,000 x 10,000 are 100 million pixels, yet the file is small since equal black rows
    // compress well. `tooLong` is 65 MiB, stated by a packed file whose content has 60 bytes.
    constexpr uint32_t side = 10'000, tooLong = 65 << 20;
    const std::string blackRow(side / 8, 0);  // a bit for each pixel
    // One packed file states 1 byte and unpacks to more; another states its 10 bytes correctly,
    // but they aren't a picture. The size in the message tells which file was accepted by mistake.
    for (const std::string& file :
         {std::string(), std::string("CCZ!"), std::string("\x89PNG"), std::string("\xff\xd8\xff\xd9"), huge,
          longMeta, endless, pvr3("rgba\x20\x20\x20\x20", pixel), ccz(good, tooLong), ccz(good, 1),
          ccz("no picture", 10), pngOf(PNG_COLOR_TYPE_GRAY, 1, blackRow, {}, side, side)})
        EXPECT_FALSE(Image::create(file)) << file.size();
}

// For PVR 3 the flag word decides: the two files differ in nothing else. The PVR 2 helper sets no
// such flag, and its picture is expected to count as premultiplied.
TEST(Image, knows_whether_its_alpha_is_premultiplied) {
    const std::string pixel = "\xc8\x64\x32\x80";
    constexpr uint32_t noFlags = 0;
    EXPECT_TRUE(Image::create(pvr2(AllChannels, pixel))->isPremultiplied());
    EXPECT_TRUE(Image::create(pvr3("rgba\x08\x08\x08\x08", pixel, premultiplied))->isPremultiplied());
    EXPECT_FALSE(Image::create(pvr3("rgba\x08\x08\x08\x08", pixel, noFlags))->isPremultiplied());
    // The pixel is doubled because pngOf makes rows of two pixels by default.
    Image* png = Image::create(pngOf(PNG_COLOR_TYPE_RGB_ALPHA, 8, pixel + pixel));
    png->premultiply();
    // Each colour is multiplied by 128 / 255: 200 gives 100.4, 100 gives 50.2 and 50 gives 25.1,
    // without their fractions 100, 50 and 25. The alpha itself stays 128.
    EXPECT_EQ(firstPixel(png), (std::vector<int>{100, 50, 25, 128}));
}
