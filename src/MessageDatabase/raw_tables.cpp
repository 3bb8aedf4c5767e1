#include "MessageDatabase/raw_tables.h"

#include <algorithm>
#include <array>
#include <iterator>
#include <map>
#include <type_traits>
#include <utility>
#include <vector>

#include "MessageDatabase/compression.h"
#include "MessageDatabase/raw_fields.h"
#include "MessageDatabase/raw_record.h"
#include "MessageDatabase/struct_layout.h"

namespace edb {
namespace {

// --- The directory: rows of blocks, a row for each section ---

constexpr std::uint32_t kRowsStart = 268;
constexpr std::uint32_t kRowSize = 136;
constexpr std::uint32_t kBlocksStart = kRowsStart + 64 * kRowSize;

struct Block {
  std::uint32_t offset = 0;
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
  // Whatever the version says, the container's own one tells how the tables are laid out.
  if (row_count != 64 || block_count != 16) stream.Fail();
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

// --- What both environments say of a definition ---

// A typedef that stands for itself would keep other readers busy for ever, and an id without a
// message is one that isn't there.
bool IsStored(const std::string& name, const Declaration& type) {
  return !type.IsTypedef() || type.type_name != name;
}
bool IsStored(const std::uint32_t&, const Declaration& message) { return !message.IsPlaceholder(); }
bool IsStored(const auto&, const auto&) { return true; }

// What came from raw tables was in both environments: where one lacks it, or has a new one, it has
// been removed.
template <class Definition>
void DropRemoved(const Definition*& main, const Definition*& other) {
  if constexpr (std::is_base_of_v<Owned, Definition>) {
    const auto is_old = [](const Definition* definition) {
      return definition != nullptr && definition->origin == Owned::Origin::kRawTable;
    };
    if (is_old(main) != is_old(other)) (is_old(main) ? main : other) = nullptr;
  }
}

// All definitions of two tables: what each environment has under a name or number, or null.
template <class Table>
auto Share(const Table& main, const Table& other) {
  using Definition = typename Table::mapped_type;
  std::map<typename Table::key_type, std::pair<const Definition*, const Definition*>> shared;
  for (const auto& [key, definition] : main) shared[key].first = &definition;
  for (const auto& [key, definition] : other) shared[key].second = &definition;
  for (auto entry = shared.begin(); entry != shared.end();) {
    auto& [first, second] = entry->second;
    DropRemoved(first, second);
    const Definition* any = first != nullptr ? first : second;
    entry = any != nullptr && IsStored(entry->first, *any) ? std::next(entry) : shared.erase(entry);
  }
  return shared;
}

// --- Writing ---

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
    for (const auto& [key, definitions] : Share(table, other)) {
      const auto [first, second] = definitions;
      RecordWriter record(raw);
      RecordFields(record, key, *(first != nullptr ? first : second),
                   *(second != nullptr ? second : first));
      const RecordHandle handle = record.Finish();
      ok_ = ok_ && record.ok();
      if constexpr (std::is_integral_v<typename Table::key_type>) index.push_back({handle, key});
    }
    for (int heap = 0; heap < 16; ++heap) {
      blocks_[section][heap] = std::move(raw.heaps[heap]).Finish();
    }
    if (!index.empty()) AddIndexes(section, index);
  }

  // Nothing when a record was too large or the whole is.
  std::optional<std::string> Finish() &&;

 private:
  void AddIndexes(int section, const std::vector<IndexItem>& items);

  std::int32_t version_;
  std::array<std::array<std::string, 16>, 64> blocks_;
  bool ok_ = true;
};

// Two forms of a list of all records by number, for readers that look them up in place. The first
// one begins with the runs of successive numbers.
void TablesWriter::AddIndexes(int section, const std::vector<IndexItem>& items) {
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
  blocks_[section][2] = counts.bytes() + runs.bytes() + list.bytes();
  blocks_[section][3] = list.bytes();
}

std::optional<std::string> TablesWriter::Finish() && {
  Directory directory;
  std::size_t end = kBlocksStart;
  for (std::size_t section = 0; section < blocks_.size(); ++section) {
    for (std::size_t i = 0; i < blocks_[section].size(); ++i) {
      const std::size_t size = blocks_[section][i].size();
      directory[section][i] = {static_cast<std::uint32_t>(end), static_cast<std::uint32_t>(size)};
      end += size;
    }
  }
  if (!ok_ || end > kMaxInflatedSize) return std::nullopt;
  ByteWriter head;
  DirectoryFields(head, directory);
  std::string bytes;
  bytes.reserve(end);
  bytes += head.bytes();
  for (const auto& section : blocks_) {
    for (const std::string& block : section) bytes += block;
  }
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
  return stated.outside.empty() && stated.kind == found.kind &&
         stated.pointer_count == found.pointer_count && stated.dimensions == found.dimensions &&
         Agrees(stated.size, found.size) && Agrees(stated.alignment, found.alignment) &&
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
bool ComesBack(const Table& main, const Table& other, const Table& written_main,
               const Table& written_other) {
  const auto agrees = [](const auto& key, const auto* stated, const Table& written) {
    if (stated == nullptr) return true;
    const auto found = written.find(key);
    return found != written.end() && Agrees(*stated, found->second);
  };
  const auto shared = Share(main, other);
  return std::all_of(shared.begin(), shared.end(), [&](const auto& entry) {
    return agrees(entry.first, entry.second.first, written_main) &&
           agrees(entry.first, entry.second.second, written_other);
  });
}

bool ComesBack(const DatabaseImage& image, std::string_view bytes, std::int32_t version) {
  DatabaseImage written;
  for (const int i : {0, 1}) written.Environment(i).settings = image.Environment(i).settings;
  bool comes_back = ReadRawTables(bytes, version, &written);
  ForEachTable([&](int, auto&... tables) { comes_back = comes_back && ComesBack(tables...); },
               image.Environment(0), image.Environment(1), std::as_const(written).Environment(0),
               std::as_const(written).Environment(1));
  return comes_back && ComesBack(image.traces, image.traces, written.traces, written.traces);
}

// Those that have other values than in environment 0.
NameTable<EnumDef> EnumsOfTheirOwn(const DatabaseImage& image) {
  NameTable<EnumDef> own;
  for (const auto& [name, definitions] :
       Share(image.Environment(0).enums.definitions, image.Environment(1).enums.definitions)) {
    const auto [first, second] = definitions;
    if (first != nullptr && second != nullptr && first->items != second->items) {
      own.emplace(name, *second);
    }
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
  TypeEnvironment& main = image->Environment(0);
  TypeEnvironment& other = image->Environment(1);
  if (is_shared) {
    NameTable<EnumDef> own;
    reader.Read(kOtherEnvironment + kEnums, 1, own);
    own.merge(other.enums.definitions);
    other.enums.definitions = std::move(own);
    LayOutTypes(main, RawTableEnumSize);
    LayOutTypes(other, RawTableEnumSize);
  } else {  // from now on
    const auto share = [](int, auto& table, auto& other_table) {
      table.insert(other_table.begin(), other_table.end());
      other_table.insert(table.begin(), table.end());
    };
    ForEachTable(share, main, other);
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
