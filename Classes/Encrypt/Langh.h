// The Data Encryption Standard on single blocks of 8 bytes: what game servers speak. Not for secrets that
// stay here.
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

    // Takes the first 8 bytes; a shorter key ends in zeros. Further keys go to slots of their own.
    void InitializeK(const std::string& key, size_t slot = 0);

    // In place and in whole blocks: what is left over at the end stays plain.
    void Encrypt(uint8_t* data, size_t length, size_t slot = 0) const;
    void Decrypt(uint8_t* data, size_t length, size_t slot = 0) const;

    // One block, remembered in several forms.
    void ELangh(const Block& plain, size_t slot = 0);
    void DLangh(const Block& cipher, size_t slot = 0);
    const Block& GetCiphertextInBytes() const { return m_cipher; }
    std::string GetCiphertextInHex() const;
    std::string GetCiphertextInBinary() const;
    std::string GetPlaintext() const { return {m_plain.begin(), m_plain.end()}; }

private:
    // Each round's 48 bits, spread over two words as the rounds use them.
    using RoundKeys = std::array<std::array<uint32_t, 2>, 16>;
    struct Keys {
        RoundKeys encrypt, decrypt;
    };

    std::vector<Keys> m_slots;
    Block m_cipher{}, m_plain{};
};
