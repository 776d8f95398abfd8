#include "Classes/Encrypt/Langh.h"

#include <bit>
#include <utility>

namespace {

// The tables of the standard. Positions begin with 1 at the most significant bit.
constexpr uint8_t KeyChoice1[56] = {57, 49, 41, 33, 25, 17, 9,  1,  58, 50, 42, 34, 26, 18,
                                    10, 2,  59, 51, 43, 35, 27, 19, 11, 3,  60, 52, 44, 36,
                                    63, 55, 47, 39, 31, 23, 15, 7,  62, 54, 46, 38, 30, 22,
                                    14, 6,  61, 53, 45, 37, 29, 21, 13, 5,  28, 20, 12, 4};
constexpr uint8_t KeyChoice2[48] = {14, 17, 11, 24, 1,  5,  3,  28, 15, 6,  21, 10, 23, 19, 12, 4,
                                    26, 8,  16, 7,  27, 20, 13, 2,  41, 52, 31, 37, 47, 55, 30, 40,
                                    51, 45, 33, 48, 44, 49, 39, 56, 34, 53, 46, 42, 50, 36, 29, 32};
constexpr uint8_t KeyShifts[16] = {1, 1, 2, 2, 2, 2, 2, 2, 1, 2, 2, 2, 2, 2, 2, 1};
constexpr uint8_t Permutation[32] = {16, 7, 20, 21, 29, 12, 28, 17, 1,  15, 23, 26, 5,  18, 31, 10,
                                     2,  8, 24, 14, 32, 27, 3,  9,  19, 13, 30, 6,  22, 11, 4,  25};
constexpr uint8_t Selection[8][64] = {
    {14, 4,  13, 1, 2,  15, 11, 8, 3, 10, 6, 12, 5,  9,  0,  7,  0,  15, 7,  4,  14, 2,
     13, 1,  10, 6, 12, 11, 9,  5, 3, 8,  4, 1,  14, 8,  13, 6,  2,  11, 15, 12, 9,  7,
     3,  10, 5,  0, 15, 12, 8,  2, 4, 9,  1, 7,  5,  11, 3,  14, 10, 0,  6,  13},
    {15, 1,  8,  14, 6,  11, 3,  4, 9,  7,  2, 13, 12, 0,  5,  10, 3,  13, 4,  7, 15, 2,
     8,  14, 12, 0,  1,  10, 6,  9, 11, 5,  0, 14, 7,  11, 10, 4,  13, 1,  5,  8, 12, 6,
     9,  3,  2,  15, 13, 8,  10, 1, 3,  15, 4, 2,  11, 6,  7,  12, 0,  5,  14, 9},
    {10, 0,  9,  14, 6, 3,  15, 5,  1,  13, 12, 7, 11, 4,  2,  8,  13, 7, 0,  9, 3, 4,
     6,  10, 2,  8,  5, 14, 12, 11, 15, 1,  13, 6, 4,  9,  8,  15, 3,  0, 11, 1, 2, 12,
     5,  10, 14, 7,  1, 10, 13, 0,  6,  9,  8,  7, 4,  15, 14, 3,  11, 5, 2,  12},
    {7, 13, 14, 3, 0, 6,  9, 10, 1,  2, 8,  5, 11, 12, 4,  15, 13, 8,  11, 5, 6, 15,
     0, 3,  4,  7, 2, 12, 1, 10, 14, 9, 10, 6, 9,  0,  12, 11, 7,  13, 15, 1, 3, 14,
     5, 2,  8,  4, 3, 15, 0, 6,  10, 1, 13, 8, 9,  4,  5,  11, 12, 7,  2,  14},
    {2,  12, 4, 1,  7,  10, 11, 6, 8, 5,  3, 15, 13, 0,  14, 9,  14, 11, 2,  12, 4,  7,
     13, 1,  5, 0,  15, 10, 3,  9, 8, 6,  4, 2,  1,  11, 10, 13, 7,  8,  15, 9,  12, 5,
     6,  3,  0, 14, 11, 8,  12, 7, 1, 14, 2, 13, 6,  15, 0,  9,  10, 4,  5,  3},
    {12, 1,  10, 15, 9,  2,  6, 8,  0, 13, 3,  4,  14, 7,  5, 11, 10, 15, 4, 2, 7, 12,
     9,  5,  6,  1,  13, 14, 0, 11, 3, 8,  9,  14, 15, 5,  2, 8,  12, 3,  7, 0, 4, 10,
     1,  13, 11, 6,  4,  3,  2, 12, 9, 5,  15, 10, 11, 14, 1, 7,  6,  0,  8, 13},
    {4, 11, 2,  14, 15, 0,  8,  13, 3, 12, 9,  7, 5,  10, 6,  1,  13, 0,  11, 7,  4, 9,
     1, 10, 14, 3,  5,  12, 2,  15, 8, 6,  1,  4, 11, 13, 12, 3,  7,  14, 10, 15, 6, 8,
     0, 5,  9,  2,  6,  11, 13, 8,  1, 4,  10, 7, 9,  5,  0,  15, 14, 2,  3,  12},
    {13, 2, 8,  4, 6, 15, 11, 1,  10, 9,  3, 14, 5,  0,  12, 7,  1,  15, 13, 8, 10, 3,
     7,  4, 12, 5, 6, 11, 0,  14, 9,  2,  7, 11, 4,  1,  9,  12, 14, 2,  0,  6, 10, 13,
     15, 3, 5,  8, 2, 1,  14, 7,  4,  10, 8, 13, 15, 12, 9,  0,  3,  5,  6,  11}};

// `Selection` and `Permutation` combined, in one table for each box. During all rounds both halves of the
// block are rotated right by one bit, so that the 6 bits for every second box are in a byte of their own.
// After a rotation by 4, this is true for the other boxes.
using Boxes = std::array<std::array<uint32_t, 64>, 8>;
constexpr Boxes boxes = [] {
    Boxes all{};
    for (int box = 0; box < 8; ++box)
        for (uint32_t six = 0; six < 64; ++six) {
            // The outer two of the six bits choose the row, the others the column.
            uint32_t row = (six >> 4 & 2) | (six & 1), column = six >> 1 & 15;
            uint32_t selected = uint32_t(Selection[box][row * 16 + column]) << (28 - 4 * box), result = 0;
            for (int bit = 0; bit < 32; ++bit)
                result |= (selected >> (32 - Permutation[bit]) & 1) << (31 - bit);
            all[box][six] = std::rotr(result, 1);
        }
    return all;
}();

// The two halves of a block while it is processed.
struct Halves {
    uint32_t left, right;

