// Keys, ciphers and the headers of signed files, against values that were worked out elsewhere.
#include <gmock/gmock.h>

#include <numeric>

#include "BurnkitLib/crypto/digital_signature_utility.h"
#include "BurnkitLib/images/gfh.h"
#include "BurnkitLib/scoped_settings.h"
#include "burnkit/security.h"
#include "support/bytes.h"

namespace burnkit {
namespace {

using Buffer = std::vector<uint8_t>;

Buffer FromHex(std::string_view hex) {
  const std::string bytes = Bytes(hex);
  return {bytes.begin(), bytes.end()};
}

Buffer Counting(size_t size, uint8_t first) {
  Buffer bytes(size);
  std::iota(bytes.begin(), bytes.end(), first);
  return bytes;
}

void Put(Buffer* bytes, size_t offset, uint32_t word) {
  for (int i = 0; i < 4; ++i) bytes->at(offset + i) = static_cast<uint8_t>(word >> 8 * i);
}

TEST(CryptoTest, HashesTheKeyRecordThatIsBlownIntoFuses) {
  for (const auto& [modulus, start] : {std::pair{Counting(256, 0), "07f44e6d27dd8481"},
                                       {Counting(128, 128), "91bea40505329e38"}}) {
    KeyParts parts{.exponent = {}, .modulus = modulus};
    ASSERT_EQ(OctetToIntegerPrimitive("00010001", &parts.exponent), KeyResult::kDone);
    Buffer digest;
    ASSERT_EQ(GeneratePublicKeyHash(parts, HashKind::HashSHA256, &digest), KeyResult::kDone);
    digest.resize(8);
    EXPECT_EQ(digest, FromHex(start));
  }
}

TEST(CryptoTest, ReadsKeyTexts) {
  const std::tuple<std::string, int, const char*> kCases[] = {
      {" 0x1234, 0x5678 ", 0, "12345678"},
      {"aBC", 0, "0ABC"},
      {"00000001,\r\n00000002", 0, "00000001 00000002"},
      {"", 102, nullptr},
      {" ,", 103, nullptr},
      {"123 456", 104, nullptr},
      {"01zz", 104, nullptr},
      {"12 3456", 105, nullptr},
      {std::string(2050, '1'), 106, nullptr},
  };
  for (const auto& [text, result, expected] : kCases) {
    IntegerBuffer number;
    EXPECT_EQ(OctetToIntegerPrimitive(text, &number), KeyResult{result}) << text;
    if (expected) {
      EXPECT_EQ(number, FromHex(expected));
    }
  }
}

TEST(CryptoTest, RefusesWhatIsNoKey) {
  const std::pair<KeyParts, int> kCases[] = {
      {{{3}, Counting(258, 0)}, 107}, {{{3}, {}}, 108},
      {{{3}, Counting(64, 0)}, 109},  {{Counting(257, 1), Counting(256, 0)}, 110},
      {{{0}, Counting(128, 0)}, 111}, {{Counting(129, 1), Counting(128, 0)}, 112},
      {{{3}, Counting(128, 1)}, 113},
  };
  RsaKeyRecord record;
  for (const auto& [parts, result] : kCases) {
    EXPECT_EQ(BuildRsaKeyRecord(parts, &record), KeyResult{result});
  }
}

TEST(CryptoTest, CutsTextsIntoRsaBlocks) {
  // The modulus is 65521 * 65519.
  RsaKeyRecord key{.exponent_limbs = 1, .modulus_limbs = 3, .CutLen = 1};
  key.exponent = {11, 0};
  key.modulus = {0, 0, 0xE0, 0xFF, 0xFF, 0x00};  // with a limb of zeros before it
  Buffer cipher, plain;
  const Buffer text = FromHex("3412 0200");
  EXPECT_EQ(rsa_block_process(key, RsaDirection::kEncrypt, text, 3, &cipher),
            RsaResult::kOutputTooSmall);
  ASSERT_EQ(rsa_block_process(key, RsaDirection::kEncrypt, text, 4, &cipher), RsaResult::kDone);
  EXPECT_EQ(cipher, FromHex("39C1 FF1D 0000 0008"));

  key.exponent_limbs = 2;
  key.exponent = {0x0A, 0x5D, 0x23, 0xE9};
  ASSERT_EQ(rsa_block_process(key, RsaDirection::kDecrypt, cipher, 2, &plain), RsaResult::kDone);
  EXPECT_EQ(plain, text);

  const auto refuses = [&](const RsaKeyRecord& other, size_t size) {
    return rsa_block_process(other, RsaDirection::kDecrypt, {cipher.data(), size}, 99, &plain) ==
           RsaResult::kInvalidRequest;
  };
  EXPECT_TRUE(refuses(key, 6));
  EXPECT_TRUE(refuses({}, 8));
  key.modulus_limbs = 129;
  EXPECT_TRUE(refuses(key, 8));
}

// The examples of NIST's SP 800-38A.
TEST(CryptoTest, DeciphersAnIniFileWithBothEngines) {
  const ScopedSettings settings("AesInitialValue=000102030405060708090a0b0c0d0e0f\n");
  const std::string first = "6bc1bee22e409f96e93d7e117393172a";
  const std::string second = "ae2d8a571e03ac9c9eb76fac45af8e51";
  const std::string cbc = "7649abac8119b246cee98e9b12e9197d";
  const std::string so = "2b7e151628aed2a6abf7158809cf4f3c";
  const std::string legacy =
      Bytes("603deb1015ca71be2b73aef0857d77811f352c073b6108d72d9810a30914dff4");
  const struct {
    uint32_t version, mode;
    std::string key;
    uint32_t key_len;
    std::string cipher;
    STATUS_E result;
    std::string plain = cipher;
  } kCases[] = {
      {0, 0, legacy, 32, "f3eed1bdb5d2a03c064b5a7e3db181f8 591ccb10d410ed26dc5ba74a31362870", 0,
       first + second},
      {1, 0, so, 16, cbc + "5086cb9b507219ee95db113a917678b2", 0, first + second},
      {1, 1, so, 16, cbc + cbc, 0, first + first},
      {2, 0, so, 16, cbc, 6110},
      {0, 0, legacy, 16, cbc, 6110},
      {1, 0, so, 32, cbc, 6110},
      {1, 0, "2b7e1516-8aed2a6abf7158809cf4f3c", 16, cbc, 6110},
      {1, 0, so, 16, cbc + "00000000", 6108},
      {1, 0, "00000000" + so.substr(8), 16, cbc, 6113},
  };
  for (const auto& test : kCases) {
    const auto file = [&](const std::string& stretch) {
      Buffer bytes = FromHex("63636363" + std::string(2 * 127, '0') + stretch + "EE");
      Put(&bytes, 48, 3);
      Put(&bytes, 52, static_cast<uint32_t>(Bytes(stretch).size()));
      Put(&bytes, 56, test.version);
      Put(&bytes, 60, test.mode);
      return bytes;
    };
    Buffer bytes = file(test.cipher);
    EXPECT_EQ(Burnkit_DecryptINI(bytes.data(), reinterpret_cast<const uint8_t*>(test.key.c_str()),
                                 test.key_len),
              test.result);
    EXPECT_EQ(bytes, file(test.plain));
  }
  Buffer plain = FromHex("5B 41 5D 0A");
  EXPECT_EQ(Burnkit_DecryptINI(plain.data(), plain.data(), 32), 6122);
}

TEST(GFHTest, ChecksWhatAFileSaysOfItself) {
  // 100 bytes: the first block, one against cloning, 16 bytes of content, 8 of signature.
  Buffer sound = FromHex(
      "4D4D4D01 38000000 46494C45 5F494E46 4F000000 01000000 00000002 00000000 64000000 FFFFFFFF"
      "4C000000 08000000 00000000 00000000  4D4D4D01 14000200 01000000 04000000 0B000000");
  sound.resize(100);
  const std::tuple<size_t, uint32_t, uint32_t> kCases[] = {
      {20, 1, 0},       {8, 0, 0x1006},   {40, 0, 0x1007},       {32, 75, 0x1007},
      {32, 0, 0x1008},  {36, 99, 0x100A}, {44, 0, 0x1009},       {44, 25, 0x1009},
      {24, 0, 0x1009},  {48, 75, 0x100B}, {48, 92, 0x100B},      {48, 91, 0},
      {56, 0, 0x1003},  {4, 0, 0x1003},   {60, 0x20015, 0x1005}, {60, 0x20010, 0x1013},
      {72, 12, 0x1014}, {44, 24, 0x1015}, {68, ~0u, 0x1014},
  };
  for (const auto& [offset, word, expected] : kCases) {
    Buffer file = sound;
    Put(&file, offset, word);
    const GFHFileInfo info(file);
    std::span<const uint8_t> block;
    GFHResult result = lib_gfh_check_image(info);
    if (result == GFH_OK) result = lib_gfh_find(file, GFH_ANTI_CLONE, &block);
    if (result == GFH_OK) result = lib_gfh_check_anti_clone(info, block);
    EXPECT_EQ(result, expected) << offset << ' ' << word;
  }
  EXPECT_TRUE(FindGFHBlock(std::span(sound).first(70), GFH_FILE_INFO).empty());
}

}  // namespace
}  // namespace burnkit
