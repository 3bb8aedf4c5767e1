// The database that describes the modem's non-volatile memory (NVRAM).
//
// NVRAM holds records. A logical id (LID) such as "NVRAM_EF_L1_AGCPATHLOSS_LID" names either a row
// of records that a struct lays out, or one record of plain bytes. A field is a path in that
// struct, as in "rx[2].level".
//
// Once a database is loaded, the queries here ask that of the modem in operation and never the
// target. They take any handle from 0 to 31, also one that nobody occupies, and may run while
// another thread loads a new database. Without one they give VELK_NVRAM_DB_NOT_LOADED, and
// VELK_INVALID_LID for a LID that it lacks. The forms without a handle use the default handle, or
// the one that VELK_ON_HANDLE names.
//
// A length of a text counts its zero byte. A list is such texts, one behind the other; what doesn't
// fit into a buffer is cut, with VELK_BUFFER_SIZE_MISMATCH and the count of the whole ones.
#ifndef VELK_NVRAM_DATABASE_H
#define VELK_NVRAM_DATABASE_H

#include "velk/plain_forms.h"
#include "velk/types.h"

// --- Loading

// Each handle has databases of its own. They stay loaded when it is disconnected or given back. So
// a connect to a phone of other software ends with VELK_NVRAM_DB_INCONSISTENT until that phone's
// own is loaded.

// Loads the database, a container or XML, for the first software of the first modem. `database`, if
// given, learns the number that NvramTree_New takes. VELK_FILE_ERROR without the file, VELK_FAILED
// when it is no database; the modem then has none.
//
// With a connection it also fetches the key that a target with NVRAM security wants
// (VELK_NVRAM_KEY_LENGTH_CALLBACK_FAILED to VELK_NVRAM_DB_KEY_TOO_LONG), and compares database and
// target (VELK_NVRAM_DB_INCONSISTENT, also when the target didn't answer or the call was
// cancelled). After these failures the database stays loaded.
VELK_API VELK_RESULT VELK_NVRAM_Init(const char* path, uintptr_t* database);
VELK_API VELK_RESULT VELK_NVRAM_Init_r(int handle, const char* path, uintptr_t* database);
VELK_API VELK_RESULT VELK_NVRAM_Init_rW(int handle, const wchar_t* path, uintptr_t* database);
// A connected target on which two modems talk at once gets the second path for its second modem;
// the forms above let both use one database. Before the connection all of these load the first
// one's alone, and VELK_NVRAM_Init_Ex the second one's.
VELK_API VELK_RESULT VELK_NVRAM_Init_2(const char* db1_path, const char* db2_path,
                                       uintptr_t* database);
VELK_API VELK_RESULT VELK_NVRAM_Init_2_r(int handle, const char* db1_path, const char* db2_path,
                                         uintptr_t* database);
VELK_API VELK_RESULT VELK_NVRAM_Init_2_rW(int handle, const wchar_t* db1_path,
                                          const wchar_t* db2_path, uintptr_t* database);
// For one of the target's modems; before a connection, for modem 0 or 1.
VELK_API VELK_RESULT VELK_NVRAM_Init_Ex(unsigned md_index, const char* path, uintptr_t* database);
VELK_API VELK_RESULT VELK_NVRAM_Init_Ex_r(int handle, unsigned md_index, const char* path,
                                          uintptr_t* database);
VELK_API VELK_RESULT VELK_NVRAM_Init_Ex_rW(int handle, unsigned md_index, const wchar_t* path,
                                           uintptr_t* database);
// For one software of a modem; both indices run from 0 to 8. Modem 2 holds the database of a
// software change, which is never compared with the target. VELK_NVRAM_DB_VERSION_UNSUPPORTED when
// the file's form is too new.
VELK_API VELK_RESULT VELK_NVRAM_Init_Ex_Mdtype(unsigned md_index, unsigned mdtype_index,
                                               const char* path, uintptr_t* database);
VELK_API VELK_RESULT VELK_NVRAM_Init_Ex_Mdtype_r(int handle, unsigned md_index,
                                                 unsigned mdtype_index, const char* path,
                                                 uintptr_t* database);
VELK_API VELK_RESULT VELK_NVRAM_Init_Ex_Mdtype_rW(int handle, unsigned md_index,
                                                  unsigned mdtype_index, const wchar_t* path,
                                                  uintptr_t* database);
