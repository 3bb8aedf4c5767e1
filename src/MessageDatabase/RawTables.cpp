#include "MessageDatabase/RawTables.h"

#include <algorithm>
#include <array>
#include <type_traits>
#include <utility>
#include <vector>

#include "MessageDatabase/Compression.h"
#include "MessageDatabase/RawRecord.h"
#include "MessageDatabase/StructLayout.h"

namespace edb {
namespace {

// --- The directory: rows of blocks, a row for each section ---

constexpr std::uint32_t kRowsStart = 268;
constexpr std::uint32_t kRowSize = 136;
constexpr std::uint32_t kBlocksStart = kRowsStart + 64 * kRowSize;

struct Block {
  std::uint32_t offset = kBlocksStart;
  std::uint32_t size = 0;
};
using Directory = std::array<std::array<Block, 16>, 64>;

template <class Stream>
void DirectoryFields(Stream& stream, RecordOf<Stream, Directory>& directory) {
  std::uint32_t version = 2, row_count = 64, block_count = 16;
  if (!stream.Tag("LTED")) stream.Fail();
  stream(version, row_count);
  for (std::uint32_t row = 0; row < directory.size(); ++row) {
    std::uint32_t offset = kRowsStart + row * kRowSize;
    stream(offset);
  }
  for (auto& row : directory) {
    if (!stream.Tag("HEAD")) stream.Fail();
    stream(block_count);
    for (auto& block : row) stream(block.offset, block.size);
  }
  if (version != 2 || row_count != 64 || block_count != 16) stream.Fail();
}

// --- The sections ---

enum Section { kEnums = 2, kEnumerators = 3, kOtherEnvironment = 6, kTraces = 12 };

// Calls `pass` with the section of each table and with that table of each environment given.
void ForEachTable(auto pass, auto&... types) {
  pass(0, types.structs...);
  pass(1, types.unions...);
  pass(kEnums, types.enums.definitions...);
  pass(4, types.typedefs...);
  pass(5, types.messages...);
}

template <class Heap>
RawTable<Heap> MakeTable(int section, std::int32_t version) {
  constexpr HeapRoles kRoles[] = {
      {.types = 1, .names = 5, .lists = 6},              // structs
      {.types = 1, .names = 5, .lists = 6},              // unions
      {.types = 2, .items = 1, .names = 6, .lists = 7},  // enums
      {.names = 4},                                      // enumerators
      {.types = 1, .names = 5, .lists = 6},              // typedefs
      {.types = 1, .names = 4, .lists = 5},              // messages
  };
  constexpr HeapRoles kTraceRoles{.items = 1, .names = 4, .lists = 5};
  RawTable<Heap> table;
  table.roles = section == kTraces ? kTraceRoles : kRoles[section % kOtherEnvironment];
  table.version = {version, 0};
  return table;
}

// Enums may have more items than fit into the pages of other lists.
std::size_t PageSize(int section, int heap, std::int32_t version) {
  const bool holds_enum_items = section % kOtherEnvironment == kEnums && heap == 7;
  return holds_enum_items && version >= 4 ? 0x100000 : kHeapPageSize;
}

// --- The records ---

// `other` is the same declaration in environment 1, of which a writer stores the extents.
template <class Record>
void TypeFields(Record& record, RecordOf<Record, Declaration>& type, const Declaration& other) {
  std::uint8_t has_protected_texts = 0, unused = 0;
  if (!record.Since(2)) {
    auto count = static_cast<std::uint32_t>(type.dimensions.size());
    std::array<std::uint8_t, 6> padding{};
    record(type.word, type.type_name, type.name);
    record.OptionalText(type.description);
    record(count);
    record.Numbers(count, type.dimensions);
    record(type.size, type.offset, type.alignment, has_protected_texts, padding);
    return;
  }
  auto dimensions = other.dimensions;
  auto count = static_cast<std::uint8_t>(type.dimensions.size());
  auto other_count = static_cast<std::uint8_t>(dimensions.size());
  std::uint32_t attached = 0;
  record(has_protected_texts, count, other_count, unused, type.word, type.type_name, type.name);
  record.OptionalText(type.description);
  record.Numbers(count, type.dimensions);
  record.Numbers(other_count, dimensions);
  record(attached);
  if constexpr (Record::kReading) {
    if (record.environment() == 1 && other_count > 0) type.dimensions = std::move(dimensions);
  }
}

template <class Record>
void RecordFields(Record& record, auto& name, RecordOf<Record, StructDef>& definition,
                  const StructDef& other) {
  auto kind = static_cast<std::uint8_t>(definition.kind);
  auto member_count = static_cast<std::uint32_t>(definition.members.size());
  auto dimension_count = static_cast<std::uint32_t>(definition.dimensions.size());
  std::uint8_t unused = 0;
  std::uint32_t attached = 0;
  const auto members = [&] {
    const Declaration none;
    auto twin = other.members.begin();
    record.List(member_count, record.roles().types, definition.members,
                [&](auto& part, auto& member) {
                  TypeFields(part, member, twin == other.members.end() ? none : *twin++);
                });
  };
  if (record.Since(2)) {
    record(kind, definition.pointer_count, unused, unused, member_count, dimension_count);
    members();
    record(name);
  } else {
    record(member_count);
    members();
    record(name, definition.size, definition.pointer_count, kind, definition.alignment, unused,
           dimension_count);
  }
  record.Numbers(dimension_count, definition.dimensions);
  record(attached);
  if constexpr (Record::kReading) {
    definition.name = name;
    definition.kind = kind;
  }
}

template <class Record>
void RecordFields(Record& record, auto& name, RecordOf<Record, EnumDef>& definition,
                  const EnumDef& other) {
  auto count = static_cast<std::uint32_t>(definition.items.size());
  std::uint16_t unused = 0;
  std::uint32_t attached = 0;
  const auto items = [&] {
    record.List(count, record.roles().items, definition.items,
                [](auto& part, auto& item) { part(item.name, item.value); });
  };
  if (record.Since(2)) {
    record(count, name);
    items();
  } else {
    record(name, count);
    items();
    record(definition.size, definition.flag, unused);
  }
  record.Part(record.roles().types,
              [&](auto& part) { TypeFields(part, definition.declaration, other.declaration); });
  record(attached);
}

// Typedefs by name, messages by number.
template <class Record>
void RecordFields(Record& record, auto& key, RecordOf<Record, Declaration>& type,
                  const Declaration& other) {
  record(key);
  record.Part(record.roles().types, [&](auto& part) { TypeFields(part, type, other); });
}

template <class Record>
void RecordFields(Record& record, auto& name, RecordOf<Record, std::int32_t>& enumerator,
                  std::int32_t) {
  record(name, enumerator);
}

template <class Record>
void RecordFields(Record& record, auto& id, RecordOf<Record, TraceDef>& trace, const TraceDef&) {
  auto count = static_cast<std::uint32_t>(trace.fields.size());
  std::uint8_t is_protected = trace.format.protected_bytes.has_value();
  std::array<std::uint8_t, 3> unused{};
  std::string protected_bytes = trace.format.protected_bytes.value_or("");
  std::string layout = is_protected ? trace.format.text : "";
  std::uint32_t attached = 0;
  record(id, trace.attribute, trace.name, trace.format.text, trace.value, count);
  record.List(count, record.roles().items, trace.fields, [&](auto& part, auto& field) {
    auto number = static_cast<std::uint8_t>(field.number);
    part(field.flags, number, unused, field.code, field.name);
    if constexpr (Record::kReading) field.number = number;
  });
  record(is_protected, unused, protected_bytes, layout, attached);
  if constexpr (Record::kReading) {
    trace.id = id;
    if (is_protected) trace.format.protected_bytes = std::move(protected_bytes);
  }
}

// --- Reading ---

class TablesReader {
 public:
  TablesReader(std::string_view bytes, std::int32_t version) : bytes_(bytes), version_(version) {
    ByteReader directory(bytes);
    DirectoryFields(directory, directory_);
    ok_ = directory.ok();
  }

