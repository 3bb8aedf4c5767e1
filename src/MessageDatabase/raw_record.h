// Reading and writing the records of raw tables (raw_tables.h). They list their fields once, for
// both directions, as those of byte_stream.h do, but have a fixed size: their texts, lists and
// parts lie in further heaps of the table, and the record only refers to them.
#pragma once

#include <array>
#include <cstdint>
#include <string>
#include <string_view>
#include <type_traits>
#include <utility>
#include <vector>

#include "MessageDatabase/byte_stream.h"
#include "MessageDatabase/record_heap.h"

namespace edb {

// Which of a table's heaps hold what. The records themselves are in heap 0.
struct HeapRoles {
  int types = 0;  // declarations
  int items = 0;  // all other parts
  int names = 0;
  int lists = 0;
};

template <class Heap>
struct RawTable {
  HeapRoles roles;
  FormatVersion version;
  int environment = 0;  // that it is read for
  std::array<Heap, 16> heaps;
};

class RecordReader : public ByteReader {
 public:
  RecordReader(RawTable<HeapReader>& table, std::string_view record)
      : ByteReader(record, table.version), table_(table) {}

  const HeapRoles& roles() const { return table_.roles; }
  int environment() const { return table_.environment; }

  template <class... T>
  void operator()(T&... fields) {
    (Field(fields), ...);
  }
  void OptionalText(std::string& text) { Field(text); }
  void Numbers(std::uint32_t count, std::vector<std::int32_t>& numbers);

  // Runs `body` over a part that lies in the given heap.
  template <class Body>
  void Part(int heap, Body body) {
    RecordReader part(table_, Find(heap, Handle()));
    body(part);
    if (!part.ok()) Fail();
  }
  template <class Item, class Body>
  void List(std::uint32_t count, int heap, std::vector<Item>& items, Body body) {
    const RecordHandle handle = Handle();
    if (count == 0) return;  // the handle may be an old one
    // Other writers leave out a list that no page holds, but keep its count.
    if (handle.NamesNothing()) return;
    RecordReader handles(table_, Find(table_.roles.lists, handle));
    for (std::uint32_t i = 0; i < count && handles.ok(); ++i) {
      handles.Part(heap, [&](RecordReader& part) { body(part, items.emplace_back()); });
    }
    if (!handles.ok()) Fail();
  }

 private:
  RecordHandle Handle();
  std::string_view Find(int heap, RecordHandle handle);

  template <class T>
  void Field(T& field) {
    if constexpr (std::is_same_v<T, std::string>) {
      const std::string_view text = Find(table_.roles.names, Handle());
      field = text.substr(0, text.empty() ? 0 : text.size() - 1);
    } else {
      ByteReader::operator()(field);
    }
  }

  RawTable<HeapReader>& table_;
};

class RecordWriter : public ByteWriter {
 public:
  explicit RecordWriter(RawTable<HeapWriter>& table) : ByteWriter(table.version), table_(table) {}

  const HeapRoles& roles() const { return table_.roles; }

  template <class... T>
  void operator()(const T&... fields) {
    (Field(fields), ...);
  }
  void OptionalText(const std::string& text) { text.empty() ? Refer({}) : Field(text); }
  void Numbers(std::uint32_t count, const std::vector<std::int32_t>& numbers);

  template <class Body>
  void Part(int heap, Body body) {
    RecordWriter part(table_);
    body(part);
    if (!part.ok()) Fail();
    Refer(Add(heap, part.bytes()));
  }
  template <class Item, class Body>
  void List(std::uint32_t, int heap, const std::vector<Item>& items, Body body) {
    if (items.empty()) return Refer({});
    RecordWriter handles(table_);
    for (const Item& item : items) {
      handles.Part(heap, [&](RecordWriter& part) { body(part, item); });
    }
    if (!handles.ok()) Fail();
    Refer(Add(table_.roles.lists, handles.bytes()));
  }

  // Adds the finished record itself.
  RecordHandle Finish() { return Add(0, bytes()); }

 private:
  RecordHandle Add(int heap, std::string_view record);
  void Refer(RecordHandle handle);

  template <class T>
  void Field(const T& field) {
    if constexpr (std::is_same_v<T, std::string>) {
      Refer(Add(table_.roles.names, {field.c_str(), field.size() + 1}));
    } else {
      ByteWriter::operator()(field);
    }
  }

  RawTable<HeapWriter>& table_;
};

}  // namespace edb
