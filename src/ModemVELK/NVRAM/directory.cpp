// The logical ids of a database: their names, numbers, versions and sizes.
#include "ModemVELK/NVRAM/queries.h"

namespace nvram {
namespace {

VELK_RESULT RefuseEmptyName(const NvramDatabase& database) {
  database.trace().Error().Print("%s(): LID is NULL or empty string!", database.function());
  return VELK_INVALID_ARGUMENTS;
}

// Also one whose struct the database lacks.
const NVram_ID* FindEntry(const NvramDatabase& database, std::string_view name) {
  if (!database.is_loaded()) return nullptr;
  const auto entry = database.lids().find(name);
  return entry != database.lids().end() ? &entry->second : nullptr;
}

}  // namespace

VELK_RESULT QueryIsLIDExist(const NvramDatabase& database, const char* name) {
  if (IsEmpty(name)) return RefuseEmptyName(database);
  if (database.GetNVram_ID(name) == nullptr) return VELK_INVALID_LID;
  database.trace().Info().Print("%s(): LID \"%s\" does exist.", database.function(), name);
  return VELK_SUCCESS;
}

VELK_RESULT GetRecNum(const NvramDatabase& database, const char* name, int* num) {
  if (num == nullptr) return RefuseArguments(database, "num is NULL!");
  const NVram_ID* const lid = database.GetNVram_ID(name);
  if (lid == nullptr) return VELK_INVALID_LID;
  *num = NvramDatabase::RecordCount(*lid);
  database.trace().Info().Print("%s(): OK. *num(%d)", database.function(), *num);
  return VELK_SUCCESS;
}

VELK_RESULT GetRecLen(const NvramDatabase& database, const char* name, int* len) {
  if (len == nullptr) return RefuseArguments(database, "len is NULL!");
  const NVram_ID* const lid = database.GetNVram_ID(name);
  if (lid == nullptr) return VELK_INVALID_LID;
  *len = *database.RecordLength(*lid);
  database.trace().Info().Print("%s(): OK. Length of each record: *len(%d)", database.function(),
                                *len);
  return VELK_SUCCESS;
}

VELK_RESULT GetLIDEnumbyName(const NvramDatabase& database, const char* name, unsigned* lid_enum) {
  if (name == nullptr || lid_enum == nullptr) {
    return RefuseArguments(database, "LID or LID_enum is NULL!");
  }
  const NVram_ID* const lid = FindEntry(database, name);
  if (lid == nullptr) return VELK_FAILED;
  *lid_enum = lid->lid_enum;
  database.trace().Info().Print("%s(): The enum of \"%s\": (%03d)", database.function(), name,
                                lid->lid_enum);
  return VELK_SUCCESS;
}

VELK_RESULT GetLIDVersion(const NvramDatabase& database, const char* name, std::uint16_t* ver) {
  if (IsEmpty(name)) return RefuseEmptyName(database);
  if (ver == nullptr) return RefuseArguments(database, "ver is NULL!");
  const NVram_ID* const lid = FindEntry(database, name);
  if (lid == nullptr) {
    database.trace().Error().Print("%s(): LID(%p)=\"%s\" not found!", database.function(), name,
                                   name);
    return VELK_INVALID_LID;
  }
  database.trace().Info().Print(
      "%s(): LID(%p)=\"%s\"(%d)->%s\"%s\", lid_ver(%03d).", database.function(), name, name,
      lid->lid_enum, lid->is_struct ? "(STRUCT)" : "", lid->struct_name.c_str(), lid->lid_ver);
  *ver = lid->lid_ver;
  return VELK_SUCCESS;
}

VELK_RESULT GetAllLIDNameLength(const NvramDatabase& database, int* len) {
  if (len == nullptr) return RefuseArguments(database, "len is NULL!");
  *len = 0;
  for (const auto& [name, lid] : database.lids()) *len += static_cast<int>(name.size()) + 1;
  database.trace().Info().Print("%s(): OK. *len(%d)", database.function(), *len);
  return VELK_SUCCESS;
}

VELK_RESULT GetAllLIDName(const NvramDatabase& database, char* buf, int buf_len, int* count,
                          NameList::Overflow overflow) {
  if (buf == nullptr || buf_len < 1 || count == nullptr) {
    return RefuseArguments(database, "buf is empty or NofLID is NULL!");
  }
  const HandleTrace& trace = database.trace();
  NameList list(buf, buf_len, overflow);
  *count = 0;
  for (const auto& [name, lid] : database.lids()) {
    if (!list.Add(name)) {
      trace.Warning().Print(
          "%s(): exceed buffer length, concatenate %dth LID \"%s\" fail, tmpbuf_len=%zu.",
          database.function(), *count + 1, name.c_str(), list.room());
      return VELK_BUFFER_SIZE_MISMATCH;
    }
    trace.Info().Print("%s(): [v%03d]%s (%03d) %-50s ", database.function(), lid.lid_ver,
                       lid.flag_m ? "[M]" : "   ", lid.lid_enum, name.c_str());
    ++*count;
  }
  trace.Info().Print("%s(): OK. *NofLID(%d)", database.function(), *count);
  return VELK_SUCCESS;
}

}  // namespace nvram