  bool ok() const { return ok_; }

  template <class Table>
  void Read(int section, int environment, Table& table) {
    table.clear();
    auto raw = MakeTable<HeapReader>(section, version_);
    raw.environment = environment;
    for (int heap = 0; heap < 16; ++heap) {
      raw.heaps[heap] =
          HeapReader(Find(directory_[section][heap]), PageSize(section, heap, version_));
    }
    raw.heaps[0].ForEach([&](std::string_view bytes) {
      typename Table::key_type key{};
      typename Table::mapped_type value{};
      RecordReader record(raw, bytes);
      if (ok_) RecordFields(record, key, value, {});
      ok_ = ok_ && record.ok();
      if (ok_) table.try_emplace(std::move(key), std::move(value));
    });
  }

 private:
  std::string_view Find(Block block) {
    ByteReader bytes(bytes_);
    bytes.Seek(block.offset);
    const std::string_view found = bytes.Take(block.size);
    ok_ = ok_ && bytes.ok();
    return found;
  }

  std::string_view bytes_;
  std::int32_t version_;
  Directory directory_;
  bool ok_;
};

// --- Writing ---

// A typedef that stands for itself would keep other readers busy for ever, and an id without a
// message is one that isn't there.
bool IsStored(const std::string& name, const Declaration& type) {
  return !type.IsTypedef() || type.type_name != name;
}
bool IsStored(const std::uint32_t&, const Declaration& message) { return !message.IsPlaceholder(); }
bool IsStored(const auto&, const auto&) { return true; }

struct IndexItem {
  RecordHandle handle;
  std::uint32_t key;
};

class TablesWriter {
 public:
  explicit TablesWriter(std::int32_t version) : version_(version) {}

