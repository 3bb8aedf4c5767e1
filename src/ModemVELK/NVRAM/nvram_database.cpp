#include "ModemVELK/NVRAM/nvram_database.h"

#include <algorithm>

#include "ModemVELK/NVRAM/unexported.h"

const NvramSource kModemNvram = {
    NvramSide::kModem, "VELK_HANDLE::g_idb_nvram",
    [](VELK_HANDLE& handle) { return handle.link().databases().GetNvramDbParser(); }};

bool HoldsKeys(std::string_view struct_name) {
  static constexpr std::string_view kStructs[] = {
      "FILE_CUSTOM_HDCP_KEY_STRUCT", "nvram_ef_btradio_rfmd3500_struct",
      "nvram_ef_btradio_qx2700_struct",
      "ap_nvram_btradio_qx2710_struct",  // when it is laid out for a QX2740
  };
  return std::ranges::find(kStructs, struct_name) != std::end(kStructs);
}

VELK_RESULT NvramDatabase::CheckLoaded() const {
  if (is_loaded()) return VELK_SUCCESS;
  trace().Error().Print("%s(): NVRAM database is not loaded yet!", function_);
  return VELK_NVRAM_DB_NOT_LOADED;
}

const NVram_ID* NvramDatabase::GetNVram_ID(const char* name) const {
  if (name == nullptr || *name == '\0') {
    trace().Error().Print("GetNVram_ID_r(): LID is NULL or empty string!");
    return nullptr;
  }
  if (!is_loaded()) {
    trace().Error().Print("GetNVram_ID_r(): NVramMap Handle is NULL");
    return nullptr;
  }
  const auto entry = lids().find(std::string_view(name));
  if (entry == lids().end()) {
    trace().Error().Print("GetNVram_ID_r(): LID(%p)=\"%s\" not found!", name, name);
    return nullptr;
  }
  const NVram_ID& lid = entry->second;
  const std::optional<int> length = RecordLength(lid);
  if (!length) return nullptr;
  trace().Info().Print(
      "GetNVram_ID_r(): LID(%p)=\"%s\"(%d)->%s\"%s\", record_len(%d), total(%d), lid_ver(%03d).",
      name, name, lid.lid_enum, lid.is_struct ? "(STRUCT)" : "(NON-STRUCT)",
      lid.struct_name.c_str(), *length, RecordCount(lid), lid.lid_ver);
  return &lid;
}

const NVram_ID* NvramDatabase::GetNVram_IDByEnum(std::uint32_t lid_enum) const {
  if (is_loaded()) {
    for (const auto& [name, lid] : lids()) {
      if (static_cast<std::uint32_t>(lid.lid_enum) == lid_enum) return &lid;
    }
  }
  trace().Info().Print("GetNVram_ID_r(): LID enum value(%u) not found", lid_enum);
  return nullptr;
}

const edb::StructDef* NvramDatabase::FindStruct(const char* name) const {
  if (name == nullptr) name = "";
  const edb::StructDef* const found = is_loaded() ? parser_->types().FindStruct(name) : nullptr;
  if (found == nullptr) {
    trace().Error().Print("%s(): can not get DataFormat of %s from %s", function_, name, name_);
  }
  return found;
}

std::optional<int> NvramDatabase::RecordLength(const NVram_ID& lid) const {
  if (!lid.is_struct) return lid.total;
  const edb::StructDef* const record = FindStruct(lid.struct_name.c_str());
  return record != nullptr ? std::optional(record->size) : std::nullopt;
}

bool VELK_NVRAM_GetLIDbyName_r(const NvramDatabase& database, const char* name,
                               std::uint16_t* lid) {
  const NVram_ID* const found = database.GetNVram_ID(name);
  *lid = found != nullptr ? static_cast<std::uint16_t>(found->lid_enum) : 0;
  return found != nullptr;
}
