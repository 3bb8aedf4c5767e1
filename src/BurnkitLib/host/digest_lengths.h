// How long hashes and signatures are, by the numbers that images and agents have for their kinds.
#pragma once

#include <cstdint>
#include <iterator>

namespace burnkit {

// Both in bytes; 0 for "none" and for an unknown kind.
constexpr uint32_t GetHashLength(uint32_t hash_type) {
  constexpr uint32_t kLengths[] = {0, 16, 20, 32, 64};
  return hash_type < std::size(kLengths) ? kLengths[hash_type] : 0;
}

constexpr uint32_t GetSignatureLength(uint32_t signature_type) {
  constexpr uint32_t kLengths[] = {0, 64, 128, 256};
  return signature_type < std::size(kLengths) ? kLengths[signature_type] : 0;
}

}  // namespace burnkit
