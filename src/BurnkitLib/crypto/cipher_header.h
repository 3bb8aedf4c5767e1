// The header before an enciphered image or INI file.
#pragma once

#include <cstdint>
#include <optional>
#include <span>
#include <string>

namespace burnkit {

struct CipherHeader {
  static constexpr uint32_t kMagic = 0x63636363;
  static constexpr size_t kSize = 128;

  // Nothing when `bytes` don't begin with one.
  static std::optional<CipherHeader> Parse(std::span<const uint8_t> bytes);
  void Dump() const;  // into the log

  bool ResetsEachBlock() const { return vector_config == 1; }

  std::string customer_name;
  uint32_t image_length = 0, image_offset = 0;    // for the log alone
  uint32_t cipher_offset = 0, cipher_length = 0;  // what is enciphered, from the header's end
  uint32_t aes_version = 0;
  uint32_t vector_config = 0;
};

}  // namespace burnkit