VELK_API VELK_RESULT VELK_NVRAM_Init_Md_Mdtype_r(int handle, unsigned md_index,
                                                 unsigned mdtype_index, const char* path,
                                                 uintptr_t* database);
VELK_API VELK_RESULT VELK_NVRAM_Init_Md_Mdtype_rW(int handle, unsigned md_index,
                                                  unsigned mdtype_index, const wchar_t* path,
                                                  uintptr_t* database);

// A tool that keeps key or database elsewhere tells the length, then fills a buffer of that length.
// Both return 0 on success.
typedef int (*VELK_NVRAM_GetLengthCallback)(unsigned* length, void* argument);
typedef int (*VELK_NVRAM_GetContentCallback)(char* buffer, unsigned length, void* argument);
// For the whole process. While a pair is set, it takes the place of the database's key, or of every
// path of a modem's database. Null removes a pair.
VELK_API VELK_RESULT VELK_NVRAM_SetCallback(
    VELK_NVRAM_GetLengthCallback get_key_length, void* get_key_length_argument,
    VELK_NVRAM_GetContentCallback get_key, void* get_key_argument,
    VELK_NVRAM_GetLengthCallback get_database_length, void* get_database_length_argument,
    VELK_NVRAM_GetContentCallback get_database, void* get_database_argument);

// --- What the database says of itself

// The software that it was made for, that build's flavor, and its signature; empty when it doesn't
// tell. 256 bytes always do. A buffer that is too small is left alone.
VELK_API VELK_RESULT VELK_NVRAM_GetDBSWVersion(char* buf, int buf_len);
VELK_API VELK_RESULT VELK_NVRAM_GetDBSWVersion_r(int handle, char* buf, int buf_len);
VELK_API VELK_RESULT VELK_NVRAM_GetDBFlavor_r(int handle, char* buf, int buf_len);
VELK_API VELK_RESULT VELK_NVRAM_GetDBSignature_r(int handle, char* buf, int buf_len);
// Asks the target: VELK_NVRAM_DB_INCONSISTENT when it runs another software, or doesn't tell. No
// database is no mistake.
VELK_API VELK_RESULT VELK_NVRAM_CheckDbVersion(unsigned md_index, unsigned mdtype_index);
VELK_API VELK_RESULT VELK_NVRAM_CheckDbVersion_r(int handle, unsigned md_index,
                                                 unsigned mdtype_index);
// Writes a file that the database holds under a name. VELK_INTERNAL_DB_ERROR when it has no such
// file, or that can't be written.
VELK_API VELK_RESULT VELK_NVRAM_GetFilebyEnum_r(int handle, const char* file_path,
                                                const char* name);
VELK_API VELK_RESULT VELK_NVRAM_GetFilebyEnum_rW(int handle, const wchar_t* file_path,
                                                 const char* name);

// --- Logical ids

VELK_API VELK_RESULT VELK_NVRAM_QueryIsLIDExist(const char* LID);
VELK_API VELK_RESULT VELK_NVRAM_QueryIsLIDExist_r(int handle, const char* LID);
// How many records a LID has, and the bytes of each.
VELK_API VELK_RESULT VELK_NVRAM_GetRecNum(const char* LID, int* num);
VELK_API VELK_RESULT VELK_NVRAM_GetRecNum_r(int handle, const char* LID, int* num);
VELK_API VELK_RESULT VELK_NVRAM_GetRecLen(const char* LID, int* len);
VELK_API VELK_RESULT VELK_NVRAM_GetRecLen_r(int handle, const char* LID, int* len);

// The number by which the target knows the LID; VELK_FAILED for an unknown one.
VELK_API VELK_RESULT VELK_NVRAM_GetLIDEnumbyName(const char* LID, unsigned* LID_enum)
    VELK_ON_HANDLE(0);
VELK_API VELK_RESULT VELK_NVRAM_GetLIDEnumbyName_r(int handle, const char* LID, unsigned* LID_enum);
// VELK_INVALID_LID also without a database.
VELK_API VELK_RESULT VELK_NVRAM_GetLIDVersion(const char* LID, uint16_t* ver) VELK_ON_HANDLE(0);
VELK_API VELK_RESULT VELK_NVRAM_GetLIDVersion_r(int handle, const char* LID, uint16_t* ver);
// The list of all LIDs, sorted by the bytes of their names.
VELK_API VELK_RESULT VELK_NVRAM_GetAllLIDNameLength(int* len) VELK_ON_HANDLE(0);
VELK_API VELK_RESULT VELK_NVRAM_GetAllLIDNameLength_r(int handle, int* len);
VELK_API VELK_RESULT VELK_NVRAM_GetAllLIDName(char* buf, int buf_len, int* NofLID)
    VELK_ON_HANDLE(0);
