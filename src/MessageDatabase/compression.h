// The compressions that stored databases use.
#pragma once

#include <cstddef>
#include <cstdint>
#include <optional>
#include <string>
#include <string_view>

namespace edb {

// No stored database holds more than this in one piece.
inline constexpr std::size_t kMaxInflatedSize = 256u << 20;

enum class CompressionMethod : std::uint8_t { kLzma = 0, kZlib = 1, kStored = 2 };

std::string CompressZlib(std::string_view data);
// 5 bytes of properties, then the stream with its end marker.
std::string CompressLzma(std::string_view data);

// Exactly `size` bytes, or nothing.
std::optional<std::string> DecompressZlib(std::string_view data, std::size_t size);
std::optional<std::string> DecompressLzma(std::string_view data, std::size_t size);
std::optional<std::string> DecompressByMethod(CompressionMethod method, std::string_view data,
                                              std::size_t size);

}  // namespace edb
