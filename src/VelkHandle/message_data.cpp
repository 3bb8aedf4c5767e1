#include "VelkHandle/message_data.h"

#include <algorithm>
#include <cstring>

#include "VelkHandle/exchange.h"

std::size_t MessageData::SizeOf(const char* struct_name) {
  const int size = ok() ? exchange_.StructSize(struct_name) : 0;
  if (size < 0) Fail(unknown_struct_);
  return std::max(size, 0);
}

bool MessageData::KeepsOurLayout(std::string_view struct_name, std::size_t count) const {
  return exchange_.KeepsOurLayout({.name = struct_name, .count = count});
}

void RequestData::Resize(std::size_t size) {
  if (ok()) Fail(exchange_.CheckDataFit(size));
  if (ok()) bytes_.resize(size);
}

std::uint16_t RequestData::Grow(std::size_t count, std::size_t size) {
  const std::uint16_t offset = this->size();
  constexpr std::size_t kTooMuch = 1 << 24;  // for any frame; it keeps the product from wrapping
  Resize(offset + std::min(count, kTooMuch) * std::min(size, kTooMuch));
  return offset;
}

void RequestData::Put(const DataPlace& place, const Source& source, MemberRules rules) {
  if (!ok() || source.count() == 0) return;
  const std::span<char> room = std::span(bytes_).subspan(std::min(place.offset, bytes_.size()));
  Fail(exchange_.Fill(room, place.struct_name, place.path, source, rules));
}

std::uint16_t RequestData::Append(const char* struct_name, const Source& records,
                                  MemberRules rules) {
  if (records.is_null()) Fail(exchange_.RefuseArguments());
  const std::size_t size = SizeOf(struct_name);
  const std::uint16_t offset = Grow(records.count(), size);
  for (std::size_t i = 0; ok() && i < records.count(); ++i) {
    Fail(exchange_.Fill(std::span(bytes_).subspan(offset + i * size, size), struct_name, {},
                        records.shape().dimensions == 0 ? Values(records) : records[i], rules));
  }
  return offset;
}

std::uint16_t RequestData::AppendBytes(const RawSource& source) {
  if (source.is_null) Fail(exchange_.RefuseArguments());
  if (ok()) Fail(exchange_.CheckLayout(source));
  const std::uint16_t offset = Grow(1, source.bytes.size());
  if (ok()) source.bytes.copy(bytes_.data() + offset, source.bytes.size());
  return offset;
}

std::size_t RequestData::CheckCount(std::size_t count, std::size_t room) {
  if (count <= room) return count;
  exchange_.trace().Error().Print("%s(): count(%zd) exceeds its array(%zu)", exchange_.function(),
                                  count, room);
  Fail(VELK_INVALID_ARGUMENTS);
  return 0;
}

void AnswerData::PadTo(std::size_t size) {
  if (size <= bytes_.size()) return;
  padded_.emplace_front(bytes_).resize(size);
  bytes_ = padded_.front();
}

bool AnswerData::Holds(std::size_t offset, std::size_t count, std::size_t size) {
  if (!ok() || count == 0 || size == 0) return ok();
  if (offset <= bytes_.size() && count <= (bytes_.size() - offset) / size) return true;
  Fail(exchange_.RefusePeer(offset + count * size));
  return false;
}

bool AnswerData::HasRoom(std::size_t count, std::size_t room, bool is_null) {
  if (ok() && is_null) Fail(exchange_.RefuseNoDestination());
  if (ok() && count > room) {
    exchange_.trace().Error().Print("%s() extract result fail: count(%zd) exceeds its array(%zu)",
                                    exchange_.handler(), count, room);
    Fail(VELK_FAILED);
  }
  return ok();
}

void AnswerData::Get(const DataPlace& place, const Destination& destination, MemberRules rules) {
  if (!HasRoom(0, 0, destination.is_null())) return;
  destination.Clear();
  Read(place, destination, rules);
}

void AnswerData::Update(const DataPlace& place, const Destination& destination, MemberRules rules) {
  if (HasRoom(0, 0, destination.is_null())) Read(place, destination, rules);
}

void AnswerData::Read(const DataPlace& place, const Values& destination, MemberRules rules) {
  if (destination.count() == 0) return;
  const std::string_view from = bytes_.substr(std::min(place.offset, bytes_.size()));
  if (!exchange_.answer().Read(place.struct_name, from, place.path, destination,
                               exchange_.message().skip_unknown, rules)) {
    Fail(VELK_FAILED);
  }
}

std::size_t AnswerData::TakeRows(const char* struct_name, std::size_t offset, std::size_t count,
                                 const Destination& entries, MemberRules rules) {
  const std::size_t size = SizeOf(struct_name);
  if (!HasRoom(count, entries.count(), entries.is_null()) || !Holds(offset, count, size)) {
    return offset;
  }
  rows_.push_back({struct_name, offset, count, size, entries, {rules.begin(), rules.end()}});
  return offset + count * size;
}

std::size_t AnswerData::TakeSlice(std::size_t offset, std::size_t count, std::size_t size,
                                  RawDestination entries) {
  if (!HasRoom(count, entries.room.size() / size, entries.is_null)) return offset;
  entries.room = entries.room.first(count * size);
  entries.shortest = entries.room.size();
  entries.count = count;
  return Slice(offset, entries);
}

std::size_t AnswerData::Slice(std::size_t offset, const RawDestination& record) {
  if (!HasRoom(0, 0, record.is_null) || !Holds(offset, 1, record.shortest)) return offset;
  Fail(exchange_.CheckLayout(record));
  const std::string_view bytes = bytes_.substr(std::min(offset, size()), record.room.size());
  slices_.push_back({bytes, record});
  return offset + bytes.size();
}

VELK_RESULT AnswerData::Finish() {
  for (const PendingRows& rows : rows_) {
    for (std::size_t i = 0; ok() && i < rows.count; ++i) {
      const Values entry = rows.entries[i];
      entry.Clear();
      Read({rows.struct_name, rows.offset + i * rows.size}, entry, rows.rules);
    }
  }
  if (!ok()) return result();
  for (const PendingSlice& slice : slices_) slice.destination.Take(slice.bytes);
  return VELK_SUCCESS;
}