VELK_API VELK_RESULT VELK_NVRAM_GetAllLIDName_r(int handle, char* buf, int buf_len, int* NofLID);

// --- The struct of a LID's records. VELK_INVALID_LID also for a LID of plain bytes.

// The struct's name. A LID of plain bytes has the length 0.
VELK_API VELK_RESULT VELK_NVRAM_GetRecStructNameLength(const char* LID, int* len) VELK_ON_HANDLE(0);
VELK_API VELK_RESULT VELK_NVRAM_GetRecStructNameLength_r(int handle, const char* LID, int* len);
VELK_API VELK_RESULT VELK_NVRAM_GetRecStructName(const char* LID, char* buf, int buf_len)
    VELK_ON_HANDLE(0);
VELK_API VELK_RESULT VELK_NVRAM_GetRecStructName_r(int handle, const char* LID, char* buf,
                                                   int buf_len);
// The length of the list of its members.
VELK_API VELK_RESULT VELK_NVRAM_GetAllRecFieldNameLength(const char* LID, int* len)
    VELK_ON_HANDLE(0);
VELK_API VELK_RESULT VELK_NVRAM_GetAllRecFieldNameLength_r(int handle, const char* LID, int* len);
// Reserved: always VELK_NOT_IMPLEMENTED. VELK_NVRAM_GetAllFieldNameName gives that list.
VELK_API VELK_RESULT VELK_NVRAM_GetAllRecFieldName(const char* LID, char* buf, int buf_len,
                                                   int* NofField) VELK_ON_HANDLE(0);
VELK_API VELK_RESULT VELK_NVRAM_GetAllRecFieldName_r(int handle, const char* LID, char* buf,
                                                     int buf_len, int* NofField);

VELK_API VELK_RESULT VELK_NVRAM_CheckFieldNameExist(const char* LID, const char* field,
                                                    bool* exist);
VELK_API VELK_RESULT VELK_NVRAM_CheckFieldNameExist_r(int handle, const char* LID,
                                                      const char* field, bool* exist);
// In bytes. VELK_NVRAM_FIELD_OFFSET_NOT_FOUND without the field, also in a LID of plain bytes.
VELK_API VELK_RESULT VELK_NVRAM_QueryRecField(const char* LID, const char* field, unsigned* size,
                                              unsigned* offset);
VELK_API VELK_RESULT VELK_NVRAM_QueryRecField_r(int handle, const char* LID, const char* field,
                                                unsigned* size, unsigned* offset);

// --- Any struct of the database. VELK_INTERNAL_DB_ERROR when it lacks the struct or the field,
// unless another result is named.

// VELK_MISC_FIELD_SIZE_FAILED without the struct.
VELK_API VELK_RESULT VELK_NVRAM_GetStructSize(const char* struct_name, int* size);
VELK_API VELK_RESULT VELK_NVRAM_GetStructSize_r(int handle, const char* struct_name, int* size);
// The list of its members, in their order.
VELK_API VELK_RESULT VELK_NVRAM_GetAllFieldNameLength(const char* struct_name, int* len);
VELK_API VELK_RESULT VELK_NVRAM_GetAllFieldNameLength_r(int handle, const char* struct_name,
                                                        int* len);
VELK_API VELK_RESULT VELK_NVRAM_GetAllFieldNameName(const char* struct_name, char* buf, int buf_len,
                                                    int* NofField);
VELK_API VELK_RESULT VELK_NVRAM_GetAllFieldNameName_r(int handle, const char* struct_name,
                                                      char* buf, int buf_len, int* NofField);
// VELK_NVRAM_FIELD_OFFSET_NOT_FOUND without the field.
VELK_API VELK_RESULT VELK_NVRAM_QueryField(const char* struct_name, const char* field,
                                           unsigned* size, unsigned* offset);
VELK_API VELK_RESULT VELK_NVRAM_QueryField_r(int handle, const char* struct_name, const char* field,
                                             unsigned* size, unsigned* offset);
