#include "MessageDatabase/raw_record.h"

namespace edb {

// Behind each handle are four bytes in which other engines keep an address while they run.

RecordHandle RecordReader::Handle() {
  RecordHandle handle;
  std::uint32_t address;
  ByteReader::operator()(handle.page, handle.slot, address);
  return handle;
}

std::string_view RecordReader::Find(int heap, RecordHandle handle) {
  if (handle.NamesNothing()) return {};
  const auto record = table_.heaps[heap].Take(handle);
  if (!record) Fail();
  return record.value_or(std::string_view());
}

void RecordReader::Numbers(std::uint32_t count, std::vector<std::int32_t>& numbers) {
  const RecordHandle handle = Handle();
  if (count == 0) return;
  ByteReader list(Find(table_.roles.lists, handle));
  for (std::uint32_t i = 0; i < count && list.ok(); ++i) list(numbers.emplace_back());
  if (!list.ok()) Fail();
}

void RecordWriter::Refer(RecordHandle handle) {
  ByteWriter::operator()(handle.page, handle.slot, std::uint32_t{0});
}

RecordHandle RecordWriter::Add(int heap, std::string_view record) {
  const auto handle = table_.heaps[heap].Add(record);
  if (!handle) Fail();
  return handle.value_or(RecordHandle());
}

void RecordWriter::Numbers(std::uint32_t, const std::vector<std::int32_t>& numbers) {
  if (numbers.empty()) return Refer({});
  ByteWriter list;
  for (const std::int32_t number : numbers) list(number);
  Refer(Add(table_.roles.lists, list.bytes()));
}

}  // namespace edb