    // Swaps the bits of `b` under the mask with those `n` places higher in `a`.
    static void exchange(uint32_t& a, uint32_t& b, int n, uint32_t mask) {
        uint32_t changed = ((a >> n) ^ b) & mask;
        b ^= changed;
        a ^= changed << n;
    }

    // Reads a block, and does the standard's initial permutation of its bits.
    void load(const uint8_t* bytes) {
        auto word = [](const uint8_t* p) { return uint32_t(p[0]) << 24 | p[1] << 16 | p[2] << 8 | p[3]; };
        left = word(bytes);
        right = word(bytes + 4);
        exchange(left, right, 4, 0x0f0f0f0f);
        exchange(left, right, 16, 0x0000ffff);
        exchange(right, left, 2, 0x33333333);
        exchange(right, left, 8, 0x00ff00ff);
        exchange(left, right, 1, 0x55555555);
        left = std::rotr(left, 1);
        right = std::rotr(right, 1);
    }

    // Undoes what `load` did, in reverse order, and writes the block with its halves swapped.
    void store(uint8_t* bytes) {
        left = std::rotl(left, 1);
        right = std::rotl(right, 1);
        std::swap(left, right);
        exchange(left, right, 1, 0x55555555);
        exchange(right, left, 8, 0x00ff00ff);
        exchange(right, left, 2, 0x33333333);
        exchange(left, right, 16, 0x0000ffff);
        exchange(left, right, 4, 0x0f0f0f0f);
        for (int i = 0; i < 4; ++i) {
            bytes[i] = uint8_t(left >> (24 - 8 * i));
            bytes[i + 4] = uint8_t(right >> (24 - 8 * i));
        }
    }
};

// The cipher's round function. `even` has the bits for boxes 0, 2, 4 and 6, and `odd` those for the others:
// six in each byte, above two unused bits.
inline uint32_t mixed(uint32_t half, const std::array<uint32_t, 2>& key) {
    uint32_t even = half ^ key[0], odd = std::rotl(half, 4) ^ key[1];
    return boxes[0][even >> 26] ^ boxes[2][even >> 18 & 63] ^ boxes[4][even >> 10 & 63] ^
           boxes[6][even >> 2 & 63] ^ boxes[1][odd >> 26] ^ boxes[3][odd >> 18 & 63] ^
           boxes[5][odd >> 10 & 63] ^ boxes[7][odd >> 2 & 63];
}

// Processes several blocks at once: while one waits for its table look-ups, the processor works on the
// others.
template <int Count, class RoundKeys>
inline void runBlocks(uint8_t* data, const RoundKeys& keys) {
    Halves blocks[Count];
    for (int b = 0; b < Count; ++b) blocks[b].load(data + 8 * b);
    for (size_t round = 0; round < 16; round += 2) {
        for (Halves& block : blocks) block.left ^= mixed(block.right, keys[round]);
        for (Halves& block : blocks) block.right ^= mixed(block.left, keys[round + 1]);
    }
    for (int b = 0; b < Count; ++b) blocks[b].store(data + 8 * b);
}

template <class RoundKeys>
void run(uint8_t* data, size_t length, const RoundKeys& keys) {
    constexpr size_t block = 8;  // bytes
    for (; length >= 3 * block; data += 3 * block, length -= 3 * block) runBlocks<3>(data, keys);
    for (; length >= block; data += block, length -= block) runBlocks<1>(data, keys);
}

}  // namespace

