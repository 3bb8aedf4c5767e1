#include "Utilities/DataLibraryWrapper/odb/OpenDBNvram.h"

#include <utility>

#include "Utilities/DataLibraryWrapper/odb/XmlElement.h"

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

}  // namespace

NvramRecordTypeMap ReadNvramLids(const xmlNode* root) {
  NvramRecordTypeMap lids;
  ForEachElement(root, "NVRAM_LIDs", [&](const xmlNode* section) {
    ForEachElement(section, "NVRAM_LID", [&](const xmlNode* element) {
      NVram_ID lid;
      lid.total = 0;
      ReadAttributes(element, kLidAttributes, &lid);
      std::string name = lid.name;
      lids.emplace(std::move(name), std::move(lid));
    });
  });
  return lids;
}

std::unordered_map<std::string, NVram_ID::BitMap> ReadNvramBitData(const xmlNode* root) {
  std::unordered_map<std::string, NVram_ID::BitMap> structs;
  ForEachElement(root, "Structs", [&](const xmlNode* section) {
    ForEachElement(section, "Struct", [&](const xmlNode* struct_element) {
      NVram_ID::BitMap units;
      ForEachElement(struct_element, "Field",
                     [&](const xmlNode* field_element) { ReadField(field_element, &units); });
      if (units.empty()) return;
      Element described;
      ReadAttributes(struct_element, kElementAttributes, &described);
      structs.emplace(std::move(described.name), std::move(units));
    });
  });
  return structs;
}

}  // namespace odb
