#include "Classes/Platform/base/Packing.h"

#include <algorithm>
#include <cstdint>
#include <cstring>

#include <zlib.h>

#include "engine/files/Files.h"

namespace {
constexpr uLong PieceSize = 81'920;
constexpr uLong MostBytes = 102'400;  // of a piece, packed or not
const Bytef* bytesOf(const char* data) { return reinterpret_cast<const Bytef*>(data); }
}  // namespace

std::string Packing::pack(std::string_view bytes) {
    std::string packed, piece(compressBound(PieceSize), 0);
    for (size_t at = 0; at < bytes.size(); at += PieceSize) {
        uLong length = piece.size();
        compress2(reinterpret_cast<Bytef*>(piece.data()), &length, bytesOf(bytes.data() + at),
                  std::min<uLong>(PieceSize, bytes.size() - at), Z_BEST_COMPRESSION);
        const auto size = uint32_t(length);
        packed.append(reinterpret_cast<const char*>(&size), sizeof size).append(piece, 0, length);
    }
    return packed;
}

std::optional<std::string> Packing::unpack(std::string_view packed) {
    std::string bytes, piece(MostBytes, 0);
    for (size_t at = 0; at < packed.size();) {
        uint32_t size = 0;
        if (packed.size() - at < sizeof size) return std::nullopt;
        std::memcpy(&size, packed.data() + at, sizeof size);
        at += sizeof size;
        uLong length = piece.size();
        if (size > MostBytes || size > packed.size() - at ||
            uncompress(reinterpret_cast<Bytef*>(piece.data()), &length, bytesOf(packed.data() + at), size) !=
                Z_OK)
            return std::nullopt;
        if (bytes.size() + length > engine::MostUnpacked) return std::nullopt;
        bytes.append(piece, 0, length);
        at += size;
    }
    return bytes;
}
