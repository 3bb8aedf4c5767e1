// The database that describes the application processor's non-volatile memory (NVRAM).
//
// The process has one: that which any handle loaded last, and it stays when a phone is
// disconnected. While phones of two softwares are connected, it is wrong for one of them, and a
// write may then land in another record of that phone, with success: serve them one after the
// other, or by a process each. The queries are those of velk/nvram_database.h, which tells their
// arguments and results; only what differs stands here.
#ifndef SP_VELK_NVRAM_DATABASE_H
#define SP_VELK_NVRAM_DATABASE_H

#include "velk/plain_forms.h"
#include "velk/types.h"

// Loads a container or XML, which gzip may have packed. `database`, if given, learns the number
// that NvramTree_New takes. VELK_FILE_ERROR when the file can't be read or unpacked, VELK_FAILED
// when it is no database; the process then has none. With a connection it goes on as
// SP_VELK_NVRAM_CheckAPDbVersion, and the database stays loaded whatever that gives. A connect
// doesn't compare it with the phone: after each one load it again, or call that function.
VELK_API VELK_RESULT SP_VELK_NVRAM_Init(const char* path, uintptr_t* database);
VELK_API VELK_RESULT SP_VELK_NVRAM_Init_r(int handle, const char* path, uintptr_t* database);
VELK_API VELK_RESULT SP_VELK_NVRAM_Init_rW(int handle, const wchar_t* path, uintptr_t* database);
// VELK_NVRAM_DB_INCONSISTENT when the phone has another software or platform than the database
// names, VELK_FAILED when it doesn't tell.
VELK_API VELK_RESULT SP_VELK_NVRAM_CheckAPDbVersion(void);
VELK_API VELK_RESULT SP_VELK_NVRAM_CheckAPDbVersion_r(int handle);

// --- Logical ids. A name that doesn't fit into a list is left out, not cut.

VELK_API VELK_RESULT SP_VELK_NVRAM_QueryIsLIDExist(const char* LID) VELK_ON_HANDLE(0);
VELK_API VELK_RESULT SP_VELK_NVRAM_QueryIsLIDExist_r(int handle, const char* LID);
VELK_API VELK_RESULT SP_VELK_NVRAM_GetRecNum(const char* LID, int* num) VELK_ON_HANDLE(0);
VELK_API VELK_RESULT SP_VELK_NVRAM_GetRecNum_r(int handle, const char* LID, int* num);
VELK_API VELK_RESULT SP_VELK_NVRAM_GetRecLen(const char* LID, int* len) VELK_ON_HANDLE(0);
VELK_API VELK_RESULT SP_VELK_NVRAM_GetRecLen_r(int handle, const char* LID, int* len);
// VELK_NVRAM_DB_NOT_LOADED without a database.
VELK_API VELK_RESULT SP_VELK_NVRAM_GetLIDVersion(const char* LID, uint16_t* ver) VELK_ON_HANDLE(0);
VELK_API VELK_RESULT SP_VELK_NVRAM_GetLIDVersion_r(int handle, const char* LID, uint16_t* ver);
VELK_API VELK_RESULT SP_VELK_NVRAM_GetAllLIDNameLength(int* len) VELK_ON_HANDLE(0);
VELK_API VELK_RESULT SP_VELK_NVRAM_GetAllLIDNameLength_r(int handle, int* len);
VELK_API VELK_RESULT SP_VELK_NVRAM_GetAllLIDName(char* buf, int buf_len, int* NofLID)
    VELK_ON_HANDLE(0);
VELK_API VELK_RESULT SP_VELK_NVRAM_GetAllLIDName_r(int handle, char* buf, int buf_len, int* NofLID);

// --- The struct of a LID's records. All give VELK_INVALID_LID for a LID of plain bytes.

VELK_API VELK_RESULT SP_VELK_NVRAM_GetRecStructNameLength(const char* LID, int* len)
    VELK_ON_HANDLE(0);
VELK_API VELK_RESULT SP_VELK_NVRAM_GetRecStructNameLength_r(int handle, const char* LID, int* len);
VELK_API VELK_RESULT SP_VELK_NVRAM_GetRecStructName(const char* LID, char* buf, int buf_len)
    VELK_ON_HANDLE(0);
VELK_API VELK_RESULT SP_VELK_NVRAM_GetRecStructName_r(int handle, const char* LID, char* buf,
                                                      int buf_len);
VELK_API VELK_RESULT SP_VELK_NVRAM_GetAllRecFieldNameLength(const char* LID, int* len)
    VELK_ON_HANDLE(0);
VELK_API VELK_RESULT SP_VELK_NVRAM_GetAllRecFieldNameLength_r(int handle, const char* LID,
                                                              int* len);
// The list of its members, in their order.
VELK_API VELK_RESULT SP_VELK_NVRAM_GetAllRecFieldName(const char* LID, char* buf, int buf_len,
                                                      int* NofField) VELK_ON_HANDLE(0);
VELK_API VELK_RESULT SP_VELK_NVRAM_GetAllRecFieldName_r(int handle, const char* LID, char* buf,
                                                        int buf_len, int* NofField);
VELK_API VELK_RESULT SP_VELK_NVRAM_CheckFieldNameExist(const char* LID, const char* field,
                                                       bool* exist) VELK_ON_HANDLE(0);
VELK_API VELK_RESULT SP_VELK_NVRAM_CheckFieldNameExist_r(int handle, const char* LID,
                                                         const char* field, bool* exist);

// --- Values in a record that the caller holds

VELK_API VELK_RESULT SP_VELK_NVRAM_SetRecFieldValue(const char* LID, const char* field, char* buf,
                                                    int buf_len, const void* value, int value_len);
VELK_API VELK_RESULT SP_VELK_NVRAM_SetRecFieldValue_r(int handle, const char* LID,
                                                      const char* field, char* buf, int buf_len,
                                                      const void* value, int value_len);
VELK_API VELK_RESULT SP_VELK_NVRAM_GetRecFieldValue(const char* LID, const char* field,
                                                    const char* buf, int buf_len, void* value,
                                                    int value_len);
VELK_API VELK_RESULT SP_VELK_NVRAM_GetRecFieldValue_r(int handle, const char* LID,
                                                      const char* field, const char* buf,
                                                      int buf_len, void* value, int value_len);
VELK_API VELK_RESULT SP_VELK_NVRAM_SetRecFieldBitValue(const char* LID, const char* field,
                                                       const char* bitname, char* buf, int buf_len,
                                                       int bitvalue);
VELK_API VELK_RESULT SP_VELK_NVRAM_SetRecFieldBitValue_r(int handle, const char* LID,
                                                         const char* field, const char* bitname,
                                                         char* buf, int buf_len, int bitvalue);
VELK_API VELK_RESULT SP_VELK_NVRAM_GetRecFieldBitValue(const char* LID, const char* field,
                                                       const char* bitname, const char* buf,
                                                       int buf_len, int* bitvalue);
VELK_API VELK_RESULT SP_VELK_NVRAM_GetRecFieldBitValue_r(int handle, const char* LID,
                                                         const char* field, const char* bitname,
                                                         const char* buf, int buf_len,
                                                         int* bitvalue);

#endif
