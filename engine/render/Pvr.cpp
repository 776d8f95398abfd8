// Reads PVR pictures: plain pixels behind a header, perhaps packed with zlib.
#include <zlib.h>

#include <algorithm>
#include <cstring>

#include "engine/base/Log.h"
#include "engine/render/Image.h"

namespace engine {

// How a pixel is stored: its bytes, and for each of red, green, blue, alpha the first bit and the number of
// bits. If `grey` is set, red stands for all three colours.
struct PvrFormat {
    enum { Red, Green, Blue, Alpha, Channels };
    int bytes = 0;
    struct Channel {
        int shift = 0, bits = 0;
    } channels[Channels];
    bool grey = false;
};

namespace {

using Format = PvrFormat;

constexpr size_t LargestPicture = 64 << 20;  // bytes, unpacked; a limit for broken files

// The headers, as the files have them. The numbers of a packet are big-endian, the others little-endian.
struct Packet {
    char name[4];
    uint16_t method, version;
    uint32_t reserved, length;
};
struct Header2 {
    uint32_t size, height, width, mipmaps, flags, dataSize, bitsPerPixel, masks[4];
    char name[4];
    uint32_t surfaces;

    int format() const { return int(flags & 255); }
};
struct Header3 {
    enum { Premultiplied = 2 };
    uint32_t version, flags, letters, bits;  // a letter for each channel, and the number of its bits
    uint32_t colourSpace, channelType, height, width, depth, surfaces, faces, mipmaps, metadata;
};
static_assert(sizeof(Packet) == 16 && sizeof(Header2) == 52 && sizeof(Header3) == 52);

// Returns a header full of zeros if the file is shorter than a header.
template <class Header>
Header headerOf(std::string_view bytes) {
    Header header{};
    if (bytes.size() >= sizeof header) std::memcpy(&header, bytes.data(), sizeof header);
    return header;
}

// Finds out the format by a header of version 3. False if it isn't supported. The header lists the channels
// in memory order if each has a whole byte, else from the highest bits down.
bool formatOf3(uint32_t letters, uint32_t counts, Format& format) {
    const auto bitsOf = [counts](int channel) { return int(counts >> channel * 8 & 255); };
    int total = 0;
    bool wholeBytes = true;
    for (int i = 0; i < 4; ++i) {
        const int bits = bitsOf(i);
        total += bits;
        wholeBytes &= bits == 0 || bits == 8;
    }
    if (total == 0 || total % 8 || total > 32) return false;
    format.bytes = total / 8;
    int position = wholeBytes ? 0 : total;
    for (int i = 0; i < 4; ++i) {
        const int bits = bitsOf(i);
        if (!bits) continue;
        if (bits > 8) return false;
        if (!wholeBytes) position -= bits;
        Format::Channel channel{position, bits};
        if (wholeBytes) position += bits;
        switch (char(letters >> i * 8 & 255)) {
            case 'r': format.channels[Format::Red] = channel; break;
            case 'g': format.channels[Format::Green] = channel; break;
            case 'b': format.channels[Format::Blue] = channel; break;
            case 'a': format.channels[Format::Alpha] = channel; break;
            case 'l':  // luminance, or intensity
            case 'i':
                format.channels[Format::Red] = channel;
                format.grey = true;
                break;
            default: return false;
        }
    }
    return true;
}

// Finds out the format by its number in a header of version 2. False if it is unknown.
bool formatOf2(int id, Format& f) {
    switch (id) {
        case 0x10: f = {2, {{12, 4}, {8, 4}, {4, 4}, {0, 4}}}; return true;  // RGBA, 4 bits each
        case 0x11:
            f = {2, {{11, 5}, {6, 5}, {1, 5}, {0, 1}}};
            return true;  // RGBA, 5 bits each, and 1 of alpha
        case 0x12: f = {4, {{0, 8}, {8, 8}, {16, 8}, {24, 8}}}; return true;  // RGBA, 8 bits each
        case 0x13: f = {2, {{11, 5}, {5, 6}, {0, 5}, {}}}; return true;       // RGB, 5, 6 and 5 bits
        case 0x15: f = {3, {{0, 8}, {8, 8}, {16, 8}, {}}}; return true;       // RGB, 8 bits each
        case 0x16: f = {1, {{0, 8}, {}, {}, {}}, true}; return true;          // grey
        case 0x17: f = {2, {{0, 8}, {}, {}, {8, 8}}, true}; return true;      // grey and alpha
        case 0x1A: f = {4, {{16, 8}, {8, 8}, {0, 8}, {24, 8}}}; return true;  // BGRA, 8 bits each
        case 0x1B: f = {1, {{}, {}, {}, {0, 8}}}; return true;                // alpha alone
        default: return false;
    }
}

// Returns the value of a channel, from 0 to 255; `absent` if the format doesn't have it.
uint8_t read(uint32_t pixel, Format::Channel channel, uint8_t absent) {
    if (!channel.bits) return absent;
    const uint32_t largest = (1u << channel.bits) - 1;
    return uint8_t((pixel >> channel.shift & largest) * 255 / largest);
}

// Unpacks into new memory, which `memory` then owns. Empty if the packet is broken.
std::string_view unzip(std::string_view packet, std::unique_ptr<char[]>& memory) {
    const auto header = headerOf<Packet>(packet);
    const size_t length = __builtin_bswap32(header.length);
    if (packet.size() < sizeof header || header.method != 0 || length > LargestPicture) return {};
    memory = std::make_unique_for_overwrite<char[]>(length);
    uLongf unpacked = uLongf(length);
    const int result = uncompress(reinterpret_cast<Bytef*>(memory.get()), &unpacked,
                                  reinterpret_cast<const Bytef*>(packet.data() + sizeof header),
                                  uLong(packet.size() - sizeof header));
    return result == Z_OK && unpacked == length ? std::string_view(memory.get(), length) : std::string_view();
}

bool isPacked(std::string_view b) { return b.starts_with("CCZ!"); }
bool isVersion3(std::string_view b) { return b.size() >= sizeof(Header3) && b.starts_with("PVR\3"); }
bool isVersion2(std::string_view b) {
    const auto header = headerOf<Header2>(b);
    return header.size == sizeof header && std::string_view(header.name, sizeof header.name) == "PVR!";
}

}  // namespace

bool isPvr(std::string_view bytes) { return isPacked(bytes) || isVersion3(bytes) || isVersion2(bytes); }

Image* unpackPvr(std::string_view pixels, uint32_t width, uint32_t height, const Format& format) {
    uint64_t needed = uint64_t(width) * height * format.bytes;
    if (!width || !height || needed > LargestPicture || pixels.size() < needed) return nullptr;
    const bool hasAlpha = format.channels[Format::Alpha].bits > 0;
    const int count = hasAlpha ? 4 : 3;  // channels, with a byte each in the image
    auto* image = new Image(int(width), int(height), count);
    uint8_t* out = image->pixels();

    const auto haveAll = [&](auto property) {
        return std::all_of(format.channels, format.channels + count, property);
    };
    if (!format.grey && haveAll([](const Format::Channel& c) { return c.bits == 8; })) {
        const bool isInOrder = format.bytes == count && haveAll([&](const Format::Channel& c) {
                                   return c.shift == 8 * (&c - format.channels);
                               });
        if (isInOrder) {
            std::copy_n(pixels.data(), needed, reinterpret_cast<char*>(out));
            return image;
        }
        for (size_t at = 0; at < needed; at += format.bytes)
            for (int c = 0; c < count; ++c) *out++ = uint8_t(pixels[at + format.channels[c].shift / 8]);
        return image;
    }

    const uint8_t absent = format.channels[Format::Red].bits ? 0 : 255;  // a picture of alpha alone is white
    for (size_t at = 0; at < needed; at += format.bytes) {
        uint32_t pixel = 0;
        for (int i = 0; i < format.bytes; ++i) pixel |= uint32_t(uint8_t(pixels[at + i])) << i * 8;
        uint8_t red = read(pixel, format.channels[Format::Red], absent);
        *out++ = red;
        *out++ = format.grey ? red : read(pixel, format.channels[Format::Green], absent);
        *out++ = format.grey ? red : read(pixel, format.channels[Format::Blue], absent);
        if (hasAlpha) *out++ = read(pixel, format.channels[Format::Alpha], 255);
    }
    return image;
}

Image* readPvr(std::string_view bytes) {
    std::unique_ptr<char[]> plain;
    if (isPacked(bytes)) bytes = unzip(bytes, plain);
    Format format;
    Image* image = nullptr;
    // PVR pictures are premultiplied, unless the header of version 3 says otherwise.
    bool premultiplied = true;
    if (isVersion3(bytes)) {
        const auto header = headerOf<Header3>(bytes);
        if (!formatOf3(header.letters, header.bits, format)) {
            log("picture: pixel format %08x %08x isn't known", header.letters, header.bits);
            return nullptr;
        }
        premultiplied = header.flags & Header3::Premultiplied;
        bytes.remove_prefix(sizeof header);
        if (header.metadata <= bytes.size())
            image = unpackPvr(bytes.substr(header.metadata), header.width, header.height, format);
    } else if (isVersion2(bytes)) {
        const auto header = headerOf<Header2>(bytes);
        if (!formatOf2(header.format(), format)) {
            log("picture: pixel format %02x isn't known", header.format());
            return nullptr;
        }
        image = unpackPvr(bytes.substr(sizeof header), header.width, header.height, format);
    }
    if (image) image->m_premultiplied = premultiplied;
    return image;
}

}  // namespace engine
