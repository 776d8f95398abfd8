// DES and MD5, compared with examples of the standards.
#include "Classes/Encrypt/Langh.h"
#include "Classes/Encrypt/MD5.h"

namespace {

TEST(Langh, agrees_with_published_results_of_des) {
    Langh cipher;
    cipher.InitializeK("\x13\x34\x57\x79\x9B\xBC\xDF\xF1");
    cipher.ELangh({0x01, 0x23, 0x45, 0x67, 0x89, 0xAB, 0xCD, 0xEF});
    EXPECT_EQ(cipher.GetCiphertextInHex(), "85E813540F0AB405");
    EXPECT_EQ(cipher.GetCiphertextInBinary().substr(0, 16), "1000010111101000");

    // A known chain of 16 results, which uses every entry of every table.
    Langh::Block x = {0x94, 0x74, 0xB8, 0xE8, 0xC7, 0x3B, 0xCA, 0x7D};
    for (int i = 0; i < 16; ++i) {
        cipher.InitializeK({x.begin(), x.end()});
        i % 2 ? cipher.Decrypt(x.data(), 8) : cipher.Encrypt(x.data(), 8);
    }
    EXPECT_EQ(x, (Langh::Block{0x1B, 0x1A, 0x2D, 0xDB, 0x4C, 0x64, 0x24, 0x38}));
}

TEST(Langh, each_block_is_encrypted_alone_and_an_incomplete_one_stays_plain) {
    Langh cipher;
    cipher.InitializeK("ABCDEFGHIJKL");
    constexpr size_t blocks = 7, rest = 5;
    std::vector<uint8_t> plain(8 * blocks + rest);
    for (size_t i = 0; i < plain.size(); ++i) plain[i] = uint8_t(i * 37);

    std::vector<uint8_t> whole = plain, single = plain;
    cipher.Encrypt(whole.data(), whole.size());
    for (size_t at = 0; at + 8 <= single.size(); at += 8) cipher.Encrypt(&single[at], 8);
    EXPECT_EQ(whole, single);
    EXPECT_TRUE(std::equal(plain.end() - rest, plain.end(), whole.end() - rest));
    constexpr size_t lastOfBlocks = 8 * blocks - 1;
    EXPECT_NE(whole[lastOfBlocks], plain[lastOfBlocks]);

    cipher.Decrypt(whole.data(), whole.size());
    EXPECT_EQ(whole, plain);
}

TEST(Langh, a_key_has_8_bytes_and_each_slot_its_own_key) {
    Langh a, b;
    a.InitializeK("ABCDEFGHIJKL");
    b.InitializeK("other");
    b.InitializeK("ABCDEFGH", 1);
    a.ELangh({1, 2, 3});
    b.ELangh({1, 2, 3}, 1);
    EXPECT_EQ(a.GetCiphertextInHex(), b.GetCiphertextInHex());
    b.ELangh({1, 2, 3});
    EXPECT_NE(a.GetCiphertextInHex(), b.GetCiphertextInHex());
    a.DLangh(a.GetCiphertextInBytes());
    EXPECT_EQ(a.GetPlaintext(), std::string("\1\2\3\0\0\0\0\0", 8));
}

TEST(MD5, agrees_with_published_results) {
    EXPECT_EQ(CMD5::MDString(""), "d41d8cd98f00b204e9800998ecf8427e");
    EXPECT_EQ(CMD5::MDString("message digest"), "f96b697d7cb7938d525a2f31aaf161d0");
    // A text whose padding just doesn't fit into the first block.
    EXPECT_EQ(CMD5::MDString(std::string(56, 'a')), "3b0c8ac703f828b04c6c197006d17218");
    EXPECT_EQ(
        CMD5::MDString("12345678901234567890123456789012345678901234567890123456789012345678901234567890"),
        "57edf4a22be3c955ac49da2e2107b67a");
}

}  // namespace
