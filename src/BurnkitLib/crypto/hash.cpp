#include "BurnkitLib/crypto/hash.h"

#define CRYPTOPP_ENABLE_NAMESPACE_WEAK 1
#include <cryptopp/md5.h>
#include <cryptopp/sha.h>

namespace burnkit {
namespace {

template <class Algorithm>
std::vector<uint8_t> Digest(std::span<const uint8_t> bytes) {
  std::vector<uint8_t> digest(Algorithm::DIGESTSIZE);
  Algorithm().CalculateDigest(digest.data(), bytes.data(), bytes.size());
  return digest;
}

}  // namespace

std::vector<uint8_t> Hash(HashKind kind, std::span<const uint8_t> bytes) {
  if (bytes.empty()) return {};
  if (kind == HashKind::HashMD5) return Digest<CryptoPP::Weak::MD5>(bytes);
  if (kind == HashKind::HashSHA1) return Digest<CryptoPP::SHA1>(bytes);
  return Digest<CryptoPP::SHA256>(bytes);
}

std::optional<SHA256Digest> SHA256(std::span<const uint8_t> bytes) {
  if (bytes.empty()) return std::nullopt;
  SHA256Digest digest;
  CryptoPP::SHA256().CalculateDigest(digest.data(), bytes.data(), bytes.size());
  return digest;
}

}  // namespace burnkit