void Langh::InitializeK(const std::string& text, size_t slot) {
    uint64_t key = 0;
    for (size_t i = 0; i < 8; ++i) key = key << 8 | (i < text.size() ? uint8_t(text[i]) : 0);

    // Two halves of 28 bits, rotated in each round by `KeyShifts`.
    uint64_t halves = 0;
    for (uint8_t bit : KeyChoice1) halves = halves << 1 | (key >> (64 - bit) & 1);
    auto turned = [](uint64_t half, int by) { return (half << by | half >> (28 - by)) & 0xfffffff; };

    if (slot >= m_slots.size()) m_slots.resize(slot + 1);
    Keys& keys = m_slots[slot];
    for (int round = 0; round < 16; ++round) {
        halves = turned(halves >> 28, KeyShifts[round]) << 28 | turned(halves & 0xfffffff, KeyShifts[round]);
        std::array<uint32_t, 2> words{};
        for (int box = 0; box < 8; ++box)
            for (int bit = 0; bit < 6; ++bit) {
                uint32_t value = halves >> (56 - KeyChoice2[box * 6 + bit]) & 1;
                words[box % 2] |= value << (31 - box / 2 * 8 - bit);
            }
        keys.encrypt[round] = keys.decrypt[15 - round] = words;
    }
}

void Langh::Encrypt(uint8_t* data, size_t length, size_t slot) const {
    run(data, length, m_slots.at(slot).encrypt);
}
void Langh::Decrypt(uint8_t* data, size_t length, size_t slot) const {
    run(data, length, m_slots.at(slot).decrypt);
}

void Langh::ELangh(const Block& plain, size_t slot) {
    m_cipher = plain;
    Encrypt(m_cipher.data(), m_cipher.size(), slot);
}

void Langh::DLangh(const Block& cipher, size_t slot) {
    m_plain = cipher;
    Decrypt(m_plain.data(), m_plain.size(), slot);
}

std::string Langh::GetCiphertextInHex() const {
    std::string text;
    for (uint8_t byte : m_cipher) text += {"0123456789ABCDEF"[byte >> 4], "0123456789ABCDEF"[byte & 15]};
    return text;
}

std::string Langh::GetCiphertextInBinary() const {
    std::string text;
    for (uint8_t byte : m_cipher)
        for (int bit = 7; bit >= 0; --bit) text += byte >> bit & 1 ? '1' : '0';
    return text;
}
