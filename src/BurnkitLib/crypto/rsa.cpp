#include "BurnkitLib/crypto/rsa.h"

#include <cryptopp/integer.h>

#include <algorithm>
#include <cstring>

#include "BurnkitLib/host/big_endian.h"

namespace burnkit {
namespace {

using CryptoPP::Integer;

Integer ToInteger(std::span<const uint8_t> limbs) {
  const std::vector<uint8_t> bytes = SwapLimbBytes(limbs);
  return Integer(bytes.data(), bytes.size());
}

// The lowest `size` bytes of the number.
void AppendLimbs(const Integer& number, size_t size, std::vector<uint8_t>* output) {
  for (size_t place = size; place > 0; place -= 2) {
    output->push_back(number.GetByte(place - 2));
    output->push_back(number.GetByte(place - 1));
  }
}

}  // namespace

std::optional<RsaKeyRecord> RsaKeyRecord::From(std::span<const uint8_t> bytes) {
  if (bytes.size() != sizeof(RsaKeyRecord)) return std::nullopt;
  RsaKeyRecord record;
  std::memcpy(&record, bytes.data(), sizeof(record));
  return record;
}

std::vector<uint8_t> SwapLimbBytes(std::span<const uint8_t> bytes) {
  std::vector<uint8_t> swapped(bytes.begin(), bytes.end());
  SwapPairs(swapped);
  return swapped;
}

RsaResult rsa_block_process(const RsaKeyRecord& key, RsaDirection direction,
                            std::span<const uint8_t> text, size_t capacity,
                            std::vector<uint8_t>* output) {
  if (std::max(key.exponent_limbs, key.modulus_limbs) > RsaKeyRecord::kMostLimbs) {
    return RsaResult::kInvalidRequest;
  }
  const Integer exponent = ToInteger({key.exponent.data(), 2 * key.exponent_limbs});
  const Integer modulus = ToInteger({key.modulus.data(), 2 * key.modulus_limbs});
  const size_t plain_size = 2 * key.CutLen, cipher_size = (modulus.ByteCount() + 1) / 2 * 2;
  if (plain_size == 0 || plain_size > cipher_size || exponent.IsZero()) {
    return RsaResult::kInvalidRequest;
  }

  const bool encrypts = direction == RsaDirection::kEncrypt;
  const size_t in_size = encrypts ? plain_size : cipher_size;
  const size_t out_size = encrypts ? cipher_size : plain_size;
  if (text.size() % (encrypts ? 2 : in_size) != 0) return RsaResult::kInvalidRequest;
  const size_t blocks = (text.size() + in_size - 1) / in_size;
  if (blocks * out_size / 2 > capacity) return RsaResult::kOutputTooSmall;

  std::vector<uint8_t> input(text.begin(), text.end());
  input.resize(blocks * in_size);
  output->clear();
  for (size_t offset = 0; offset < input.size(); offset += in_size) {
    const Integer block = ToInteger({input.data() + offset, in_size}) % modulus;
    AppendLimbs(a_exp_b_mod_c(block, exponent, modulus), out_size, output);
  }
  return RsaResult::kDone;
}

std::optional<uint16_t> mp_calc_mcoeff(std::span<const uint8_t> modulus) {
  const Integer number = ToInteger(modulus);
  if (number.IsEven()) return std::nullopt;
  return static_cast<uint16_t>(0x10000 - number.InverseMod(0x10000));
}

}  // namespace burnkit
