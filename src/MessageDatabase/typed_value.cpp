#include "MessageDatabase/typed_value.h"

#include <algorithm>
#include <array>
#include <cstring>
#include <istream>
#include <ostream>

namespace {

struct TagRow {
  const char* name;
  int size;
};
constexpr std::array<TagRow, 10> kTags{{{"CHAR", 1},
                                        {"SHORT", 2},
                                        {"INT", 4},
                                        {"LONG", 4},
                                        {"LLONG", 8},
                                        {"UCHAR", 1},
                                        {"USHORT", 2},
                                        {"UINT", 4},
                                        {"ULONG", 4},
                                        {"ULLONG", 8}}};

bool IsKnownTag(int tag) { return tag >= 0 && tag < static_cast<int>(kTags.size()); }

// The low `size` bytes as a number of 64 bits.
std::uint64_t Extend(std::uint64_t bits, int size, bool with_sign) {
  const int unused = 64 - 8 * size;
  bits <<= unused;
  return with_sign ? static_cast<std::uint64_t>(static_cast<std::int64_t>(bits) >> unused)
                   : bits >> unused;
}

struct Operands {
  Operands(const QBTtype& a, const QBTtype& b) : left(a), right(b) {
    const int tag = PromoteTags(a.tag, b.tag);
    left.ConvertTo(tag);
    right.ConvertTo(tag);
  }
  bool Signed() const { return IsSignedTag(left.tag); }
  QBTtype Result(std::uint64_t bits) const { return {bits, left.tag}; }

  QBTtype left, right;
};

}  // namespace

const char* DlMemberTypeName(int tag) { return IsKnownTag(tag) ? kTags[tag].name : "UNKNOWN"; }

int DlMemberTypeSize(int tag) { return IsKnownTag(tag) ? kTags[tag].size : 4; }

bool DlMemberTypeIsUnsigned(int tag) { return !IsKnownTag(tag) || IsUnsignedTag(tag); }

int PromoteTags(int left, int right) {
  if (IsSignedTag(left) == IsSignedTag(right)) return std::max(left, right);
  const int unsigned_tag = std::max(left, right);
  const int signed_tag = std::min(left, right);
  return unsigned_tag - QBTtype::kUChar >= signed_tag ? unsigned_tag : QBTtype::kInt;
}

QBTtype& QBTtype::operator=(const QBTtype& other) {
  value = other.AsUInt64();
  return *this;
}

std::uint64_t QBTtype::AsUInt64() const {
  return IsKnownTag(tag) ? Extend(value, kTags[tag].size, IsSignedTag(tag)) : value;
}

bool QBTtype::IsPositive() const {
  if (!IsKnownTag(tag)) return false;
  return IsSignedTag(tag) ? AsInt64() > 0 : AsUInt64() > 0;
}

void QBTtype::ConvertTo(std::int32_t new_tag) {
  value = AsUInt64();
  tag = new_tag;
}

void QBTtype::WriteBytes(void* buffer, int size, bool big_endian) const {
  if (!IsKnownTag(tag) || !IsValueSize(size)) return;
  const std::uint64_t bits = AsUInt64();
  auto* bytes = static_cast<std::uint8_t*>(buffer);
  std::memcpy(bytes, &bits, size);
  if (big_endian) std::reverse(bytes, bytes + size);
}

void QBTtype::ReadBytes(const void* buffer, int size, bool big_endian) {
  if (!IsKnownTag(tag) || !IsValueSize(size)) return;
  std::array<std::uint8_t, 8> bytes{};
  std::memcpy(bytes.data(), buffer, size);
  if (big_endian) std::reverse(bytes.begin(), bytes.begin() + size);
  std::memcpy(&value, bytes.data(), sizeof(value));
  const bool with_sign = size == 1 ? IsSignedTag(tag) : size == 4;
  value = Extend(value, size, with_sign);
}

std::string QBTtype::ToString() const {
  if (!IsKnownTag(tag)) return {};
  return IsSignedTag(tag) ? std::to_string(AsInt64()) : std::to_string(AsUInt64());
}

std::string QBTtype::ToHexString() const {
  if (!IsKnownTag(tag)) return {};
  return std::string("0x") + PaddedDigits(value, 4, 2 * kTags[tag].size);
}

std::string QBTtype::ToOctalString() const {
  if (!IsKnownTag(tag)) return {};
  const std::uint32_t low = AsUInt32();
  switch (kTags[tag].size) {
    case 1:
      return std::string("0") + PaddedDigits(AsUInt8(), 3, 3);
    case 2:
      return std::string("0") + PaddedDigits(AsUInt16(), 3, 6);
    case 4:
      return std::string("0") + PaddedDigits(low, 3, 11);
    default:
      return std::string("0") + PaddedDigits(value >> 32, 3, 11) + PaddedDigits(low, 3, 11);
  }
}

