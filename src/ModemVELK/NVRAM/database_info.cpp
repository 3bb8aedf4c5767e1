// What the NVRAM database of a modem carries besides the layout of its records.
#include <string>

#include "CommonUtility/Portable/text.h"
#include "ModemVELK/NVRAM/queries.h"
#include "ModemVELK/Platform/Connection/modem_choice.h"
#include "ModemVELK/Platform/Connection/modem_databases.h"
#include "velk/nvram_database.h"

namespace {

struct Information {
  const char* key;
  const char* title;                                  // for the trace
  std::string (*part)(const std::string&) = nullptr;  // what callers get of the text
};

VELK_RESULT GetInformation(const NvramDatabase& database, const Information& what, char* buf,
                           int buf_len) {
  if (buf == nullptr || buf_len < 1) return nvram::RefuseArguments(database, "buf is empty!");
  if (const VELK_RESULT result = database.CheckLoaded()) return result;
  std::string text = ReadDatabaseText(&database.parser(), what.key);
  if (std::cmp_greater_equal(text.size(), buf_len)) {
    database.trace().Error().Print(
        "%s(): Input buffer len is tool small. Intput buffer len(%d), Output buffer len(%zu)",
        database.function(), buf_len, text.size() + 1);
    return VELK_BUFFER_SIZE_MISMATCH;
  }
  if (what.part != nullptr) text = what.part(text);
  buf[text.copy(buf, text.size())] = '\0';
  database.trace().Info().Print("%s(): NVRAM %s is %s.", database.function(), what.title, buf);
  return VELK_SUCCESS;
}

VELK_RESULT GetFilebyEnum(const NvramDatabase& database, const char* path, const char* name) {
  if (path == nullptr || name == nullptr) return VELK_INVALID_ARGUMENTS;
  database.trace().Info().Print("%s() : %s", database.function(), path);
  if (database.members().GetEnumFileValue(name, path, &database.parser()) != 0) {
    return VELK_INTERNAL_DB_ERROR;
  }
  database.trace().Info().Print("%s(): OK", database.function());
  return VELK_SUCCESS;
}

}  // namespace

VELK_RESULT VELK_NVRAM_GetDBSWVersion_r(int handle, char* buf, int buf_len) {
  return WithNvramDatabase(handle, __func__, kModemNvram, GetInformation,
                           Information{kSoftwareVersionKey, "SW Version"}, buf, buf_len);
}

VELK_RESULT VELK_NVRAM_GetDBFlavor_r(int handle, char* buf, int buf_len) {
  return WithNvramDatabase(handle, __func__, kModemNvram, GetInformation,
                           Information{kProjectKey, "Flavor", FlavorOf}, buf, buf_len);
}

VELK_RESULT VELK_NVRAM_GetDBSignature_r(int handle, char* buf, int buf_len) {
  return WithNvramDatabase(handle, __func__, kModemNvram, GetInformation,
                           Information{kSignatureKey, "Signature"}, buf, buf_len);
}

VELK_RESULT VELK_NVRAM_CheckDbVersion_r(int handle, unsigned md_index, unsigned mdtype_index) {
  return WithNvramDatabase(handle, __func__, kModemNvram, [=](const NvramDatabase& database) {
    return CheckDbVersion(database.handle(), md_index, mdtype_index);
  });
}

VELK_RESULT VELK_NVRAM_GetFilebyEnum_r(int handle, const char* file_path, const char* name) {
  return QueryNvram(handle, __func__, kModemNvram, GetFilebyEnum, file_path, name);
}

VELK_RESULT VELK_NVRAM_GetFilebyEnum_rW(int handle, const wchar_t* file_path, const char* name) {
  return QueryNvram(handle, __func__, kModemNvram, [=](const NvramDatabase& database) {
    const std::string path = PortableWideToAnsi(file_path);
    return GetFilebyEnum(database, file_path != nullptr ? path.c_str() : nullptr, name);
  });
}
