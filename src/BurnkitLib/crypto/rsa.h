// RSA as the chips' boot ROMs do it: no padding, and numbers in limbs of 16 bits, the most
// significant limb first and each of them little-endian.
#pragma once

#include <array>
#include <cstdint>
#include <optional>
#include <span>
#include <vector>

namespace burnkit {

// A key as boot loaders carry it. The hash of these very bytes is blown into a chip's fuses.
struct RsaKeyRecord {
  static constexpr uint32_t kMostLimbs = 128;

  // Nothing unless `bytes` are just one record.
  static std::optional<RsaKeyRecord> From(std::span<const uint8_t> bytes);
  std::span<const uint8_t> bytes() const {
    return {reinterpret_cast<const uint8_t*>(this), sizeof(*this)};
  }

  uint32_t exponent_limbs = 0;
  uint32_t modulus_limbs = 0;
  uint16_t MCoeff = 0;  // for the boot ROM's arithmetic; ours needs none
  uint16_t CutLen = 0;  // the limbs of a block of plain text
  std::array<uint8_t, 2 * kMostLimbs> exponent{};
  std::array<uint8_t, 2 * kMostLimbs> modulus{};
};
static_assert(sizeof(RsaKeyRecord) == 524);

enum class RsaDirection { kDecrypt, kEncrypt };
enum class RsaResult { kDone = 0, kOutputTooSmall = 3, kInvalidRequest = 5 };

// Raises each block of `text` to the key's exponent. Plain text is cut into blocks of CutLen limbs,
// the last one filled up with zeros; a block of cipher text is as long as the modulus. `capacity`
// is the number of limbs that `output` may get. The key may come from a file: one that is all zero,
// or whose lengths don't fit, is an invalid request.
RsaResult rsa_block_process(const RsaKeyRecord& key, RsaDirection direction,
                            std::span<const uint8_t> text, size_t capacity,
                            std::vector<uint8_t>* output);

// The MCoeff of a modulus: its negative inverse modulo 2^16. An even one has none.
std::optional<uint16_t> mp_calc_mcoeff(std::span<const uint8_t> modulus);

// Limbs from bytes that stand most significant first, and back. The length is even.
std::vector<uint8_t> SwapLimbBytes(std::span<const uint8_t> bytes);

}  // namespace burnkit
