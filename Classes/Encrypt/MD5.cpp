#include "Classes/Encrypt/MD5.h"

#include <array>
#include <bit>
#include <cmath>
#include <cstdint>

namespace {

constexpr int Shifts[4][4] = {{7, 12, 17, 22}, {5, 9, 14, 20}, {4, 11, 16, 23}, {6, 10, 15, 21}};

const std::array<uint32_t, 64> sines = [] {
    std::array<uint32_t, 64> all{};
    for (int i = 0; i < 64; ++i) all[i] = uint32_t(std::floor(std::abs(std::sin(i + 1.0)) * 4294967296.0));
    return all;
}();

void digest(std::array<uint32_t, 4>& state, const uint8_t* block) {
    uint32_t words[16];
    for (int i = 0; i < 16; ++i)
        words[i] =
            block[4 * i] | block[4 * i + 1] << 8 | block[4 * i + 2] << 16 | uint32_t(block[4 * i + 3]) << 24;

    auto [a, b, c, d] = state;
    for (int i = 0; i < 64; ++i) {
        uint32_t mix;
        int word;
        switch (i / 16) {
            case 0: mix = (b & c) | (~b & d), word = i; break;
            case 1: mix = (d & b) | (~d & c), word = (5 * i + 1) % 16; break;
            case 2: mix = b ^ c ^ d, word = (3 * i + 5) % 16; break;
            default: mix = c ^ (b | ~d), word = 7 * i % 16; break;
        }
        uint32_t next = b + std::rotl(a + mix + sines[i] + words[word], Shifts[i / 16][i % 4]);
        a = d, d = c, c = b, b = next;
    }
    state = {state[0] + a, state[1] + b, state[2] + c, state[3] + d};
}

}  // namespace

std::string CMD5::MDString(std::string_view bytes) {
    std::string padded(bytes);
    padded += '\x80';
    padded.resize((padded.size() + 8 + 63) / 64 * 64 - 8);
    for (int i = 0; i < 8; ++i) padded += char(uint64_t(bytes.size()) * 8 >> 8 * i);

    std::array<uint32_t, 4> state = {0x67452301, 0xefcdab89, 0x98badcfe, 0x10325476};
    for (size_t at = 0; at < padded.size(); at += 64)
        digest(state, reinterpret_cast<const uint8_t*>(padded.data()) + at);

    std::string text;
    for (uint32_t word : state)
        for (int i = 0; i < 4; ++i, word >>= 8)
            text += {"0123456789abcdef"[word >> 4 & 15], "0123456789abcdef"[word & 15]};
    return text;
}
