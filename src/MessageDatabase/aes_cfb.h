// What the library knows and doesn't export.
//
// The cipher of protected trace texts: AES-128 in CFB mode, with feedback of whole blocks.
#pragma once

#include <array>
#include <cstdint>
#include <string>
#include <string_view>

namespace edb {

using KeyRecord = std::array<std::uint8_t, 32>;  // the key, then the initial value

std::string EncryptBufferAesCfb(std::string_view data, const KeyRecord& key);
std::string DecryptBufferAesCfb(std::string_view data, const KeyRecord& key);

}  // namespace edb
