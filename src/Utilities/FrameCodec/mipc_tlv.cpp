#include "Utilities/FrameCodec/mipc_tlv.h"

#include <algorithm>
#include <functional>
#include <numeric>
#include <utility>

namespace {

constexpr std::uint32_t kMagic = 0x24541984;
constexpr std::size_t kItemHead = 4;

// Items begin at multiples of 8.
constexpr std::size_t Padding(std::size_t value_length) { return -(kItemHead + value_length) % 8; }

constexpr bool HasChecksum(std::uint16_t id) { return (id & 0xFF00) != 0x0300; }

void Write(const MipcTlvItem& item, edb::ByteWriter* items) {
  if (item.value.empty()) return;
  (*items)(item.type, static_cast<std::uint16_t>(item.value.size()));
  items->Append(item.value);
  items->Append(std::string_view("\0\0\0\0\0\0\0", Padding(item.value.size())));
}

}  // namespace

std::size_t MipcTlvSize(std::string_view value) {
  return value.empty() ? 0 : kItemHead + value.size() + Padding(value.size());
}

char MipcTlvChecksum(std::string_view items) {
  return std::accumulate(items.begin(), items.end(), char{}, std::bit_xor<char>());
}

bool BuildMipcCommandMessage(std::uint16_t id, std::uint16_t token, MipcTlvList items,
                             std::string* message) {
  edb::ByteWriter area;
  for (const MipcTlvItem& item : items) Write(item, &area);
  if (HasChecksum(id)) {
    const char checksum = MipcTlvChecksum(area.bytes());
    Write({MipcTlvItem::kChecksum, {&checksum, 1}}, &area);
  }
  if (area.position() > UINT16_MAX) return false;
  edb::ByteWriter header;
  header(kMagic, std::uint32_t{0}, std::uint16_t{kMipcHeaderLength}, id, token,
         static_cast<std::uint16_t>(area.position()));
  *message = std::move(header).bytes() + area.bytes();
  return true;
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
  if (item.type == MipcTlvItem::kChecksum && HasChecksum(id_)) {
    const std::string_view before = message_.substr(kMipcHeaderLength, start - kMipcHeaderLength);
    if (!item.value.starts_with(MipcTlvChecksum(before))) reader_.Fail();
    reader_.Seek(message_.size());
    return std::nullopt;
  }
  return reader_.ok() ? std::optional(item) : std::nullopt;
}