// VELK_SUCCESS when the field is a struct or an array of them, VELK_FAILED when it is none.
VELK_API VELK_RESULT VELK_NVRAM_QueryIsFieldStruct(const char* struct_name, const char* field);
VELK_API VELK_RESULT VELK_NVRAM_QueryIsFieldStruct_r(int handle, const char* struct_name,
                                                     const char* field);
// "UCHAR", "INT" and the like, or the name of a struct, union, enum or typedef. A buffer that is
// too small is left alone.
VELK_API VELK_RESULT VELK_NVRAM_GetFieldTypeNameLength(const char* struct_name, const char* field,
                                                       int* len);
VELK_API VELK_RESULT VELK_NVRAM_GetFieldTypeNameLength_r(int handle, const char* struct_name,
                                                         const char* field, int* len);
VELK_API VELK_RESULT VELK_NVRAM_GetFieldTypeName(const char* struct_name, const char* field,
                                                 int buf_len, char* buf);
VELK_API VELK_RESULT VELK_NVRAM_GetFieldTypeName_r(int handle, const char* struct_name,
                                                   const char* field, int buf_len, char* buf);
// How many indices the field takes; 0 when it is no array. VELK_FAILED without the field.
VELK_API VELK_RESULT VELK_NVRAM_GetFieldDimension(const char* struct_name, const char* field,
                                                  int* dim);
VELK_API VELK_RESULT VELK_NVRAM_GetFieldDimension_r(int handle, const char* struct_name,
                                                    const char* field, int* dim);
// Reserved: always VELK_NOT_IMPLEMENTED.
VELK_API VELK_RESULT VELK_NVRAM_GetFieldDimensionDefinition(const char* struct_name,
                                                            const char* field, int* dim,
                                                            int* extents);
VELK_API VELK_RESULT VELK_NVRAM_GetFieldDimensionDefinition_r(int handle, const char* struct_name,
                                                              const char* field, int* dim,
                                                              int* extents);

// --- Values in a record that the caller holds in `buf`. VELK_FAILED for a LID of plain bytes,
// VELK_INTERNAL_DB_ERROR when the field doesn't exist, is a struct or union or lies beyond
// `buf_len`. Only a write takes one that isn't longer than the value. One that fails changes
// nothing.

// The value is a number of 1, 2 or 4 bytes. The narrower side gets its low bytes; a wider field is
// filled up with zeros, a wider value by the field's sign.
VELK_API VELK_RESULT VELK_NVRAM_SetRecFieldValue(const char* LID, const char* field, char* buf,
                                                 int buf_len, const void* value, int value_len)
    VELK_ON_HANDLE(0);
VELK_API VELK_RESULT VELK_NVRAM_SetRecFieldValue_r(int handle, const char* LID, const char* field,
                                                   char* buf, int buf_len, const void* value,
                                                   int value_len);
VELK_API VELK_RESULT VELK_NVRAM_GetRecFieldValue(const char* LID, const char* field,
                                                 const char* buf, int buf_len, void* value,
                                                 int value_len) VELK_ON_HANDLE(0);
VELK_API VELK_RESULT VELK_NVRAM_GetRecFieldValue_r(int handle, const char* LID, const char* field,
                                                   const char* buf, int buf_len, void* value,
                                                   int value_len);

// Named bits of a field of 1, 2 or 4 bytes. A value that the database doesn't list for them, if it
// lists any, gives VELK_INTERNAL_DB_ERROR; one that needs more bits VELK_FAILED. Of a negative one
// the low bits are stored, and they are read without a sign.
VELK_API VELK_RESULT VELK_NVRAM_SetRecFieldBitValue(const char* LID, const char* field,
                                                    const char* bitname, char* buf, int buf_len,
                                                    int bitvalue);
VELK_API VELK_RESULT VELK_NVRAM_SetRecFieldBitValue_r(int handle, const char* LID,
                                                      const char* field, const char* bitname,
                                                      char* buf, int buf_len, int bitvalue);
VELK_API VELK_RESULT VELK_NVRAM_GetRecFieldBitValue(const char* LID, const char* field,
                                                    const char* bitname, const char* buf,
                                                    int buf_len, int* bitvalue);
VELK_API VELK_RESULT VELK_NVRAM_GetRecFieldBitValue_r(int handle, const char* LID,
                                                      const char* field, const char* bitname,
                                                      const char* buf, int buf_len, int* bitvalue);

#endif
