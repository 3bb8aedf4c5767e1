// A CDMA2000 phone's identity as the texts in callers' records.
#pragma once

#include <charconv>
#include <cinttypes>
#include <cstdint>
#include <cstdio>
#include <optional>
#include <span>
#include <string_view>

namespace c2k {

inline void FormatIdentity(std::uint64_t meid, std::uint32_t esn, char (&meid_text)[17],
                           char (&esn_text)[9]) {
  std::snprintf(meid_text, sizeof meid_text, "%014" PRIX64, meid);
  std::snprintf(esn_text, sizeof esn_text, "%08" PRIX32, esn);
}

// Nothing unless all of the text is a hexadecimal number of at most 56 bits, which a MEID with its
// check digit exceeds, and it ends inside its array.
inline std::optional<std::uint64_t> ParseIdentity(std::span<const char> array) {
  std::string_view text(array.data(), array.size());
  const std::size_t length = text.find('\0');
  if (length == text.npos) return std::nullopt;
  text = text.substr(0, length);
  if (text.starts_with("0x") || text.starts_with("0X")) text.remove_prefix(2);
  std::uint64_t number;
  const auto [end, error] = std::from_chars(text.begin(), text.end(), number, 16);
  if (error != std::errc() || end != text.end() || number >> 56 != 0) return std::nullopt;
  return number;
}

}  // namespace c2k