  template <class Table>
  void Write(int section, const Table& table, const Table& other) {
    auto raw = MakeTable<HeapWriter>(section, version_);
    for (int heap = 0; heap < 16; ++heap) {
      raw.heaps[heap] = HeapWriter(PageSize(section, heap, version_));
    }
    std::vector<IndexItem> index;
    const auto add = [&](const auto& entry, const auto& twin) {
      const auto& [key, value] = entry;
      if (!IsStored(key, value)) return;
      RecordWriter record(raw);
      RecordFields(record, key, value, twin.second);
      const RecordHandle handle = record.Finish();
      ok_ = ok_ && record.ok();
      if constexpr (std::is_integral_v<typename Table::key_type>) index.push_back({handle, key});
    };
    for (const auto* entry : InKeyOrder(table)) {
      const auto twin = other.find(entry->first);
      add(*entry, twin == other.end() ? *entry : *twin);
    }
    for (const auto* entry : InKeyOrder(other)) {
      if (table.count(entry->first) == 0) add(*entry, *entry);
    }
    for (int heap = 0; heap < 16; ++heap) {
      AddBlock(section, heap, std::move(raw.heaps[heap]).Finish());
    }
    if (!index.empty()) AddIndexes(section, std::move(index));
  }

  // Nothing when a record was too large or the whole is.
  std::optional<std::string> Finish() &&;

 private:
  void AddBlock(int section, int block, std::string bytes) {
    if (bytes.empty()) return;
    directory_[section][block] = {static_cast<std::uint32_t>(end_),
                                  static_cast<std::uint32_t>(bytes.size())};
    end_ += bytes.size();
    ok_ = ok_ && end_ <= kMaxInflatedSize;
    blocks_.push_back(std::move(bytes));
  }
  void AddIndexes(int section, std::vector<IndexItem> items);