std::string QBTtype::ToBinaryString() const {
  return IsKnownTag(tag) ? PaddedDigits(value, 1, 8 * kTags[tag].size) : std::string();
}

std::string QBTtype::ToCharString() const {
  if (!IsKnownTag(tag)) return {};
  if (kTags[tag].size > 1) return HexBytes(value, kTags[tag].size);
  const char character = static_cast<char>(value);
  return std::string(1, character >= 32 && character <= 126 ? character : ' ');
}

void QBTtype::WriteTo(std::ostream& out) const {
  out.write(reinterpret_cast<const char*>(&tag), sizeof(tag));
  out.write(reinterpret_cast<const char*>(&value), sizeof(value));
}

void QBTtype::ReadFrom(std::istream& in) {
  in.read(reinterpret_cast<char*>(&tag), sizeof(tag));
  in.read(reinterpret_cast<char*>(&value), sizeof(value));
}

QBTtype operator+(const QBTtype& left, const QBTtype& right) {
  const Operands both(left, right);
  return both.Result(both.left.AsUInt64() + both.right.AsUInt64());
}

QBTtype operator/(const QBTtype& left, const QBTtype& right) {
  const Operands both(left, right);
  const std::uint64_t dividend = both.left.AsUInt64(), divisor = both.right.AsUInt64();
  if (divisor == 0) return both.Result(0);
  if (!both.Signed()) return both.Result(dividend / divisor);
  // The most negative number has no positive counterpart: negating it as unsigned wraps.
  if (both.right.AsInt64() == -1) return both.Result(0 - dividend);
  return both.Result(both.left.AsInt64() / both.right.AsInt64());
}

QBTtype operator%(const QBTtype& left, const QBTtype& right) {
  const Operands both(left, right);
  const std::uint64_t dividend = both.left.AsUInt64(), divisor = both.right.AsUInt64();
  if (divisor == 0) return both.Result(0);
  if (!both.Signed()) return both.Result(dividend % divisor);
  if (both.right.AsInt64() == -1) return both.Result(0);
  return both.Result(both.left.AsInt64() % both.right.AsInt64());
}

QBTtype operator&(const QBTtype& left, const QBTtype& right) {
  const Operands both(left, right);
  return both.Result(both.left.AsUInt64() & both.right.AsUInt64());
}

QBTtype operator>>(const QBTtype& left, const QBTtype& right) {
  const Operands both(left, right);
  const bool wide = DlMemberTypeSize(both.left.tag) == 8;
  const unsigned count = both.right.AsUInt8() & (wide ? 0xFFu : 31u);
  if (both.Signed()) return both.Result(both.left.AsInt64() >> std::min(count, 63u));
  return both.Result(count > 63 ? 0 : both.left.AsUInt64() >> count);
}

QBTtype operator~(const QBTtype& operand) { return {~operand.value, operand.tag}; }

bool operator==(const QBTtype& left, const QBTtype& right) {
  const Operands both(left, right);
  return both.left.AsUInt64() == both.right.AsUInt64();
}

bool operator<(const QBTtype& left, const QBTtype& right) {
  const Operands both(left, right);
  return both.Signed() ? both.left.AsInt64() < both.right.AsInt64()
                       : both.left.AsUInt64() < both.right.AsUInt64();
}

bool operator<=(const QBTtype& left, const QBTtype& right) { return !(right < left); }

bool operator>=(const QBTtype& left, const QBTtype& right) { return !(left < right); }

bool operator&&(const QBTtype& left, const QBTtype& right) {
  const Operands both(left, right);
  return both.left.AsUInt64() != 0 && both.right.AsUInt64() != 0;
}

bool operator||(const QBTtype& left, const QBTtype& right) {
  const Operands both(left, right);
  return both.left.AsUInt64() != 0 || both.right.AsUInt64() != 0;
}

std::string HexBytes(std::uint64_t number, int bytes) {
  std::string text;
  while (bytes-- > 0) text += PaddedDigits(number >> (8 * bytes), 4, 2) + " ";
  return text;
}

std::string PaddedDigits(std::uint64_t number, int bits, int digits) {
  std::string text(digits, '0');
  for (auto digit = text.rbegin(); digit != text.rend(); ++digit) {
    *digit = "0123456789abcdef"[number & ((1u << bits) - 1)];
    number >>= bits;
  }
  return text;
}
