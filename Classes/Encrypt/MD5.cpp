#include "Classes/Encrypt/MD5.h"

#include <array>
#include <bit>
#include <cmath>
#include <cstdint>
#include <utility>

namespace {

using State = std::array<uint32_t, 4>;

// How far each step rotates: by round, and by the step's number modulo 4.
constexpr int Shifts[4][4] = {{7, 12, 17, 22}, {5, 9, 14, 20}, {4, 11, 16, 23}, {6, 10, 15, 21}};
constexpr size_t BlockSize = 64;  // bytes

// The numbers that the standard derives from the sines of 1 to 64.
const std::array<uint32_t, 64> sines = [] {
    std::array<uint32_t, 64> all{};
    for (int i = 0; i < 64; ++i) all[i] = uint32_t(std::floor(std::abs(std::sin(i + 1.0)) * 4294967296.0));
    return all;
}();

// A template, so that the compiler removes the choices between rounds.
template <int number>
[[gnu::always_inline]] inline void step(uint32_t& a, uint32_t b, uint32_t c, uint32_t d,
                                        const uint32_t (&words)[16]) {
    constexpr int round = number / 16;
    constexpr int word = std::array{number, 5 * number + 1, 3 * number + 5, 7 * number}[round] % 16;
    a += sines[number] + words[word];
    // In round 1 the two added values have no bit in common. So they can be added one by one, without waiting
    // for each other.
    if constexpr (round == 0) a += d ^ (b & (c ^ d));
    if constexpr (round == 1) a += c & ~d, a += b & d;
    if constexpr (round == 2) a += b ^ c ^ d;
    if constexpr (round == 3) a += c ^ (b | ~d);
    a = b + std::rotl(a, Shifts[round][number % 4]);
}

template <size_t... i>
void digest(State& state, const char* block, std::index_sequence<i...>) {
    uint32_t words[16];
    for (int n = 0; n < 16; ++n) {
        const auto* bytes = reinterpret_cast<const uint8_t*>(block) + 4 * n;
        words[n] = bytes[0] | bytes[1] << 8 | bytes[2] << 16 | uint32_t(bytes[3]) << 24;
    }
    // Each step changes one of the four values, in the order 0, 3, 2, 1.
    uint32_t now[4] = {state[0], state[1], state[2], state[3]};
    (step<int(i)>(now[(64 - i) % 4], now[(65 - i) % 4], now[(66 - i) % 4], now[(67 - i) % 4], words), ...);
    for (int n = 0; n < 4; ++n) state[n] += now[n];
}

}  // namespace

std::string CMD5::MDString(std::string_view bytes) {
    State state = {0x67452301, 0xefcdab89, 0x98badcfe, 0x10325476};
    const auto take = [&](std::string_view blocks) {
        for (size_t at = 0; at < blocks.size(); at += BlockSize)
            digest(state, blocks.data() + at, std::make_index_sequence<64>());
    };
    const size_t whole = bytes.size() / BlockSize * BlockSize;
    take(bytes.substr(0, whole));

    // Behind the text follow one bit that is set, zeros up to the last 8 bytes of a block, and the text's
    // length in bits.
    std::string end(bytes.substr(whole));
    end += '\x80';
    end.resize((end.size() + 8 + BlockSize - 1) / BlockSize * BlockSize - 8);
    for (int i = 0; i < 8; ++i) end += char(uint64_t(bytes.size()) * 8 >> 8 * i);
    take(end);

    std::string text;
    for (uint32_t word : state)
        for (int i = 0; i < 4; ++i, word >>= 8)
            text += {"0123456789abcdef"[word >> 4 & 15], "0123456789abcdef"[word & 15]};
    return text;
}
