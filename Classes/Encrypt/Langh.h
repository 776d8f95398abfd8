// The Data Encryption Standard (DES) on single blocks of 8 bytes, as game servers expect it. Too weak for
// secrets on the device.
#pragma once

#include <array>
#include <cstddef>
#include <cstdint>
#include <string>
#include <vector>

class Langh {
public:
    using Block = std::array<uint8_t, 8>;

    Langh() { InitializeK({}); }

    // Sets the key of a slot: an object can have several keys, by number. Uses the first 8 bytes; a shorter
    // key is filled with zeros.
    void InitializeK(const std::string& key, size_t slot = 0);

    // Work in place on whole blocks; remaining bytes at the end stay as they are. The slot needs a key.
    void Encrypt(uint8_t* data, size_t length, size_t slot = 0) const;
    void Decrypt(uint8_t* data, size_t length, size_t slot = 0) const;

    // Encrypt (E) or decrypt (D) one block, and store the result for the functions below.
    void ELangh(const Block& plain, size_t slot = 0);
    void DLangh(const Block& cipher, size_t slot = 0);
    const Block& GetCiphertextInBytes() const { return m_cipher; }
    std::string GetCiphertextInHex() const;
    std::string GetCiphertextInBinary() const;
    std::string GetPlaintext() const { return {m_plain.begin(), m_plain.end()}; }

private:
    // Each round's 48 key bits, spread over two words in the order in which `mixed` uses them.
    using RoundKeys = std::array<std::array<uint32_t, 2>, 16>;
    struct Keys {
        RoundKeys encrypt, decrypt;
    };

    std::vector<Keys> m_slots;  // slot 0 always has a key
    Block m_cipher{}, m_plain{};
};
