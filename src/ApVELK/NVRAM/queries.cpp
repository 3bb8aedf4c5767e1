// The application processor's forms of the queries.
#include "ModemVELK/NVRAM/queries.h"

#include "ApVELK/NVRAM/ap_nvram.h"
#include "sp_velk/nvram_database.h"

namespace {

constexpr NameList::Overflow kOverflow = NameList::Overflow::kLeftOut;

}  // namespace

VELK_RESULT SP_VELK_NVRAM_QueryIsLIDExist_r(int handle, const char* LID) {
  return QueryNvram(handle, __func__, kApNvram, nvram::QueryIsLIDExist, LID);
}

VELK_RESULT SP_VELK_NVRAM_GetRecNum_r(int handle, const char* LID, int* num) {
  return QueryNvram(handle, __func__, kApNvram, nvram::GetRecNum, LID, num);
}

VELK_RESULT SP_VELK_NVRAM_GetRecLen_r(int handle, const char* LID, int* len) {
  return QueryNvram(handle, __func__, kApNvram, nvram::GetRecLen, LID, len);
}

VELK_RESULT SP_VELK_NVRAM_GetLIDVersion_r(int handle, const char* LID, uint16_t* ver) {
  return QueryNvram(handle, __func__, kApNvram, nvram::GetLIDVersion, LID, ver);
}

VELK_RESULT SP_VELK_NVRAM_GetAllLIDNameLength_r(int handle, int* len) {
  return QueryNvram(handle, __func__, kApNvram, nvram::GetAllLIDNameLength, len);
}

VELK_RESULT SP_VELK_NVRAM_GetAllLIDName_r(int handle, char* buf, int buf_len, int* NofLID) {
  return QueryNvram(handle, __func__, kApNvram, nvram::GetAllLIDName, buf, buf_len, NofLID,
                    kOverflow);
}

VELK_RESULT SP_VELK_NVRAM_GetRecStructNameLength_r(int handle, const char* LID, int* len) {
  return QueryNvram(handle, __func__, kApNvram, nvram::GetRecStructNameLength, LID, len,
                    VELK_INVALID_LID);
}

VELK_RESULT SP_VELK_NVRAM_GetRecStructName_r(int handle, const char* LID, char* buf, int buf_len) {
  return QueryNvram(handle, __func__, kApNvram, nvram::GetRecStructName, LID, buf, buf_len);
}

VELK_RESULT SP_VELK_NVRAM_GetAllRecFieldNameLength_r(int handle, const char* LID, int* len) {
  return QueryNvram(handle, __func__, kApNvram, nvram::GetAllRecFieldNameLength, LID, len);
}

VELK_RESULT SP_VELK_NVRAM_GetAllRecFieldName_r(int handle, const char* LID, char* buf, int buf_len,
                                               int* NofField) {
  return QueryNvram(handle, __func__, kApNvram, nvram::GetAllRecFieldName, LID, buf, buf_len,
                    NofField, kOverflow);
}

VELK_RESULT SP_VELK_NVRAM_CheckFieldNameExist_r(int handle, const char* LID, const char* field,
                                                bool* exist) {
  return QueryNvram(handle, __func__, kApNvram, nvram::CheckFieldNameExist, LID, field, exist);
}

VELK_RESULT SP_VELK_NVRAM_SetRecFieldValue_r(int handle, const char* LID, const char* field,
                                             char* buf, int buf_len, const void* value,
                                             int value_len) {
  return QueryNvram(handle, __func__, kApNvram, nvram::SetRecFieldValue, LID, field, buf, buf_len,
                    value, value_len);
}

VELK_RESULT SP_VELK_NVRAM_GetRecFieldValue_r(int handle, const char* LID, const char* field,
                                             const char* buf, int buf_len, void* value,
                                             int value_len) {
  return QueryNvram(handle, __func__, kApNvram, nvram::GetRecFieldValue, LID, field, buf, buf_len,
                    value, value_len);
}

VELK_RESULT SP_VELK_NVRAM_SetRecFieldBitValue_r(int handle, const char* LID, const char* field,
                                                const char* bitname, char* buf, int buf_len,
                                                int bitvalue) {
  return QueryNvram(handle, __func__, kApNvram, nvram::SetRecFieldBitValue, LID, field, bitname,
                    buf, buf_len, bitvalue);
}

VELK_RESULT SP_VELK_NVRAM_GetRecFieldBitValue_r(int handle, const char* LID, const char* field,
                                                const char* bitname, const char* buf, int buf_len,
                                                int* bitvalue) {
  return QueryNvram(handle, __func__, kApNvram, nvram::GetRecFieldBitValue, LID, field, bitname,
                    buf, buf_len, bitvalue);
}
