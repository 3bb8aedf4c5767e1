// What a message database knows of the target's traces: the definitions of the protocol stack's, by
// number, and the groups of those of layer 1.
#pragma once

#include <array>
#include <cstddef>
#include <cstdint>
#include <map>
#include <memory>
#include <optional>
#include <string>
#include <utility>
#include <vector>

#include "MessageDatabase/c_type.h"

namespace edb {

// A format text that a database may keep enciphered. Without the key `text` is only its layout,
// with every character but '%' replaced by a space, and the bytes are saved as they came.
struct FormatText {
  std::string text;
  std::optional<std::string> protected_bytes;
  bool operator==(const FormatText&) const = default;
};

// An argument of a trace's format text.
struct TraceField {
  std::array<std::uint8_t, 4> flags = {};
  std::uint32_t code = 0;
  std::uint32_t number = 7;
  std::string name;
  bool operator==(const TraceField&) const = default;
};

class TraceDef final : public Definition {
 public:
  std::uint32_t id = 0;
  std::uint32_t attribute = 0;
  std::string name;
  FormatText format;
  std::uint32_t value = 0;
  std::vector<TraceField> fields;

  std::unique_ptr<Definition> Clone() const override { return std::make_unique<TraceDef>(*this); }
  bool operator==(const TraceDef&) const = default;
};

// A parameter of a message that layer 1 traces.
struct EntryField {
  std::uint8_t flag = 0;
  std::uint8_t byte = 0;
  std::uint32_t code_a = 0;  // 0 to 3
  std::uint32_t code_b = 0;  // 0 to 8; 6, 7 and 8 mark an enum, which `name` names
  std::string name;
  std::uint32_t number = 0xFFFFFFFF;  // offset
  std::uint8_t start_bit = 0xFF;
  std::uint8_t end_bit = 0xFF;
  std::uint16_t param_bit = 0;
  bool operator==(const EntryField&) const = default;
};

// Such a message.
struct CatalogEntry : Owned {
  std::string name;
  std::uint32_t number = 0;
  FormatText format;
  std::uint32_t kind = 0;  // the stored code
  std::int16_t word1 = 0;
  std::vector<EntryField> fields;
  std::string comment;      // the third text
  std::int16_t word2 = -1;  // array size
  std::uint32_t group_index = 0;
  std::uint32_t entry_index = 0;
  bool operator==(const CatalogEntry&) const = default;
};

struct NamedValue : Owned {
  std::string name;
  std::uint32_t value = 0;
  bool operator==(const NamedValue&) const = default;
};

struct CatalogGroup : Owned {
  std::string name;
  std::string second_text;
  std::vector<CatalogEntry> entries;
  std::uint32_t kind = 0;  // 0, 1 or 2
  std::array<std::uint8_t, 5> range = {};
  std::vector<std::string> list_a;
  std::vector<std::string> list_b;
  std::vector<NamedValue> values;
  std::uint32_t index = 0;
  bool operator==(const CatalogGroup&) const = default;
};

// Dense 16-bit numbers for (group index, entry index).
class CompactIds {
 public:
  using Pair = std::pair<std::uint16_t, std::uint16_t>;

  bool empty() const { return ids_.empty(); }
  std::optional<std::uint16_t> Find(Pair pair) const;
  std::optional<Pair> Split(std::uint16_t id) const;
  // How many more pairs can get a number.
  std::size_t room() const;
  // Gives a pair the next number, unless it has one. Needs room.
  void Add(Pair pair);
  // As a stored image says; a pair's later number replaces its earlier one.
  void Set(Pair pair, std::uint16_t id);

  const std::map<Pair, std::uint16_t>& ids() const { return ids_; }
  bool operator==(const CompactIds&) const = default;

 private:
  std::size_t next() const;

  std::map<Pair, std::uint16_t> ids_;
  std::map<std::uint16_t, Pair> pairs_;
};

struct Catalog {
  std::vector<CatalogGroup> groups;
  CompactIds compact_ids;
  bool operator==(const Catalog&) const = default;
};

}  // namespace edb
