// An adapter's configuration data, by words and as hexadecimal text.
#include <cstring>
#include <vector>

#include "ApVELK/WiFi/WPDNIC/adapter.h"
#include "ApVELK/WiFi/wifi.h"
#include "CommonUtility/Portable/text.h"
#include "System/text.h"

namespace {

constexpr std::uint32_t kWords = 256;
constexpr std::uint32_t kLongestText = 511;
constexpr std::size_t kValueOffset = 4;

std::string ConfigRecord(std::uint32_t index, std::uint32_t value) {
  constexpr char kMethod = 1;
  return {kMethod, static_cast<char>(index), 0,
          0,       static_cast<char>(value), static_cast<char>(value >> 8)};
}

bool IsGoodRange(std::uint32_t offset, std::uint32_t count) {
  return count != 0 && count <= kLongestText / 2 && offset <= 2 * kWords - count;
}

// Reads no further than the first character that is no digit.
std::optional<std::vector<std::uint8_t>> ParseBytes(const char* text, std::uint32_t count) {
  std::vector<std::uint8_t> bytes(count);
  for (std::uint32_t i = 0; i < 2 * count; ++i) {
    const int digit = PortableHexDigitValue(text[i]);
    if (digit < 0) return std::nullopt;
    bytes[i / 2] = static_cast<std::uint8_t>(bytes[i / 2] << 4 | digit);
  }
  return bytes;
}

}  // namespace

std::uint32_t CAdapter::ConfigOid(CFG_SRC_TYPE_T source) const {
  return source == CFG_SRC_0 ? kOidConfig0 : source == CFG_SRC_1 ? kOidConfig1 : config_oid_;
}

VELK_RESULT CAdapter::queryConfig(CFG_SRC_TYPE_T* source) {
  *source = CFG_SRC_0;
  std::uint32_t count, more;
  if (const VELK_RESULT result = QueryWord(kOidConfigSources, {0}, &count)) return result;
  config_oid_ = count == 0 ? kOidConfig0 : kOidConfig1;
  if (count == 0) return VELK_SUCCESS;
  *source = static_cast<CFG_SRC_TYPE_T>(count);
  if (const VELK_RESULT result = QueryWord(kOidMoreConfigSources, {0}, &more)) return result;
  *source = static_cast<CFG_SRC_TYPE_T>(count + (more != 0));
  return VELK_SUCCESS;
}

VELK_RESULT CAdapter::QueryConfigRecord(std::uint32_t oid, std::string record,
                                        std::uint32_t* value) {
  const VELK_RESULT result = queryOID(oid, &record, record.size());
  if (result == VELK_SUCCESS) *value = PaddedAt<std::uint16_t>(record, kValueOffset);
  return result;
}

VELK_RESULT CAdapter::readConfigData(std::uint32_t index, std::uint32_t* value,
                                     CFG_SRC_TYPE_T source) {
  if (index >= kWords) return Refuse("no such word");
  return QueryConfigRecord(ConfigOid(source), ConfigRecord(index, 0), value);
}

VELK_RESULT CAdapter::writeConfigData(std::uint32_t index, std::uint32_t value,
                                      CFG_SRC_TYPE_T source) {
  if (index >= kWords) return Refuse("no such word");
  return setOID(ConfigOid(source), ConfigRecord(index, value));
}

VELK_RESULT CAdapter::ReadConfigBytes(std::uint32_t offset, std::span<std::uint8_t> bytes,
                                      CFG_SRC_TYPE_T source) {
  std::uint32_t word = 0;
  for (std::uint32_t i = 0; i < bytes.size(); ++i) {
    const std::uint32_t place = offset + i;
    if (i == 0 || place % 2 == 0) {
      if (const VELK_RESULT result = readConfigData(place / 2, &word, source)) return result;
    }
    bytes[i] = static_cast<std::uint8_t>(word >> (place % 2 * 8));
  }
  return VELK_SUCCESS;
}

VELK_RESULT CAdapter::eepromReadByteStr(std::uint32_t offset, std::uint32_t count, char* text,
                                        CFG_SRC_TYPE_T source) {
  if (!IsGoodRange(offset, count)) return Refuse("no such range of bytes");
  std::vector<std::uint8_t> bytes(count);
  if (const VELK_RESULT result = ReadConfigBytes(offset, bytes, source)) return result;
  std::string digits;
  for (const std::uint8_t byte : bytes) digits += sys::Format("%02X", byte);
  std::memcpy(text, digits.c_str(), digits.size() + 1);
  return VELK_SUCCESS;
}

VELK_RESULT CAdapter::eepromWriteByteStr(std::uint32_t offset, std::uint32_t count,
                                         const char* text, CFG_SRC_TYPE_T source) {
  if (!IsGoodRange(offset, count)) return Refuse("no such range of bytes");
  const auto bytes = ParseBytes(text, count);
  if (!bytes) return Refuse("the text hasn't so many hexadecimal digits");
  const std::uint32_t end = offset + count;
  for (std::uint32_t index = offset / 2; 2 * index < end; ++index) {
    const std::uint32_t low = 2 * index, high = low + 1;
    std::uint32_t word = 0;
    if (low < offset || high >= end) {  // half of it stays
      if (const VELK_RESULT result = readConfigData(index, &word, source)) return result;
    }
    if (low >= offset) word = (word & 0xFF00) | (*bytes)[low - offset];
    if (high < end) word = (word & 0x00FF) | (*bytes)[high - offset] << 8;
    if (const VELK_RESULT result = writeConfigData(index, word, source)) return result;
  }
  return VELK_SUCCESS;
}
