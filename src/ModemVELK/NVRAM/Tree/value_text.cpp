#include "ModemVELK/NVRAM/Tree/value_text.h"

#include <algorithm>
#include <cstring>

#include "CommonUtility/Portable/text.h"
#include "MessageDatabase/member_value.h"

namespace {

constexpr char kInvalidEnum[] = "Invalid Enum";
constexpr char kInvalidBits[] = ":Invalid Bit Value";

bool IsEnumSize(int size) { return size == 1 || size == 2 || size == 4; }

// As an enum's member is read: its bytes, without a sign.
std::int32_t LowBytes(const void* bytes, int size) {
  std::int32_t value = 0;
  if (IsEnumSize(size)) std::memcpy(&value, bytes, size);
  return value;
}

std::string FormatEnumValue(const NvramTreeNodeInfo& node, const unsigned char* bytes) {
  const int size = node.member.size;
  const std::int32_t value = LowBytes(bytes, size);
  if (const edb::EnumItem* const item = node.enumeration->NameOf(value)) {
    return std::to_string(value) + ':' + item->name;
  }
  const auto is_below_0 = [&](const edb::EnumItem& item) {
    return IsEnumSize(size) && item.value < 0 && LowBytes(&item.value, size) == value;
  };
  const auto item = std::ranges::find_if(node.enumeration->items, is_below_0);
  const bool is_valid = item != node.enumeration->items.end();
  return std::to_string(value) + ':' + (is_valid ? item->name : kInvalidEnum);
}

std::optional<std::string> FormatScalarValue(const edb::Declaration& member, char mode,
                                             const unsigned char* bytes) {
  constexpr std::uint32_t kFloats = type_word::kFloat | type_word::kDouble | type_word::kLongDouble;
  if (mode == 'C' && (member.word & type_word::kChar) != 0 && member.size > 0) {
    return *bytes == 0 ? "''" : std::string{'\'', static_cast<char>(*bytes), '\''};
  }
  QBTtype value;
  if (!edb::ReadMemberValue(member, bytes, /*big_endian=*/false, &value)) return "";
  if (mode == 'H' || mode == 'C' || (member.word & kFloats) != 0) return value.ToHexString();
  if (mode == 'D') return value.ToString();
  return std::nullopt;
}

std::string FormatBitFieldValue(const NVram_bitdata& bits, char mode, const unsigned char* bytes) {
  std::string text;
  if (bits.FindDescription(bits.GetBitFieldValue(bytes), &text)) return text;
  text = mode == 'H'   ? bits.BitFieldValueToHexString(bytes)
         : mode == 'C' ? bits.BitFieldValueToCharString(bytes)
                       : bits.BitFieldValueToString(bytes);
  return bits.Bit_value_description_list.empty() ? text : text + kInvalidBits;
}

// The number at the start of a text, or 0; beyond its type's range the nearest one. A minus sign
// turns an unsigned number round.
std::uint64_t ParseDecimal(const std::string& text, bool is_signed, bool is_wide) {
  const auto parse = [&]<class Number>(bool (*function)(Number*, const char*, char**, int)) {
    Number number;
    function(&number, text.c_str(), nullptr, 10);
    return static_cast<std::uint64_t>(number);
  };
  if (is_wide) return is_signed ? parse(PortableStrToInt64) : parse(PortableStrToUInt64);
  return is_signed ? parse(PortableStrToLong) : parse(PortableStrToULong);
}

std::int32_t LeadingNumber(const std::string& text) {
  return static_cast<std::int32_t>(ParseDecimal(text, /*is_signed=*/true, /*is_wide=*/false));
}

// "'A'", "0x41" or "65", extended to 64 bits.
std::optional<std::uint64_t> ParseValueText(const std::string& text, bool is_signed, bool is_wide) {
  if (text.empty()) return std::nullopt;
  if (text.front() == '\'' && text.back() == '\'') {
    if (text.size() == 2) return 0;
    if (text.size() == 3) return static_cast<std::int8_t>(text[1]);
    return std::nullopt;
  }
  if (text.starts_with("0x")) {
    std::uint64_t number = 0;
    for (const char character : text.substr(2)) {
      const int digit = PortableHexDigitValue(character);
      if (digit < 0) return std::nullopt;
      number = number << 4 | digit;
    }
    return number;
  }
  if (text.find_first_not_of("0123456789", text.front() == '-') != text.npos) return std::nullopt;
  return ParseDecimal(text, is_signed, is_wide);
}

bool SetBitFieldValueText(const NvramTreeNodeInfo& node, const std::string& text,
                          unsigned char* bytes) {
  const NVram_bitdata& bits = *node.bits;
  if (bits.StorageBytes() > node.member.size) return false;  // it would change the next member
  std::int32_t value;
  const bool has_names = !bits.Bit_value_description_list.empty();
  const std::size_t invalid = text.find(kInvalidBits);
  if (has_names && invalid == text.npos) {
    // Several values may have this name, such as "Reserved".
    std::string present;
    if (bits.FindDescription(bits.GetBitFieldValue(bytes), &present) && present == text)
      return true;
    if (!bits.FindValue(text, &value)) return false;
  } else {
    // The number before the remark is in the node's mode.
    const auto number = ParseValueText(has_names ? text.substr(0, invalid) : text,
                                       /*is_signed=*/true, /*is_wide=*/false);
    if (!number) return false;
    value = static_cast<std::int32_t>(*number);
  }
  return bits.SetValue(bytes, value);
}

bool SetEnumValueText(const NvramTreeNodeInfo& node, const std::string& text,
                      unsigned char* bytes) {
  const int size = node.member.size;
  const std::size_t colon = text.find(':');
  const bool has_number = colon != text.npos;
  const std::string name = has_number ? text.substr(colon + 1) : text;
  std::int32_t value = LeadingNumber(text);
  if (name == kInvalidEnum) {
    if (!has_number) return false;
  } else {
    const edb::EnumItem* const item = node.enumeration->ValueOf(name);
    if (item == nullptr) return false;
    if (has_number && value != item->value && value != LowBytes(&item->value, size)) return false;
    value = item->value;
  }
  if (!IsEnumSize(size)) return false;
  std::memcpy(bytes, &value, size);
  return true;
}

}  // namespace

std::optional<std::string> FormatValue(const NvramTreeNodeInfo& node, char mode,
                                       const unsigned char* record) {
  const unsigned char* const bytes = record + node.offset;
  if (node.bits != nullptr) return FormatBitFieldValue(*node.bits, mode, bytes);
  if (node.enumeration != nullptr) return FormatEnumValue(node, bytes);
  return FormatScalarValue(node.member, mode, bytes);
}

bool StoreValue(const NvramTreeNodeInfo& node, const std::string& text, unsigned char* record) {
  unsigned char* const bytes = record + node.offset;
  if (node.bits != nullptr) return SetBitFieldValueText(node, text, bytes);
  if (node.enumeration != nullptr) return SetEnumValueText(node, text, bytes);
  const int size = node.member.size;
  // The size decides, for a processor's "long" may have 64 bits.
  const auto number = ParseValueText(text, node.kind <= NvramTreeKind::kLongLong, size == 8);
  if (!number || !QBTtype::IsValueSize(size)) return false;
  std::memcpy(bytes, &*number, size);
  return true;
}
