// The auto-test setting: one byte, which each generation of software keeps in another place.
#include <optional>
#include <string>
#include <utility>

#include "ModemVELK/Misc/misc_commands.h"
#include "ModemVELK/NVRAM/nvram_database.h"
#include "ModemVELK/Platform/function_support.h"
#include "velk/nvram.h"

namespace {

constexpr unsigned kTimeout = 5000;
constexpr char kCacheLid[] = "NVRAM_EF_CACHE_BYTE_LID";
constexpr char kSetting[] = "NVRAM_SETTING_AUTO_TEST";

struct Place {
  const char* lid;
  std::uint16_t record;
  std::uint16_t byte;
};

// Of an enumerator in the enum behind a typedef.
std::optional<std::uint16_t> FindValue(const NvramDatabase& database, const edb::Declaration& type,
                                       const char* enumerator) {
  int value;
  const int result = database.members().GetEnumValueInternal(type.type_name.c_str(), enumerator,
                                                             &value, &database.parser());
  if (result == 0 && std::in_range<std::uint16_t>(value)) return value;
  database.trace().Error().Print("%s(): cannot get the %s enum enum type (%s)", database.function(),
                                 type.name.c_str(), enumerator);
  return std::nullopt;
}

// Only the target knows where in the record an enumerator of this cache lies.
std::optional<std::uint16_t> FindInMmiCache(const CVELKFunLogSentry& call,
                                            const NvramDatabase& database) {
  constexpr char kTypedef[] = "mmi_rp_fw_nvram_mgr_mmi_cache_enum";
  if (QueryIfFunctionSupported(call, kTimeout, "VELK_MISC_GetMmiCacheEnumIndex_r") !=
      VELK_SUCCESS) {
    return std::nullopt;
  }
  const edb::Declaration* const type = database.parser().types().FindTypedef(kTypedef);
  if (type == nullptr) {
    call.trace().Error().Print("%s(): cannot get the %s enum data type", call.function(), kTypedef);
    return std::nullopt;
  }
  const auto value = FindValue(database, *type, kSetting);
  if (!value) return std::nullopt;
  std::uint16_t byte;
  if (GetMmiCacheEnumIndex(call, kTimeout, *value, &byte) == VELK_SUCCESS) return byte;
  call.trace().Error().Print("%s(): Target crashed?", call.function());
  return std::nullopt;
}

std::optional<Place> FindPlace(const CVELKFunLogSentry& call, const NvramDatabase& database) {
  const edb::TypeEnvironment& types = database.parser().types();
  if (const edb::Declaration* const type = types.FindTypedef("nvram_sys_cache_enum")) {
    const auto record = FindValue(database, *type, "NVRAM_SYS_AUTO_TEST");
    if (!record) return std::nullopt;
    return Place{"NVRAM_EF_SYS_CACHE_OCTET_LID", *record, 0};
  }
  const edb::Declaration* const type = types.FindTypedef("BYTEDATA");
  const auto byte =
      type != nullptr ? FindValue(database, *type, kSetting) : FindInMmiCache(call, database);
  if (!byte) return std::nullopt;
  return Place{kCacheLid, 1, *byte};
}

bool SetFlag(const CVELKFunLogSentry& call, const NvramDatabase& database, const Place& place) {
  const int handle = database.handle().index();
  const NVram_ID* const lid = database.GetNVram_ID(place.lid);
  const int length = lid != nullptr ? *database.RecordLength(*lid) : 0;
  if (place.byte >= length || call.WasCanceled()) return false;
  std::string record(length, '\0');
  const FT_NVRAM_READ_REQ read{place.lid, place.record};
  FT_NVRAM_4BYTES_LID_READ_CNF content{};
  content.len = length;
  content.buf = record.data();
  if (VELK_NVRAM_4Bytes_LID_Read_Ex_r(handle, kTimeout, &read, &content) != VELK_SUCCESS) {
    return false;
  }
  record[place.byte] = 1;
  const FT_NVRAM_WRITE_REQ write{place.lid, place.record, content.len, record.data()};
  FT_NVRAM_4BYTES_LID_WRITE_CNF written;
  return !call.WasCanceled() &&
         VELK_NVRAM_4Bytes_LID_Write_Ex_r(handle, kTimeout, &write, &written) == VELK_SUCCESS;
}

}  // namespace

VELK_RESULT VELK_NVRAM_SetAutoTestiFlag_r(int handle) {
  const CVELKFunLogSentry call(handle, __func__, CVELKFunLogSentry::kAnySlot);
  if (call.handle() == nullptr) return VELK_INVALID_HANDLE;
  return call.Run([&] {
    const NvramDatabase database(*call.handle(), call.function());
    if (const VELK_RESULT result = database.CheckLoaded()) return result;
    const std::optional<Place> place = FindPlace(call, database);
    return place && SetFlag(call, database, *place) ? VELK_SUCCESS : VELK_FAILED;
  });
}

VELK_RESULT VELK_NVRAM_GetAutoTestiFlagEnumValue_r(int /*handle*/, void* /*unused*/) {
  return VELK_SUCCESS;
}
