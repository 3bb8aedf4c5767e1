// The files that a target's security asks for: authentications, certificates, keys.
#include <algorithm>

#include "BurnkitLib/crypto/cipher_header.h"
#include "BurnkitLib/crypto/digital_signature_utility.h"
#include "BurnkitLib/images/security_files.h"
#include "BurnkitLib/scoped_settings.h"
#include "burnkit/security.h"
#include "fuzz/flash_log.h"
#include "fuzz/harness.h"
#include "simulator/chip/file_fields.h"
#include "simulator/chip/secure_files.h"
#include "simulator/chip/target.h"
#include "support/scratch_folder.h"

using namespace burnkit;

int LLVMFuzzerTestOneInput(const uint8_t* data, size_t size) {
  SetFlashLogFor(size);
  static const ScopedSettings settings(simulator::chip::kTargetSettings);
  static const ScratchFolder folder;
  const std::string path = folder.Write("file", TextOf(data, size));

  AUTH_HANDLE auth;
  AUTH_INFO auth_info{};
  if (auth.Load(path.c_str()) == S_DONE) auth.GetInfo(&auth_info);
  SCERT_HANDLE certificate;
  SCERT_INFO certificate_info{};
  if (certificate.LoadBuf({data, size}) == S_DONE) certificate.GetInfo(&certificate_info);
  IMGDEC_HANDLE image_key;
  IMGDEC_INFO key_info{};
  if (image_key.Load(path.c_str()) == S_DONE) image_key.GetInfo(&key_info);

  RsaKeyRecord record;
  LoadPublicKeyFromIni(path, "KEY", &record);
  LoadPrivateKeyFromIni(path, "KEY", &record);
  if (size > sizeof record) {
    const auto key = RsaKeyRecord::From({data, sizeof record});
    std::vector<uint8_t> text;
    const std::span<const uint8_t> rest(data + sizeof record, size - sizeof record);
    for (const auto direction : {RsaDirection::kDecrypt, RsaDirection::kEncrypt}) {
      rsa_block_process(*key, direction, rest.first(std::min<size_t>(rest.size(), 256)), 256,
                        &text);
    }
  }

  // The caller vouches for as many bytes as the header names.
  const auto header = CipherHeader::Parse({data, size});
  if (header &&
      uint64_t{header->cipher_offset} + header->cipher_length <= size - CipherHeader::kSize) {
    std::vector<uint8_t> file(data, data + size);
    const auto* key = reinterpret_cast<const uint8_t*>(simulator::chip::kImageKey);
    Burnkit_DecryptINI(file.data(), key, header->aes_version == 0 ? 32 : 16);
  }
  return 0;
}

std::vector<std::string> Seeds() {
  using namespace simulator::chip;
  const std::string auth = Number(4, 4) + Number(1, 4) + Padded("a customer", 1110);
  const std::string info = Padded("MMM\x01" + Number(56, 4) + "FILE_INFO", 20) + Number(1, 4) +
                           Number(0x02000000, 4) + Number(0, 4) + Number(2100, 4) +
                           Number(0xFFFFFFFF, 4) + Number(2000, 4);
  const std::string record = Padded("MMM\x03" + Number(1944 | 5 << 16, 4) + "a customer", 40) +
                             Number(1, 4) + Number(1, 4) + Number(1, 4);
  RsaKeyRecord key{.exponent_limbs = 1, .modulus_limbs = 3, .CutLen = 1};
  key.exponent = {11, 0};
  key.modulus = {0, 0, 0xE0, 0xFF, 0xFF, 0x00};
  const std::string modulus(256, '7');
  return {auth,
          Padded(info, 56) + Padded(record, 2044),
          std::string(key.bytes().begin(), key.bytes().end()) + "1234567890AB",
          "CUSTOM_AES_256 = " + std::string(kImageKey) + "\r\nFORCE_DEC = TRUE\n",
          "[KEY]\npublic_key_e = 010001\npublic_key_n = " + modulus +
              "\nprivate_key_d = " + modulus + "\nprivate_key_n = " + modulus + "\n",
          Enciphering{.engine = 1}.Bytes(std::string(64, 'i'))};
}
