#include "Utilities/FrameCodec/mipc_tlv.h"

#include <algorithm>
#include <functional>
#include <numeric>
#include <utility>

namespace {

constexpr std::uint32_t kMagic = 0x24541984;
constexpr std::uint16_t kHeaderLength = 16;
constexpr std::size_t kItemHead = 4;

// Items begin at multiples of 8.
constexpr std::size_t Padding(std::size_t value_length) { return -(kItemHead + value_length) % 8; }

char ExclusiveOr(std::string_view bytes) {
  return std::accumulate(bytes.begin(), bytes.end(), char{}, std::bit_xor<char>());
}

}  // namespace

bool BuildMipcCommandMessage(std::uint16_t id, std::uint16_t token, MipcTlvList items,
                             std::string* message) {
  std::size_t length = 0;
  for (const auto& [type, value] : items) {
    if (!value.empty()) length += kItemHead + value.size() + Padding(value.size());
  }
  if (length > UINT16_MAX) return false;
  edb::ByteWriter writer;
  writer(kMagic, std::uint32_t{0}, kHeaderLength, id, token, static_cast<std::uint16_t>(length));
  for (const auto& [type, value] : items) {
    if (value.empty()) continue;
    writer(type, static_cast<std::uint16_t>(value.size()));
    writer.Append(value);
    writer.Append(std::string_view("\0\0\0\0\0\0\0", Padding(value.size())));
  }
  *message = std::move(writer).bytes();
  return true;
}

char MipcTlvChecksum(MipcTlvList items) {
  char checksum = 0;
  for (const auto& [type, value] : items) {
    if (value.empty()) continue;
    const std::size_t head = type ^ value.size();
    checksum ^= static_cast<char>(head ^ head >> 8) ^ ExclusiveOr(value);
  }
  return checksum;
}

MipcTlvReader::MipcTlvReader(std::string_view message) : message_(message), reader_(message) {
  constexpr std::size_t kIdOffset = 10;
  reader_.Seek(kIdOffset);
  id_ = reader_.Number<std::uint16_t>();
  token_ = reader_.Number<std::uint16_t>();
  if (reader_.Number<std::uint16_t>() != reader_.remaining()) reader_.Fail();
}

std::optional<MipcTlvItem> MipcTlvReader::Next() {
  if (!reader_.ok() || reader_.remaining() == 0) return std::nullopt;
  const std::size_t start = reader_.position();
  MipcTlvItem item;
  item.type = reader_.Number<std::uint16_t>();
  item.value = reader_.Take(reader_.Number<std::uint16_t>());
  reader_.Take(std::min(Padding(item.value.size()), reader_.remaining()));
  if (item.type == MipcTlvItem::kChecksum) {
    const std::string_view before = message_.substr(kHeaderLength, start - kHeaderLength);
    if (!item.value.starts_with(ExclusiveOr(before))) reader_.Fail();
    reader_.Seek(message_.size());
    return std::nullopt;
  }
  return reader_.ok() ? std::optional(item) : std::nullopt;
}
