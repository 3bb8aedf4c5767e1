// What a database of definitions holds, whatever form its file has.
//
// A back-end reads a file into a DatalibraryBase: DataLibraryOpenDB those in XML. CVelkDbParser
// takes it over and answers from it.
#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <unordered_map>
#include <vector>

#include "MessageDatabase/NvramRecord.h"
#include "MessageDatabase/TypedValue.h"

enum class DlKind { kStruct, kUnion, kEnum, kTypedef, kMember, kEnumerator };

// A definition. What a kind doesn't have keeps its neutral value: the members of a union begin at
// 0.
struct DlDef {
  // The first member or enumerator of that name; null when there is none.
  const DlDef* GetMemberDef(std::string_view member_name) const;
  // The name of the first enumerator of that value; null when there is none.
  const std::string* GetEnumName(std::int32_t enumerator_value) const;

  std::string GetDeclarator() const;  // "*[2][3]"
  std::string GetDumpText() const;    // "short tab[2][3]      s( 12 )   a( 0 )   o( 8 )"

  // Turns an array into one element of its outermost dimension.
  void DropDimension();

  // The value of a member of 1, 2, 4 or 8 bytes in a buffer that begins with its struct and holds
  // it whole. False for other members. Reading gives the value the member's own type.
  bool SetMemberValue(void* buffer, const QBTtype& member_value) const;
  bool GetMemberValue(const void* buffer, QBTtype* member_value) const;

  DlKind kind = DlKind::kStruct;
  std::string name;
  std::uint32_t type = 0;  // the type word, see MessageDatabase/TypeWord.h
  std::string type_name;   // what a member or a typedef refers to; its own name for other kinds
  std::int32_t size = 0;   // with all elements of an array
  std::int32_t offset = 0;
  std::int32_t alignment = 0;            // 0 where the file doesn't say
  std::vector<std::int32_t> dimensions;  // the outermost first
  std::int32_t bit_count = 0;
  std::int32_t value = 0;  // of an enumerator
  std::string description;
  std::vector<DlDef> members;  // or enumerators
};

// "unsigned char" and its like as bits of the type word, and back. 0 when it is no such text.
std::uint32_t TypeBitsFromText(std::string_view text);
std::string TypeText(std::uint32_t type);
// "UCHAR", or the name of an enum, struct, union or typedef.
std::string TypeNameForTraces(const DlDef& member);

struct DatalibraryBase {
  // In the order of the file. Of two that share kind and name, the first counts.
  std::vector<DlDef> definitions;
  std::unordered_map<std::string, std::string> platform_information;
  NvramRecordTypeMap nvram_lids;
  // Bit fields that the file gives with a struct: they belong to the LIDs whose records it lays
  // out.
  std::unordered_map<std::string, NVram_ID::BitMap> struct_bit_fields;
  // The enums that number modules, messages and SAPs.
  std::string module_enum = "module_type";
  std::string message_enum = "msg_type";
  std::string sap_enum = "sap_type";
};
