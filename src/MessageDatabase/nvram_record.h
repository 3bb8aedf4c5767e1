// What a message database says about the target's NVRAM: its logical ids (LIDs), and the bit fields
// that are packed into their records.
//
// Everything here is a plain value. A database fills its table while it loads; from then on any
// thread may read it.
#pragma once

#include <cstdint>
#include <map>
#include <string>
#include <string_view>
#include <vector>

struct Bit_value_description {
  std::int32_t value = 0;
  std::string description;
  bool operator==(const Bit_value_description&) const = default;
};

// A bit field. The buffers that its functions take begin at its storage unit: the start of the
// record plus the key in Offset_Bit_Map.
struct NVram_bitdata {
  // Stores the low bits of the value and no others. False, with the buffer unchanged, when the
  // value doesn't fit; a negative one fits down to -(2^bit_count) + 1.
  bool SetValue(void* buffer, std::int32_t value) const;
  std::uint32_t GetBitFieldValue(const void* buffer) const;

  std::string BitFieldValueToString(const void* buffer) const;      // "-1"
  std::string BitFieldValueToHexString(const void* buffer) const;   // "0x0a"
  std::string BitFieldValueToCharString(const void* buffer) const;  // "'A'", or "01 23 "

  // The first entry that matches; false leaves the output as it was.
  bool FindDescription(std::int32_t value, std::string* description) const;
  bool FindValue(std::string_view description, std::int32_t* value) const;
  bool DescriptionsFitWidth() const;

  // A field is at least one bit wide and ends within the 32 bits of its storage unit. The others
  // read as 0 and can't be written.
  bool FitsStorageUnit() const { return bit_count >= 1 && bit_count + bit_offset <= 32; }
  int StorageBytes() const { return (bit_count + bit_offset + 7) / 8; }

  std::string name;
  std::string description;
  std::uint8_t bit_count = 0;
  std::uint8_t bit_offset = 0;  // from the lowest bit of the storage unit
  std::vector<Bit_value_description> Bit_value_description_list;
  bool operator==(const NVram_bitdata&) const = default;
};

// The bit fields of one storage unit.
using NVram_bitdata_list = std::vector<NVram_bitdata>;

// Adds a field right behind those that are there.
void AppendBitField(NVram_bitdata_list* list, NVram_bitdata field);

// The fields of a storage unit as a file describes them. Some files give no useful offsets: fields
// that would overlap are laid one behind the other. Fields that can't be accessed are left out.
NVram_bitdata_list PlaceBitFields(std::vector<NVram_bitdata> fields);

struct NVram_ID {
  using BitMap = std::map<std::int32_t, NVram_bitdata_list>;  // by the byte offset in the record

  std::string name;
  std::int32_t lid_enum = 0;  // the number by which the target knows it
  std::int32_t total = 1;     // records of a structure; length in bytes of anything else
  std::uint16_t lid_ver = 0;
  std::uint8_t flag_m = 0;  // the target keeps two copies of its file
  std::uint8_t flag_b = 0;
  bool is_struct = false;
  std::string struct_name;  // what lays a record out
  BitMap Offset_Bit_Map;
  bool operator==(const NVram_ID&) const = default;
};

// By LID name.
using NvramRecordTypeMap = std::map<std::string, NVram_ID, std::less<>>;

// When several LIDs have the number, the first in the order of names counts. False leaves the
// output as it was.
bool FindIdByName(const NvramRecordTypeMap& table, std::string_view name, std::int32_t* id);
bool FindNameById(const NvramRecordTypeMap& table, std::int32_t id, std::string* name);
bool FindTypeNameById(const NvramRecordTypeMap& table, std::int32_t id, std::string* type_name);

// Adds the LIDs of another database; where both have a name, the source's counts.
void MergeRecordTypes(NvramRecordTypeMap* target, const NvramRecordTypeMap& source);