  std::int32_t version_;
  Directory directory_;
  std::vector<std::string> blocks_;
  std::size_t end_ = kBlocksStart;
  bool ok_ = true;
};

// Two forms of a list of all records by number, for readers that look them up in place. The first
// one begins with the runs of successive numbers.
void TablesWriter::AddIndexes(int section, std::vector<IndexItem> items) {
  std::sort(items.begin(), items.end(),
            [](const IndexItem& a, const IndexItem& b) { return a.key < b.key; });
  ByteWriter runs, list;
  std::uint32_t run_count = 0;
  for (std::uint32_t i = 0, start = 0; i < items.size(); ++i) {
    list(items[i].handle.page, items[i].handle.slot, items[i].key);
    if (i + 1 < items.size() && items[i + 1].key == items[i].key + 1) continue;
    runs(items[start].key, items[i].key, start);
    start = i + 1;
    ++run_count;
  }
  ByteWriter counts;
  counts(run_count, static_cast<std::uint32_t>(items.size()));
  AddBlock(section, 2, counts.bytes() + runs.bytes() + list.bytes());
  AddBlock(section, 3, list.bytes());
}

std::optional<std::string> TablesWriter::Finish() && {
  ByteWriter directory;
  DirectoryFields(directory, directory_);
  if (!ok_) return std::nullopt;
  std::string bytes;
  bytes.reserve(end_);
  bytes += directory.bytes();
  for (const std::string& block : blocks_) bytes += block;
  return bytes;
}

// --- What comes back ---

// Sizes, alignments and offsets aren't stored but computed; 0 states none.
bool Agrees(std::int32_t stated, std::int32_t found) { return stated == 0 || stated == found; }

bool Agrees(const Declaration& stated, const Declaration& found) {
  return stated.IsSameType(found) && stated.description == found.description &&
         stated.protected_texts.empty() && Agrees(stated.size, found.size) &&
         Agrees(stated.offset, found.offset) && Agrees(stated.alignment, found.alignment);
}

bool Agrees(const StructDef& stated, const StructDef& found) {
  return stated.kind == found.kind && stated.pointer_count == found.pointer_count &&
         stated.dimensions == found.dimensions && Agrees(stated.size, found.size) &&
         Agrees(stated.alignment, found.alignment) &&
         std::equal(stated.members.begin(), stated.members.end(), found.members.begin(),
                    found.members.end(), [](const auto& a, const auto& b) { return Agrees(a, b); });
}

bool Agrees(const EnumDef& stated, const EnumDef& found) {
  return stated.items == found.items && stated.flag == found.flag &&
         Agrees(stated.size, found.size) && Agrees(stated.declaration, found.declaration);
}

bool Agrees(const TraceDef& stated, const TraceDef& found) {
  return stated.attribute == found.attribute && stated.name == found.name &&
         stated.format == found.format && stated.value == found.value &&
         stated.fields == found.fields;
}

template <class Table>
bool ComesBack(const Table& table, const Table& written) {
  return std::all_of(table.begin(), table.end(), [&](const auto& entry) {
    if (!IsStored(entry.first, entry.second)) return true;
    const auto found = written.find(entry.first);
    return found != written.end() && Agrees(entry.second, found->second);
  });
}

bool ComesBack(const DatabaseImage& image, std::string_view bytes, std::int32_t version) {
  DatabaseImage written;
  for (const int i : {0, 1}) written.Environment(i).settings = image.Environment(i).settings;
  bool comes_back = ReadRawTables(bytes, version, &written);
  for (const int i : {0, 1}) {
    ForEachTable(
        [&](int, auto& table, auto& found) { comes_back = comes_back && ComesBack(table, found); },
        image.Environment(i), std::as_const(written).Environment(i));
  }
  return comes_back && ComesBack(image.traces, written.traces);
}

// Those that have other values than in environment 0.
NameTable<EnumDef> EnumsOfTheirOwn(const DatabaseImage& image) {
  NameTable<EnumDef> own;
  for (const auto& [name, definition] : image.Environment(1).enums.definitions) {
    const EnumDef* shared = image.Environment(0).enums.Find(name);
    if (shared != nullptr && shared->items != definition.items) own.emplace(name, definition);
  }
  return own;
}

}  // namespace

bool ReadRawTables(std::string_view bytes, std::int32_t version, DatabaseImage* image) {
  const bool is_shared = version >= 2;
  TablesReader reader(bytes, version);
  for (const int i : {0, 1}) {
    TypeEnvironment& types = image->Environment(i);
    const int first = is_shared ? 0 : i * kOtherEnvironment;
    ForEachTable([&](int section, auto& table) { reader.Read(first + section, i, table); }, types);
    types.enums.enumerators.clear();
    if (!is_shared) reader.Read(first + kEnumerators, i, types.enums.enumerators);
  }
  if (is_shared) {
    NameTable<EnumDef> own;
    reader.Read(kOtherEnvironment + kEnums, 1, own);
    own.merge(image->Environment(1).enums.definitions);
    image->Environment(1).enums.definitions = std::move(own);
    for (const int i : {0, 1}) LayOutTypes(image->Environment(i), RawTableEnumSize);
  }
  reader.Read(kTraces, 0, image->traces);
  return reader.ok();
}

std::optional<std::string> WriteRawTables(const DatabaseImage& image, std::int32_t version) {
  TablesWriter writer(version);
  if (version >= 2) {
    ForEachTable([&](int section, auto& main, auto& other) { writer.Write(section, main, other); },
                 image.Environment(0), image.Environment(1));
    const NameTable<EnumDef> own = EnumsOfTheirOwn(image);
    writer.Write(kOtherEnvironment + kEnums, own, own);
  } else {
    for (const int i : {0, 1}) {
      const TypeEnvironment& types = image.Environment(i);
      const int first = i * kOtherEnvironment;
      ForEachTable([&](int section, auto& table) { writer.Write(first + section, table, table); },
                   types);
      writer.Write(first + kEnumerators, types.enums.enumerators, types.enums.enumerators);
    }
  }
  writer.Write(kTraces, image.traces, image.traces);
  auto bytes = std::move(writer).Finish();
  if (bytes && !ComesBack(image, *bytes, version)) bytes.reset();
  return bytes;
}

}  // namespace edb
