#include "CommonUtility/hex_text.h"

#include <algorithm>

#include "CommonUtility/Portable/text.h"
#include "CommonUtility/hex_dump.h"
#include "CommonUtility/unexported.h"

std::string HexByteText(std::span<const std::uint8_t> bytes) {
  std::string text;
  AppendHexBytes(bytes, &text);
  if (!text.empty()) text.pop_back();
  return text;
}

std::optional<std::vector<std::uint8_t>> HexTextBytes(std::string_view text) {
  std::vector<std::uint8_t> bytes;
  for (std::size_t at = 0; at < text.size(); at += 3) {
    const std::string_view pair = text.substr(at, 3);
    const int high = PortableHexDigitValue(pair[0]);
    const int low = pair.size() > 1 ? PortableHexDigitValue(pair[1]) : -1;
    if (high < 0 || low < 0 || (pair.size() > 2 && pair[2] != ' ')) return std::nullopt;
    bytes.push_back(static_cast<std::uint8_t>(high << 4 | low));
  }
  return bytes;
}

bool ParseHexByte(std::string_view text, std::uint8_t* value) {
  const bool valid = !text.empty() && text.size() <= 255 && std::ranges::all_of(text, [](char c) {
    return c == ' ' || PortableHexDigitValue(c) >= 0;
  });
  if (valid) *value = static_cast<std::uint8_t>(PortableParseHex(text));
  return valid;
}
