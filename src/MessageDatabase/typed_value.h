// An integer whose C type is known only at run time: a member of a message, a field of an NVRAM
// record.
#pragma once

#include <concepts>
#include <cstdint>
#include <iosfwd>
#include <string>

// What a tag stands for. Any other number is "UNKNOWN", unsigned and 4 bytes wide.
const char* DlMemberTypeName(int tag);
int DlMemberTypeSize(int tag);
bool DlMemberTypeIsUnsigned(int tag);

// Signed and unsigned types stand in the same order, five apart; promotion counts on it.
inline constexpr bool IsSignedTag(int tag) { return tag < 5; }
inline constexpr bool IsUnsignedTag(int tag) { return tag >= 5; }
// The common type of two operands. Narrow ones stay narrow, and an unsigned one beside a signed one
// of higher rank makes an int, whatever their widths: these rules are the system's own, not C's.
int PromoteTags(int left, int right);

class QBTtype {
 public:
  enum Tag : std::int32_t {
    kNone = -1,
    kChar,
    kShort,
    kInt,
    kLong,  // 32 bits, as on the targets
    kLongLong,
    kUChar,
    kUShort,
    kUInt,
    kULong,
    kULongLong,
  };

  constexpr QBTtype() = default;
  constexpr QBTtype(std::uint64_t bits, std::int32_t type) : value(bits), tag(type) {}
  template <std::integral T>
  explicit constexpr QBTtype(T number)
      : value(static_cast<std::uint64_t>(number)), tag(TagOf<T>()) {}
  constexpr QBTtype(const QBTtype&) = default;
  // Keeps this object's type: the other's value is converted to it.
  QBTtype& operator=(const QBTtype& other);

  static constexpr bool IsValueSize(int size) {
    return size == 1 || size == 2 || size == 4 || size == 8;
  }
  static constexpr std::int32_t TagOfSize(int size, bool is_unsigned) {
    const int rank = size == 1 ? kChar : size == 2 ? kShort : size == 4 ? kInt : kLongLong;
    return is_unsigned ? rank + kUChar : rank;
  }
  template <std::integral T>
  static constexpr std::int32_t TagOf() {
    return TagOfSize(sizeof(T), std::is_unsigned_v<T>);
  }

  // The value, extended by the sign of its own type or cut to the low bits.
  std::uint64_t AsUInt64() const;
  std::int64_t AsInt64() const { return static_cast<std::int64_t>(AsUInt64()); }
  std::uint32_t AsUInt32() const { return static_cast<std::uint32_t>(AsUInt64()); }
  std::int32_t AsInt32() const { return static_cast<std::int32_t>(AsUInt64()); }
  std::uint16_t AsUInt16() const { return static_cast<std::uint16_t>(AsUInt64()); }
  std::int16_t AsInt16() const { return static_cast<std::int16_t>(AsUInt64()); }
  std::uint8_t AsUInt8() const { return static_cast<std::uint8_t>(AsUInt64()); }
  std::int8_t AsInt8() const { return static_cast<std::int8_t>(AsUInt64()); }

  bool IsPositive() const;
  void ConvertTo(std::int32_t new_tag);

  // Both take 1, 2, 4 or 8 bytes and do nothing for any other size. Reading keeps the type. Two
  // bytes read into a wider type are never sign-extended, four always are: stored databases count
  // on it.
  void WriteBytes(void* buffer, int size, bool big_endian = false) const;
  void ReadBytes(const void* buffer, int size, bool big_endian = false);

  // Lower-case digits, padded to the width of the type; empty for an unknown type.
  std::string ToString() const;        // decimal
  std::string ToHexString() const;     // "0x0a"
  std::string ToOctalString() const;   // "0012"
  std::string ToBinaryString() const;  // "00001010"
  std::string ToCharString() const;    // "A", or "12 34 " for wider types

  // Type and value as 12 bytes.
  void WriteTo(std::ostream& out) const;
  void ReadFrom(std::istream& in);

  std::uint64_t value = 0;  // bits above the width of the type mean nothing
  std::int32_t tag = kInt;
};

// Both operands are converted to their common type first; the result has that type. What has no
// answer, such as a division by 0, is 0.
QBTtype operator+(const QBTtype& left, const QBTtype& right);
QBTtype operator/(const QBTtype& left, const QBTtype& right);
QBTtype operator%(const QBTtype& left, const QBTtype& right);
QBTtype operator&(const QBTtype& left, const QBTtype& right);
QBTtype operator>>(const QBTtype& left, const QBTtype& right);
QBTtype operator~(const QBTtype& operand);
bool operator==(const QBTtype& left, const QBTtype& right);
bool operator<(const QBTtype& left, const QBTtype& right);
bool operator<=(const QBTtype& left, const QBTtype& right);
bool operator>=(const QBTtype& left, const QBTtype& right);
bool operator&&(const QBTtype& left, const QBTtype& right);
bool operator||(const QBTtype& left, const QBTtype& right);

// The low bytes of a number from the most significant down: "12 34 ".
std::string HexBytes(std::uint64_t number, int bytes);
// The low digits of a number; each stands for `bits` bits (1, 3 or 4).
std::string PaddedDigits(std::uint64_t number, int bits, int digits);
