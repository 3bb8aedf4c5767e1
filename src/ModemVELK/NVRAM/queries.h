// What both processors' APIs answer from an NVRAM database. Each function is the body of the
// exports of its name (velk/nvram_database.h), and gets a database that is loaded.
#pragma once

#include <cstdint>

#include "ModemVELK/NVRAM/name_list.h"
#include "ModemVELK/NVRAM/nvram_database.h"

namespace nvram {

// --- directory.cpp

VELK_RESULT QueryIsLIDExist(const NvramDatabase& database, const char* name);
VELK_RESULT GetRecNum(const NvramDatabase& database, const char* name, int* num);
VELK_RESULT GetRecLen(const NvramDatabase& database, const char* name, int* len);
VELK_RESULT GetLIDEnumbyName(const NvramDatabase& database, const char* name, unsigned* lid_enum);
// Also without a database.
VELK_RESULT GetLIDVersion(const NvramDatabase& database, const char* name, std::uint16_t* ver);
VELK_RESULT GetAllLIDNameLength(const NvramDatabase& database, int* len);
VELK_RESULT GetAllLIDName(const NvramDatabase& database, char* buf, int buf_len, int* count,
                          NameList::Overflow overflow);

// --- structures.cpp

// `without_struct` is the result for a LID of plain bytes; as a success, it has the length 0.
VELK_RESULT GetRecStructNameLength(const NvramDatabase& database, const char* name, int* len,
                                   VELK_RESULT without_struct);
VELK_RESULT GetRecStructName(const NvramDatabase& database, const char* name, char* buf,
                             int buf_len);
VELK_RESULT GetAllRecFieldNameLength(const NvramDatabase& database, const char* name, int* len);
VELK_RESULT GetAllRecFieldName(const NvramDatabase& database, const char* name, char* buf,
                               int buf_len, int* count, NameList::Overflow overflow);
VELK_RESULT CheckFieldNameExist(const NvramDatabase& database, const char* name, const char* field,
                                bool* exist);
VELK_RESULT QueryRecField(const NvramDatabase& database, const char* name, const char* field,
                          unsigned* size, unsigned* offset);

VELK_RESULT GetStructSize(const NvramDatabase& database, const char* struct_name, int* size);
VELK_RESULT GetAllFieldNameLength(const NvramDatabase& database, const char* struct_name, int* len);
VELK_RESULT GetAllFieldNameName(const NvramDatabase& database, const char* struct_name, char* buf,
                                int buf_len, int* count, NameList::Overflow overflow);
VELK_RESULT QueryNvramMemberField(const NvramDatabase& database, const char* struct_name,
                                  const char* field, unsigned* size, unsigned* offset);
VELK_RESULT QueryIsFieldStruct(const NvramDatabase& database, const char* struct_name,
                               const char* field);
VELK_RESULT GetFieldTypeNameLength(const NvramDatabase& database, const char* struct_name,
                                   const char* field, int* len);
VELK_RESULT GetFieldTypeName(const NvramDatabase& database, const char* struct_name,
                             const char* field, int buf_len, char* buf);
VELK_RESULT GetFieldDimension(const NvramDatabase& database, const char* struct_name,
                              const char* field, int* dim);

// --- fields.cpp

VELK_RESULT SetRecFieldValue(const NvramDatabase& database, const char* name, const char* field,
                             char* buf, int buf_len, const void* value, int value_len);
VELK_RESULT GetRecFieldValue(const NvramDatabase& database, const char* name, const char* field,
                             const char* buf, int buf_len, void* value, int value_len);
VELK_RESULT SetRecFieldBitValue(const NvramDatabase& database, const char* name, const char* field,
                                const char* bitname, char* buf, int buf_len, int bitvalue);
VELK_RESULT GetRecFieldBitValue(const NvramDatabase& database, const char* name, const char* field,
                                const char* bitname, const char* buf, int buf_len, int* bitvalue);

// --- For all of them

inline bool IsEmpty(const char* text) { return text == nullptr || *text == '\0'; }

// VELK_INVALID_ARGUMENTS, with a line in the trace that tells what the caller must give.
inline VELK_RESULT RefuseArguments(const NvramDatabase& database, const char* needed) {
  database.trace().Error().Print("%s(): arguments are invalid. %s", database.function(), needed);
  return VELK_INVALID_ARGUMENTS;
}

}  // namespace nvram
