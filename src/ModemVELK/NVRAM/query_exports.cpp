// The modem's forms of the queries.
#include "ModemVELK/NVRAM/queries.h"
#include "velk/nvram_database.h"

namespace {

constexpr NameList::Overflow kOverflow = NameList::Overflow::kCut;

VELK_RESULT Reserved(const NvramDatabase&) { return VELK_NOT_IMPLEMENTED; }

}  // namespace

VELK_RESULT VELK_NVRAM_QueryIsLIDExist_r(int handle, const char* LID) {
  return QueryNvram(handle, __func__, kModemNvram, nvram::QueryIsLIDExist, LID);
}

VELK_RESULT VELK_NVRAM_GetRecNum_r(int handle, const char* LID, int* num) {
  return QueryNvram(handle, __func__, kModemNvram, nvram::GetRecNum, LID, num);
}

VELK_RESULT VELK_NVRAM_GetRecLen_r(int handle, const char* LID, int* len) {
  return QueryNvram(handle, __func__, kModemNvram, nvram::GetRecLen, LID, len);
}

VELK_RESULT VELK_NVRAM_GetLIDEnumbyName_r(int handle, const char* LID, unsigned* LID_enum) {
  return QueryNvram(handle, __func__, kModemNvram, nvram::GetLIDEnumbyName, LID, LID_enum);
}

VELK_RESULT VELK_NVRAM_GetLIDVersion_r(int handle, const char* LID, uint16_t* ver) {
  return WithNvramDatabase(handle, __func__, kModemNvram, nvram::GetLIDVersion, LID, ver);
}

VELK_RESULT VELK_NVRAM_GetAllLIDNameLength_r(int handle, int* len) {
  return QueryNvram(handle, __func__, kModemNvram, nvram::GetAllLIDNameLength, len);
}

VELK_RESULT VELK_NVRAM_GetAllLIDName_r(int handle, char* buf, int buf_len, int* NofLID) {
  return QueryNvram(handle, __func__, kModemNvram, nvram::GetAllLIDName, buf, buf_len, NofLID,
                    kOverflow);
}

VELK_RESULT VELK_NVRAM_GetRecStructNameLength_r(int handle, const char* LID, int* len) {
  return QueryNvram(handle, __func__, kModemNvram, nvram::GetRecStructNameLength, LID, len,
                    VELK_SUCCESS);
}

VELK_RESULT VELK_NVRAM_GetRecStructName_r(int handle, const char* LID, char* buf, int buf_len) {
  return QueryNvram(handle, __func__, kModemNvram, nvram::GetRecStructName, LID, buf, buf_len);
}

VELK_RESULT VELK_NVRAM_GetAllRecFieldNameLength_r(int handle, const char* LID, int* len) {
  return QueryNvram(handle, __func__, kModemNvram, nvram::GetAllRecFieldNameLength, LID, len);
}

VELK_RESULT VELK_NVRAM_GetAllRecFieldName_r(int handle, const char* /*LID*/, char* /*buf*/,
                                            int /*buf_len*/, int* /*NofField*/) {
  return WithNvramDatabase(handle, __func__, kModemNvram, Reserved);
}

VELK_RESULT VELK_NVRAM_CheckFieldNameExist_r(int handle, const char* LID, const char* field,
                                             bool* exist) {
  return QueryNvram(handle, __func__, kModemNvram, nvram::CheckFieldNameExist, LID, field, exist);
}

VELK_RESULT VELK_NVRAM_QueryRecField_r(int handle, const char* LID, const char* field,
                                       unsigned* size, unsigned* offset) {
  return QueryNvram(handle, __func__, kModemNvram, nvram::QueryRecField, LID, field, size, offset);
}

VELK_RESULT VELK_NVRAM_GetStructSize_r(int handle, const char* struct_name, int* size) {
  return QueryNvram(handle, __func__, kModemNvram, nvram::GetStructSize, struct_name, size);
}

VELK_RESULT VELK_NVRAM_GetAllFieldNameLength_r(int handle, const char* struct_name, int* len) {
  return QueryNvram(handle, __func__, kModemNvram, nvram::GetAllFieldNameLength, struct_name, len);
}

VELK_RESULT VELK_NVRAM_GetAllFieldNameName_r(int handle, const char* struct_name, char* buf,
                                             int buf_len, int* NofField) {
  return QueryNvram(handle, __func__, kModemNvram, nvram::GetAllFieldNameName, struct_name, buf,
                    buf_len, NofField, kOverflow);
}

VELK_RESULT VELK_NVRAM_QueryField_r(int handle, const char* struct_name, const char* field,
                                    unsigned* size, unsigned* offset) {
  return QueryNvram(handle, __func__, kModemNvram, nvram::QueryNvramMemberField, struct_name, field,
                    size, offset);
}

VELK_RESULT VELK_NVRAM_QueryIsFieldStruct_r(int handle, const char* struct_name,
                                            const char* field) {
  return QueryNvram(handle, __func__, kModemNvram, nvram::QueryIsFieldStruct, struct_name, field);
}

VELK_RESULT VELK_NVRAM_GetFieldTypeNameLength_r(int handle, const char* struct_name,
                                                const char* field, int* len) {
  return QueryNvram(handle, __func__, kModemNvram, nvram::GetFieldTypeNameLength, struct_name,
                    field, len);
}

VELK_RESULT VELK_NVRAM_GetFieldTypeName_r(int handle, const char* struct_name, const char* field,
                                          int buf_len, char* buf) {
  return QueryNvram(handle, __func__, kModemNvram, nvram::GetFieldTypeName, struct_name, field,
                    buf_len, buf);
}

VELK_RESULT VELK_NVRAM_GetFieldDimension_r(int handle, const char* struct_name, const char* field,
                                           int* dim) {
  return QueryNvram(handle, __func__, kModemNvram, nvram::GetFieldDimension, struct_name, field,
                    dim);
}

VELK_RESULT VELK_NVRAM_GetFieldDimensionDefinition_r(int handle, const char* /*struct_name*/,
                                                     const char* /*field*/, int* /*dim*/,
                                                     int* /*extents*/) {
  return WithNvramDatabase(handle, __func__, kModemNvram, Reserved);
}

VELK_RESULT VELK_NVRAM_SetRecFieldValue_r(int handle, const char* LID, const char* field, char* buf,
                                          int buf_len, const void* value, int value_len) {
  return QueryNvram(handle, __func__, kModemNvram, nvram::SetRecFieldValue, LID, field, buf,
                    buf_len, value, value_len);
}

VELK_RESULT VELK_NVRAM_GetRecFieldValue_r(int handle, const char* LID, const char* field,
                                          const char* buf, int buf_len, void* value,
                                          int value_len) {
  return QueryNvram(handle, __func__, kModemNvram, nvram::GetRecFieldValue, LID, field, buf,
                    buf_len, value, value_len);
}

VELK_RESULT VELK_NVRAM_SetRecFieldBitValue_r(int handle, const char* LID, const char* field,
                                             const char* bitname, char* buf, int buf_len,
                                             int bitvalue) {
  return QueryNvram(handle, __func__, kModemNvram, nvram::SetRecFieldBitValue, LID, field, bitname,
                    buf, buf_len, bitvalue);
}

VELK_RESULT VELK_NVRAM_GetRecFieldBitValue_r(int handle, const char* LID, const char* field,
                                             const char* bitname, const char* buf, int buf_len,
                                             int* bitvalue) {
  return QueryNvram(handle, __func__, kModemNvram, nvram::GetRecFieldBitValue, LID, field, bitname,
                    buf, buf_len, bitvalue);
}
