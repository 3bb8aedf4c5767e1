// Digests of bytes in memory.
#pragma once

#include <array>
#include <cstdint>
#include <optional>
#include <span>
#include <vector>

namespace burnkit {

enum class HashKind { HashMD5, HashSHA1, HashSHA256 };

// 16, 20 or 32 bytes. Hashing nothing is a mistake of the caller's, and gives nothing.
std::vector<uint8_t> Hash(HashKind kind, std::span<const uint8_t> bytes);

using SHA256Digest = std::array<uint8_t, 32>;
std::optional<SHA256Digest> SHA256(std::span<const uint8_t> bytes);

}  // namespace burnkit
