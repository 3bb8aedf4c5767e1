// Everything that a message database holds, decoded from whatever form it was stored in.
//
// An image is filled while its database opens and doesn't change under queries. Edits belong to
// one thread while no other uses the database.
#pragma once

#include <array>
#include <cstdint>
#include <map>
#include <set>
#include <string>
#include <tuple>
#include <utility>
#include <vector>

#include "MessageDatabase/byte_stream.h"
#include "MessageDatabase/nvram_record.h"
#include "MessageDatabase/trace_catalogue.h"
#include "MessageDatabase/type_environment.h"

namespace edb {

// --- Tables of named entries ---

struct DeclEntry : Owned {
  std::uint32_t value1 = 0;
  std::uint8_t flag = 0;
  std::uint32_t value2 = 0;
  std::uint32_t value3 = 0;
  std::int32_t index = -1;
  std::vector<std::uint32_t> values;
  Declaration declaration;
  std::string name;
  bool operator==(const DeclEntry&) const = default;
};

// An entry of the enable filter table.
struct FlagEntry : Owned {
  std::string name;
  std::int32_t number = 0;
  std::uint8_t byte = 0;
  std::uint8_t is_on = 0;                   // the switch
  std::array<std::uint8_t, 16> flags = {};  // named by DatabaseImage::flag_names
  bool operator==(const FlagEntry&) const = default;
};

// An entry of the level filter table.
struct CodeEntry : Owned {
  std::string name;
  std::int32_t number = 0;
  std::uint8_t byte = 0;
  std::uint8_t is_on = 0;  // the switch; not stored
  bool operator==(const CodeEntry&) const = default;
};

struct ItemEntry : Owned {
  std::string name;
  std::int32_t number = 0;
  std::uint8_t is_on = 0;
  bool operator==(const ItemEntry&) const = default;
};

struct ItemGroup : Owned {
  std::vector<ItemEntry> items;
  std::int32_t number = 0;
  std::uint8_t is_on = 0;
  std::string name;
  bool operator==(const ItemGroup&) const = default;
};

struct FieldEntry : Owned {
  std::string text;
  std::uint32_t number = 0;
  std::uint32_t value_a = 0;
  std::uint32_t value_b = 0;
  bool operator==(const FieldEntry&) const = default;
};

struct FieldGroup : Owned {
  std::string text_a;
  std::string text_b;
  std::uint32_t kind = 0;  // 0 or 1
  std::uint32_t number = 0;
  std::vector<FieldEntry> entries;
  bool operator==(const FieldGroup&) const = default;
};

struct FieldSet : Owned {
  std::string text_a;
  std::string text_b;
  std::string text_c;
  std::uint32_t number1 = 0;  // a message id
  std::uint32_t number2 = 0;
  std::vector<FieldGroup> groups;
  bool operator==(const FieldSet&) const = default;
};

using TextPairMap = std::map<std::pair<std::string, std::string>, std::string>;
using TextTripleMap = std::map<std::tuple<std::string, std::string, std::uint32_t>, std::string>;

// --- The whole ---

class DatabaseImage {
 public:
  FormatVersion version = {5, 0};  // that it was read in and is written in

  // 0 is the main environment, which callers use.
  TypeEnvironment& Environment(int index) { return environments_[index]; }
  const TypeEnvironment& Environment(int index) const { return environments_[index]; }

  EnumTable extra_enums;
  std::vector<std::string> flag_names;
  std::map<std::uint32_t, FlagEntry> flag_entries;
  std::map<std::uint32_t, CodeEntry> code_entries;
  std::vector<ItemGroup> item_groups;
  std::vector<FieldSet> field_sets;
  NvramRecordTypeMap lids;
  Catalog catalog;
  std::map<std::uint32_t, TraceDef> traces;
  std::map<std::string, DeclEntry, std::less<>> decl_entries;
  TextPairMap pair_texts;
  TextTripleMap triple_texts;

  bool operator==(const DatabaseImage&) const = default;

 private:
  std::array<TypeEnvironment, 2> environments_;
};

// --- What a chunked database keeps beside its image ---

struct ExtensionItem {
  std::string name;
  std::uint32_t word1 = 0;
  std::set<std::string> text_set;
  std::uint32_t word2 = 0;
  std::uint32_t word3 = 0;
  std::string text2;
  std::uint8_t flag = 0;
  std::string text3;
  std::uint32_t word4 = 0;
  bool operator==(const ExtensionItem&) const = default;
};

struct ExtensionValue {
  std::map<std::int64_t, std::string> map_a;
  std::map<std::string, ExtensionItem> map_b;
  std::map<std::int64_t, std::string> map_d;
  bool operator==(const ExtensionValue&) const = default;
};

using ExtensionTable = std::map<std::int64_t, ExtensionValue>;
// Section, key, value.
using AttributeStore = std::map<std::string, std::map<std::string, std::string>>;

struct ExtensionRecord {
  std::array<ExtensionTable, 2> tables;
  AttributeStore attributes;
  bool operator==(const ExtensionRecord&) const = default;
};

}  // namespace edb
