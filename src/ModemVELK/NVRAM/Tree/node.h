// A place in an NVRAM record, as an editor shows it.
//
// A node makes its children when they are first asked for, so a record with large arrays costs only
// what is looked at. Whatever the database says, no node lies outside of its record.
#pragma once

#include <cstdint>
#include <map>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "Utilities/DataLibraryWrapper/velk_db_parser.h"

// The first ten are the tags of QBTtype.
enum class NvramTreeKind {
  kChar,
  kShort,
  kInt,
  kLong,
  kLongLong,
  kUChar,
  kUShort,
  kUInt,
  kULong,
  kULongLong,
  kFloat,
  kDouble,
  kLongDouble,
  kBitField,
  kStruct,
  kUnion,
  kEnum,
  kArray,
  kPointer,
  kTypedef,
};
const char* TypeText(NvramTreeKind kind);

struct NvramTreeLid;

// What a node stands for. Its pointers lead into the database.
struct NvramTreeNodeInfo {
  std::string name;
  std::string description;
  NvramTreeKind kind = NvramTreeKind::kChar;
  std::int32_t offset = 0;
  edb::Declaration member;  // behind its typedefs; of a bit field, that which holds it
  const edb::StructDef* aggregate = nullptr;
  const edb::EnumDef* enumeration = nullptr;
  const NVram_bitdata* bits = nullptr;
  std::vector<std::string> choices;
};

struct NvramTreeNode {
 public:
  using Pointer = std::unique_ptr<NvramTreeNode>;

  NvramTreeNode(const NvramTreeLid& records, const NvramTreeNode* parent, NvramTreeNodeInfo info);
  // Null when the member's type is unknown, contains itself, or leaves the record.
  static Pointer ExpandMember(const NvramTreeLid& records, const NvramTreeNode* parent,
                              const edb::Declaration& member, std::int64_t offset,
                              std::string name);

  const NvramTreeNodeInfo& info() const { return info_; }
  const std::vector<Pointer>& children();
  // Also takes the text that shows it. The children of the present member stay as they are. Without
  // such a member the union has none. Those it had live on: the tool may hold them.
  void SelectUnionMember(std::string_view name);

  char mode = 'D';
  bool is_dirty = false;
  std::string text;  // the value that was shown last

 private:
  bool HasTypeOf(const NvramTreeNodeInfo& other) const;
  std::vector<Pointer> MakeChildren() const;
  Pointer CreateBitFieldNode(const NVram_bitdata& bits) const;

  const NvramTreeLid& records_;
  const NvramTreeNode* const parent_;
  const NvramTreeNodeInfo info_;
  const edb::Declaration* selected_ = nullptr;  // of a union
  std::optional<std::vector<Pointer>> children_;
  std::vector<std::vector<Pointer>> detached_;
};

// The records of a logical id.
struct NvramTreeLid {
  CVelkDbParser::Pointer database;
  std::string struct_name;  // empty for plain bytes
  const NVram_ID::BitMap* bit_fields = nullptr;
  int size = 0;
  int count = 1;
  std::map<int, NvramTreeNode::Pointer> roots = {};  // those that were asked for
};
