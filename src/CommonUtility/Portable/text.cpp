#include "CommonUtility/Portable/text.h"

#include <algorithm>
#include <array>
#include <cerrno>
#include <cstdlib>
#include <cstring>
#include <limits>
#include <mutex>
#include <set>

#include "CommonUtility/bit_picture.h"

namespace {

struct WideStringPool {
  std::mutex lock;
  std::set<std::wstring> strings;
};

// Never destroyed: its strings are handed out for the life of the library.
WideStringPool& PortableWideStringPool() {
  static WideStringPool& pool = *new WideStringPool;
  return pool;
}

// As the C library does it for 32-bit numbers: a minus sign turns an unsigned one round.
template <class Number>
bool ParseNumber32(Number* out, const char* text, char** end, int base) {
  constexpr long long kHighest = std::numeric_limits<Number>::max();
  constexpr long long kLowest = std::numeric_limits<Number>::is_signed ? -kHighest - 1 : -kHighest;
  errno = 0;
  long long value = std::strtoll(text, end, base);
  if (value < kLowest || value > kHighest) {
    value = std::numeric_limits<Number>::is_signed && value < 0 ? kLowest : kHighest;
    errno = ERANGE;
  }
  *out = static_cast<Number>(value);
  return errno == 0;
}

bool IsControl(char c) { return static_cast<unsigned char>(c) < 0x20 || c == 0x7F; }

constexpr auto kDc2dcLevels = [] {
  std::array<std::array<char, 5>, 53> names{};
  for (int i = 0; i < 53; ++i) {
    names[i] = {static_cast<char>('0' + i / 10), '.', static_cast<char>('0' + i % 10), 'V', '\0'};
  }
  return names;
}();

}  // namespace

const wchar_t* PortableGetPooledWideString(const char* text) {
  if (!text) return nullptr;
  WideStringPool& pool = PortableWideStringPool();
  std::lock_guard guard(pool.lock);
  return pool.strings.insert(PortableAnsiToWide(text)).first->c_str();
}

void PortableClearWideStringPool() {
  WideStringPool& pool = PortableWideStringPool();
  std::lock_guard guard(pool.lock);
  pool.strings.clear();
}

bool PortableStrToDbl(double* out, const char* text, char** end) {
  errno = 0;
  *out = sys::ParseDouble(text, end);
  return errno == 0;
}

bool PortableStrToLong(std::int32_t* out, const char* text, char** end, int base) {
  return ParseNumber32(out, text, end, base);
}

bool PortableStrToULong(std::uint32_t* out, const char* text, char** end, int base) {
  return ParseNumber32(out, text, end, base);
}

bool PortableStrToInt64(std::int64_t* out, const char* text, char** end, int base) {
  errno = 0;
  *out = std::strtoll(text, end, base);
  return errno == 0;
}

bool PortableStrToUInt64(std::uint64_t* out, const char* text, char** end, int base) {
  errno = 0;
  *out = std::strtoull(text, end, base);
  return errno == 0;
}

std::int32_t PortableFirstNumber(const char* text) {
  const char* const digits = std::strpbrk(text, "0123456789");
  std::int32_t number = 0;
  if (digits) PortableStrToLong(&number, digits, nullptr, 10);
  return number;
}

int PortableHexDigitValue(char c) {
  if (c >= '0' && c <= '9') return c - '0';
  if (c >= 'a' && c <= 'f') return c - 'a' + 10;
  if (c >= 'A' && c <= 'F') return c - 'A' + 10;
  return -1;
}

std::uint32_t PortableParseHex(std::string_view text) {
  std::uint32_t value = 0;
  for (const char c : text) {
    const int digit = PortableHexDigitValue(c);
    if (digit >= 0) value = value << 4 | static_cast<std::uint32_t>(digit);
  }
  return value;
}

bool PortableStrTok(char* text, const char* delimiters, char** context, char** token) {
  *token = strtok_r(text, delimiters, context);
  return *token != nullptr;
}

std::string& PortableTrimLeadingControl(std::string& text) {
  text.erase(text.begin(), std::find_if_not(text.begin(), text.end(), IsControl));
  return text;
}

std::string& PortableTrimTrailingControl(std::string& text) {
  text.erase(std::find_if_not(text.rbegin(), text.rend(), IsControl).base(), text.end());
  return text;
}

std::string PortableBitPattern(std::uint16_t low, std::uint16_t value, std::uint16_t high) {
  return FormatBitRangeString(value, low, high);
}

std::int32_t PortableDc2dcLevelIndex(const char* name, bool include_zero) {
  for (std::size_t i = include_zero ? 0 : 1; name && i < kDc2dcLevels.size(); ++i) {
    if (std::strcmp(name, kDc2dcLevels[i].data()) == 0) return static_cast<std::int32_t>(i);
  }
  throw std::int32_t{-1};
}

const char* PortableDc2dcLevelName(std::uint8_t index) {
  return kDc2dcLevels[index < kDc2dcLevels.size() ? index : 0].data();
}
