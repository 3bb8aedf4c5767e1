#include "Utilities/DataLibraryWrapper/odb/open_db_nvram.h"

#include <string>
#include <string_view>
#include <utility>

#include "Utilities/DataLibraryWrapper/odb/xml_element.h"

namespace odb {
namespace {

constexpr Attribute<NVram_ID> kLidAttributes[] = {
    {"name", Set<&NVram_ID::name>},
    {"id", Set<&NVram_ID::lid_enum>},
    {"record_count", Set<&NVram_ID::total>},
    {"version", Set<&NVram_ID::lid_ver>},
    {"type_name", Set<&NVram_ID::struct_name>},
    {"is_struct",
     [](NVram_ID* lid, const char* text) { lid->is_struct = std::string_view(text) == "true"; }},
};

struct Element {
  std::string name;
  std::int32_t byte_offset = 0;
};
constexpr Attribute<Element> kElementAttributes[] = {{"name", Set<&Element::name>},
                                                     {"offset", Set<&Element::byte_offset>}};

struct BitData : NVram_bitdata {
  std::int32_t byte_offset = 0;
};
constexpr Attribute<BitData> kBitDataAttributes[] = {
    {"byte_offset", Set<&BitData::byte_offset>}, {"name", Set<&BitData::name>},
    {"description", Set<&BitData::description>}, {"bit_count", Set<&BitData::bit_count>},
    {"bit_offset", Set<&BitData::bit_offset>},
};

constexpr Attribute<Bit_value_description> kValueAttributes[] = {
    {"value", Set<&Bit_value_description::value>},
    {"description", Set<&Bit_value_description::description>},
};

BitData ReadBitData(const xmlNode* element) {
  BitData field;
  ReadAttributes(element, kBitDataAttributes, &field);
  ForEachElement(element, "", [&](const xmlNode* value_element) {
    ReadAttributes(value_element, kValueAttributes,
                   &field.Bit_value_description_list.emplace_back());
  });
  return field;
}

// The bit fields of one member.
void ReadField(const xmlNode* field_element, NVram_ID::BitMap* units) {
  if (field_element->children == nullptr) return;
  Element field;
  ReadAttributes(field_element, kElementAttributes, &field);
  std::int32_t byte_offset = field.byte_offset;
  NVram_bitdata_list unit;
  // What another member has put in the same place stays.
  const auto finish_unit = [&] {
    unit = PlaceBitFields(std::move(unit));
    if (!unit.empty()) units->emplace(byte_offset, std::exchange(unit, {}));
  };
  ForEachElement(field_element, "", [&](const xmlNode* element) {
    BitData bits = ReadBitData(element);
    if (bits.byte_offset > byte_offset) {
      finish_unit();
      byte_offset = bits.byte_offset;
    }
    unit.push_back(std::move(bits));
  });
  finish_unit();
}

// What lies outside of the record can't be accessed.
NVram_ID::BitMap FieldsWithin(const NVram_ID::BitMap& units, std::int64_t record_size) {
  NVram_ID::BitMap inside;
  for (const auto& [byte_offset, unit] : units) {
    for (const NVram_bitdata& field : unit) {
      if (byte_offset >= 0 && std::int64_t{byte_offset} + field.StorageBytes() <= record_size) {
        inside[byte_offset].push_back(field);
      }
    }
  }
  return inside;
}

}  // namespace

void NvramReader::Read(std::string_view section, const xmlNode* element) {
  if (section == "NVRAM_LIDs" && ElementName(element) == "NVRAM_LID") {
    NVram_ID lid;
    lid.total = 0;
    ReadAttributes(element, kLidAttributes, &lid);
    std::string name = lid.name;
    lids_.emplace(std::move(name), std::move(lid));
  } else if (section == "Structs" && ElementName(element) == "Struct") {
    NVram_ID::BitMap units;
    ForEachElement(element, "Field", [&](const xmlNode* field) { ReadField(field, &units); });
    if (units.empty()) return;
    Element described;
    ReadAttributes(element, kElementAttributes, &described);
    struct_bit_fields_.emplace(std::move(described.name), std::move(units));
  }
}

NvramRecordTypeMap NvramReader::Finish(const edb::TypeEnvironment& types) {
  for (auto& [name, lid] : lids_) {
    const edb::StructDef* record = types.FindStruct(lid.struct_name);
    if (record == nullptr) continue;
    const auto units = struct_bit_fields_.find(record->name);
    if (units == struct_bit_fields_.end()) continue;
    lid.Offset_Bit_Map = FieldsWithin(units->second, record->size);
  }
  return std::move(lids_);
}

}  // namespace odb
