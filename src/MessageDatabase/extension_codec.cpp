/*
 * Turns an extension record into bytes and back. One Fields template lists a type's members for
 * both directions, which keeps writer and reader in the same order, while the tables need a
 * function for each. In front stands a 16-bit number that tells whether a length and attributes
 * are present, then come the tables and last the attributes.
 */
#include "MessageDatabase/extension_codec.h"

#include <cstdint>
#include <utility>
#include <vector>

#include "MessageDatabase/byte_stream.h"

namespace edb {

template <class Stream>
void Fields(Stream& stream, RecordOf<Stream, ExtensionItem>& item) {
  std::vector<std::string> texts(item.text_set.begin(), item.text_set.end());
  stream(item.name, item.word1, texts, item.word2, item.word3, item.text2, item.flag, item.text3,
         item.word4);
  if constexpr (Stream::kReading) item.text_set = {texts.begin(), texts.end()};
}

template <class Stream>
void Fields(Stream& stream, RecordOf<Stream, ExtensionValue>& value) {
  stream(value.map_a, value.map_b, value.map_d);
}

static void TableFields(ByteWriter& stream, const ExtensionTable& table) {
  stream(std::uint64_t{table.size()});
  for (const auto& entry : table) stream(entry);
}

static void TableFields(ByteReader& stream, ExtensionTable& table) {
  // A damaged count can be huge, so the loop also ends at the first failed read.
  for (auto count = stream.Number<std::uint64_t>(); count > 0 && stream.ok(); --count) {
    const auto key = stream.Number<std::int64_t>();
    stream(table[key]);
  }
}

std::string EncodeExtension(const ExtensionRecord& record) {
  ByteWriter stream;
  stream(std::uint16_t{2}, std::uint32_t{0});
  const std::size_t start = stream.position();
  stream(static_cast<std::uint32_t>(record.tables.size()));
  for (const ExtensionTable& table : record.tables) TableFields(stream, table);
  stream(record.attributes);
  // The length covers what follows it. With 2 bytes for the number and 4 for the length, start is
  // 6 and the length goes to offset 2.
  stream.Patch(start - 4, static_cast<std::uint32_t>(stream.position() - start));
  return std::move(stream).bytes();
}

std::optional<ExtensionRecord> DecodeExtension(std::string_view bytes) {
  ExtensionRecord record;
  ByteReader stream(bytes);
  const bool has_attributes = stream.Number<std::uint16_t>() >= 2;
  if (has_attributes) stream.Number<std::uint32_t>();  // the length of the rest
  const auto table_count = stream.Number<std::uint32_t>();
  // A larger count would index past the record's tables; a smaller one leaves the others at their
  // defaults.
  if (table_count > record.tables.size()) return std::nullopt;
  for (std::uint32_t i = 0; i < table_count; ++i) TableFields(stream, record.tables[i]);
  if (has_attributes) stream(record.attributes);
  if (!stream.ok()) return std::nullopt;
  return record;
}

}  // namespace edb
