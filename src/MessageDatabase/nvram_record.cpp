#include "MessageDatabase/nvram_record.h"

#include <algorithm>
#include <cstring>
#include <utility>

#include "MessageDatabase/typed_value.h"
#include "System/system.h"

namespace {

std::uint64_t LowBits(int count) { return (std::uint64_t{1} << count) - 1; }

std::uint32_t LoadUnit(const void* buffer, int bytes) {
  std::uint32_t unit = 0;
  std::memcpy(&unit, buffer, bytes);
  return unit;
}

bool Overlap(const NVram_bitdata_list& fields) {
  std::uint64_t taken = 0;
  for (const NVram_bitdata& field : fields) {
    if (!field.FitsStorageUnit()) continue;
    const std::uint64_t bits = LowBits(field.bit_count) << field.bit_offset;
    if (taken & bits) return true;
    taken |= bits;
  }
  return false;
}

const NvramRecordTypeMap::value_type* FindById(const NvramRecordTypeMap& table, std::int32_t id) {
  const auto entry = std::find_if(table.begin(), table.end(),
                                  [id](const auto& lid) { return lid.second.lid_enum == id; });
  return entry == table.end() ? nullptr : &*entry;
}

}  // namespace

bool NVram_bitdata::SetValue(void* buffer, std::int32_t value) const {
  if (!FitsStorageUnit()) return false;
  const std::int64_t limit = std::int64_t{1} << bit_count;
  if (bit_count < 32 && (value >= limit || value <= -limit)) return false;
  const std::uint64_t mask = LowBits(bit_count) << bit_offset;
  const std::uint64_t bits = std::uint64_t(std::uint32_t(value)) << bit_offset;
  const std::uint32_t unit =
      static_cast<std::uint32_t>((LoadUnit(buffer, StorageBytes()) & ~mask) | (bits & mask));
  std::memcpy(buffer, &unit, StorageBytes());
  return true;
}

std::uint32_t NVram_bitdata::GetBitFieldValue(const void* buffer) const {
  if (!FitsStorageUnit()) return 0;
  return static_cast<std::uint32_t>((LoadUnit(buffer, StorageBytes()) >> bit_offset) &
                                    LowBits(bit_count));
}

std::string NVram_bitdata::BitFieldValueToString(const void* buffer) const {
  return std::to_string(static_cast<std::int32_t>(GetBitFieldValue(buffer)));
}

std::string NVram_bitdata::BitFieldValueToHexString(const void* buffer) const {
  if (bit_count > 32) return {};
  return std::string("0x") +
         PaddedDigits(GetBitFieldValue(buffer), 4, std::max(2, (bit_count + 7) / 8 * 2));
}

std::string NVram_bitdata::BitFieldValueToCharString(const void* buffer) const {
  if (bit_count > 32) return {};
  const std::uint32_t value = GetBitFieldValue(buffer);
  if (bit_count <= 8) return {'\'', static_cast<char>(value), '\''};
  return HexBytes(value, (bit_count + 7) / 8);
}

bool NVram_bitdata::FindDescription(std::int32_t wanted, std::string* text) const {
  for (const auto& entry : Bit_value_description_list) {
    if (entry.value != wanted) continue;
    *text = entry.description;
    return true;
  }
  return false;
}

bool NVram_bitdata::FindValue(std::string_view text, std::int32_t* value) const {
  for (const auto& entry : Bit_value_description_list) {
    if (entry.description != text) continue;
    *value = entry.value;
    return true;
  }
  return false;
}

bool NVram_bitdata::DescriptionsFitWidth() const {
  if (bit_count == 0 || bit_count > 32) return false;
  return std::all_of(
      Bit_value_description_list.begin(), Bit_value_description_list.end(),
      [this](const auto& entry) { return std::uint32_t(entry.value) <= LowBits(bit_count); });
}

void AppendBitField(NVram_bitdata_list* list, NVram_bitdata field) {
  const int offset = list->empty() ? 0 : list->back().bit_offset + list->back().bit_count;
  field.bit_offset = static_cast<std::uint8_t>(std::min(offset, 255));
  list->push_back(std::move(field));
}

NVram_bitdata_list PlaceBitFields(std::vector<NVram_bitdata> fields) {
  if (Overlap(fields)) {
    NVram_bitdata_list packed;
    for (NVram_bitdata& field : fields) AppendBitField(&packed, std::move(field));
    fields = std::move(packed);
  }
  std::erase_if(fields, [](const NVram_bitdata& field) { return !field.FitsStorageUnit(); });
  return fields;
}

bool FindIdByName(const NvramRecordTypeMap& table, std::string_view name, std::int32_t* id) {
  const auto entry = table.find(name);
  if (entry == table.end()) return false;
  *id = entry->second.lid_enum;
  return true;
}

bool FindNameById(const NvramRecordTypeMap& table, std::int32_t id, std::string* name) {
  const auto* entry = FindById(table, id);
  if (entry != nullptr) *name = entry->first;
  return entry != nullptr;
}

bool FindTypeNameById(const NvramRecordTypeMap& table, std::int32_t id, std::string* type_name) {
  const auto* entry = FindById(table, id);
  if (entry != nullptr) *type_name = entry->second.struct_name;
  return entry != nullptr;
}

void MergeRecordTypes(NvramRecordTypeMap* target, const NvramRecordTypeMap& source) {
  for (const auto& [name, lid] : source) {
    const bool is_new = target->insert_or_assign(name, lid).second;
    if (!is_new) sys::DebugOutput("NVRAM ID:" + name + " in original Database is replaced!\n");
  }
}
