// The C types that a message database describes: declarations, structs and unions, enums.
//
// They are plain values. Any number of threads may read one while none changes it.
#pragma once

#include <cstdint>
#include <memory>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

#include "MessageDatabase/type_word.h"

namespace edb {

// How callers tell structs from unions.
enum AggregateKind : int { kStructKind = 1, kUnionKind = 2 };

// Positions in a list, to find its elements faster. It follows from the list and so takes no part
// in comparisons.
struct PositionIndex {
  std::vector<std::int32_t> positions;
  bool operator==(const PositionIndex&) const { return true; }
};

// The base of records that callers may own too. Whose a record is belongs to the object, not to its
// value: a copy starts in a database, an assignment keeps it.
class Owned {
 public:
  enum class Origin : std::uint8_t {
    kDatabase,  // lives as long as its database
    kCaller,    // made for a caller, who deletes it
    kRawTable,  // as kDatabase, but its lists can't be changed: the chunked form fixes them
  };

  Owned() = default;
  Owned(const Owned&) noexcept {}
  Owned& operator=(const Owned&) noexcept { return *this; }
  constexpr bool operator==(const Owned&) const { return true; }

  Origin origin = Origin::kDatabase;
};

// The base of everything that a caller may hold as an opaque handle. Code that keeps handles as
// `void*` stores a Definition* there and casts back through it.
class Definition : public Owned {
 public:
  virtual ~Definition() = default;
  virtual std::unique_ptr<Definition> Clone() const = 0;
  bool operator==(const Definition&) const = default;

 protected:
  Definition() = default;
  Definition(const Definition&) = default;
  Definition& operator=(const Definition&) = default;
};

// One declared entity: a member, what a typedef stands for, the body of a message, an enum's own
// type.
class Declaration final : public Definition {
 public:
  std::uint32_t word = 0;  // bits of type_word
  std::int32_t size = 0;   // in bytes, of all array elements together
  std::int32_t offset = 0;
  std::int8_t alignment = 0;
  std::string type_name;  // of a struct, union, enum or typedef
  std::string name;
  std::string description;
  std::vector<std::int32_t> dimensions;  // outermost first

  // The three texts in enciphered form, of a database whose key we don't have, or nothing. The
  // texts are then empty, and the bytes are saved as they came.
  std::vector<std::string> protected_texts;

  bool IsUnsigned() const { return (word & type_word::kUnsigned) != 0; }
  bool IsEnum() const { return (word & type_word::kEnum) != 0; }
  bool IsStruct() const { return (word & type_word::kStruct) != 0; }
  bool IsUnion() const { return (word & type_word::kUnion) != 0; }
  bool IsTypedef() const { return (word & type_word::kTypedef) != 0; }
  // How stored databases mark a message id without a message.
  bool IsPlaceholder() const { return size == -1 && alignment == -2; }
  int PointerLevel() const { return static_cast<int>(word & type_word::kPointerLevels); }
  int DimensionCount() const {
    return static_cast<int>((word & type_word::kDimensionCount) >> type_word::kDimensionShift);
  }

  std::string CTypeName() const;           // "unsigned int", "struct NAME", "undefined"
  std::string Declarator() const;          // "*name[2][3]"
  std::string AbstractDeclarator() const;  // "*[2][3]"
  std::string DeclarationText() const;     // "int *name[2][3]"
  std::string TypeText() const;            // "int *[2][3]"
  std::string DumpLine() const;            // DeclarationText with size, alignment and offset

  std::int64_t ElementCount() const;  // at least 1
  void StripDimensions();             // afterwards it describes one element
  void DropFirstDimension();          // afterwards it describes one element of the outermost array

  // The same C type under the same name, wherever it lies.
  bool IsSameType(const Declaration& other) const;

  std::unique_ptr<Definition> Clone() const override;
  bool operator==(const Declaration&) const = default;
};

// A struct or union.
class StructDef final : public Definition {
 public:
  std::vector<Declaration> members;
  std::string name;
  std::uint32_t kind = 0;  // 0 struct, 1 union
  std::int32_t size = 0;   // -1 when its layout can't be told; no look-up finds it then
  std::uint8_t pointer_count = 0;
  std::int8_t alignment = 0;
  std::vector<std::int32_t> dimensions;

  // Members that don't lie inside, as a stored database had them, and their places in its list. No
  // look-up finds them, so no path leads outside a caller's buffer; they are only saved again.
  std::vector<std::pair<std::size_t, Declaration>> outside;
  std::vector<Declaration> StoredMembers() const;

  // The first member of that name. Fast after IndexMembers; right in any case.
  const Declaration* FindMember(std::string_view member_name) const;
  void IndexMembers();

  std::unique_ptr<Definition> Clone() const override;
  bool operator==(const StructDef&) const = default;

 private:
  PositionIndex by_name_;  // a hash table; -1 where it is free
};

struct EnumItem {
  std::string name;
  std::int32_t value = 0;
  bool operator==(const EnumItem&) const = default;
};

class EnumDef final : public Definition {
 public:
  std::vector<EnumItem> items;
  std::uint8_t size = 0;  // of the type in bytes: 1, 2 or 4
  std::uint8_t flag = 0;
  Declaration declaration;

  // The first item of that value. Without a reverse table a value that was read from a narrow
  // field with its sign finds its item too: -1 finds 255 in an enum of one byte.
  const EnumItem* NameOf(std::int32_t value) const;
  const EnumItem* ValueOf(std::string_view item_name) const;

  // Makes NameOf a single array access; enums with negative or huge values get no table. Clear it
  // when the items change.
  void BuildReverseTable();
  void ClearReverseTable() { by_value_.positions.clear(); }

  std::unique_ptr<Definition> Clone() const override;
  bool operator==(const EnumDef&) const = default;

 private:
  PositionIndex by_value_;  // -1 where no item has the value
};

}  // namespace edb
