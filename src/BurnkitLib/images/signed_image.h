// The security data around a signed image:
//
//   [header for fastboot] header, content, signature [extension headers, from version 3 on]
//
// A cipher header may stand before all of it (enciphered_image.h).
#pragma once

#include <array>
#include <optional>
#include <span>
#include <string>
#include <vector>

#include "BurnkitLib/images/file_load_unit.h"

namespace burnkit {

inline constexpr uint32_t SEC_IMG_MAGIC = 0x53535353;
inline constexpr uint32_t kFastbootMagic = 0x46424642;

// Bytes of a file.
struct Stretch {
  uint64_t offset = 0, length = 0;
};

// What tells the kind of an image. 0 for one that is shorter, or can't be read.
uint32_t FirstWord(const FileLoadUnit& file);
inline bool IsSignedMagic(uint32_t word) { return word == SEC_IMG_MAGIC || word == kFastbootMagic; }

// Checks the stretch against the file before it makes room for it.
bool ReadStretch(const FileLoadUnit& file, Stretch stretch, std::vector<uint8_t>* bytes);

struct SignHeader {
  static constexpr size_t kSize = 64;

  SignHeader() = default;
  explicit SignHeader(std::span<const uint8_t, kSize> header);

  bool HasExtensions() const { return version >= 3; }

  std::array<uint8_t, kSize> bytes{};
  uint32_t magic = 0;
  int version = 0;  // 1 to 4
  std::string cust_name;
  uint32_t image_version = 0;
  uint64_t image_length = 0;
  Stretch hashed;     // of versions 1 and 2, from the content's start
  Stretch signature;  // from the header's start
};

// Its stretches count from the start of the file. Only the content is known to lie inside.
struct SignedImage {
  struct HashedRegion {
    uint32_t hash_type;
    Stretch stretch;
  };

  SignHeader header;
  Stretch content;  // what is written
  Stretch signature;
  std::vector<HashedRegion> regions;

  // From version 3 on.
  std::vector<uint8_t> extensions;  // all of their headers
  uint32_t hash_type = 0, signature_type = 0, chunk_size = 0;
  std::optional<std::vector<uint8_t>> sparse_data;  // what the agent gets instead of the headers
};

// S_SECURITY_SECURE_USB_DL_IMAGE_NOT_FOUND for what lies outside the file, ..._HASH_FAIL for an
// unknown hash, and ..._SIGN_HEADER_NOT_FOUND for a wrong magic.
STATUS_E ParseSignedImage(const FileLoadUnit& file, SignedImage* image);

// The image without what is known to be security data, as far as that can be told without a key.
FileLoadUnit WithoutSecurityData(FileLoadUnit file);

// The length of the header for fastboot; 0 without one.
uint32_t lib_extra_img_check(const FileLoadUnit& file);

// 0 for an unlocked secure read-only image. 1 to 4: it is none; -1 to -4: it can't be read.
int lib_sec_unlock_secro_check(const FileLoadUnit& file);

}  // namespace burnkit
