#include "CommonUtility/value_list.h"

#include <algorithm>
#include <cmath>

std::vector<std::string> Tokenize(std::string_view text, TokenKind kind) {
  const auto belongs = [kind](char c) {
    if (c >= '0' && c <= '9') return true;
    if (kind == TokenKind::kDigits) return false;
    const bool letter = (c >= 'A' && c <= 'Z') || (c >= 'a' && c <= 'z');
    return c == '-' || c == '+' || c == '.' || c == 'E' || c == 'e' ||
           (letter && kind == TokenKind::kWords);
  };
  std::vector<std::string> tokens;
  for (auto at = text.begin(); (at = std::find_if(at, text.end(), belongs)) != text.end();) {
    const auto end = std::find_if_not(at, text.end(), belongs);
    tokens.emplace_back(at, end);
    at = end;
  }
  return tokens;
}

std::uint32_t UnsignedNumber(const std::string& token) {
  const double number = sys::ParseDouble(token.c_str(), nullptr);
  return std::fabs(number) < 0x1p63 ? static_cast<std::uint32_t>(static_cast<std::int64_t>(number))
                                    : 0;
}

std::string FormatCharList(std::span<const char> values, char delimiter) {
  std::string text;
  for (const char value : values) text.append({value, delimiter});
  return text.substr(0, text.size() - !text.empty());
}
