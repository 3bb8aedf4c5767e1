// Carrying the modem's NVRAM over a change of its software (SWC).
//
// Before the change a tool compares the new software's database with the loaded one, and asks
// whether there is room. The new software replaces the records of changed logical ids (LIDs) with
// defaults and lists them in a file. The tool fetches that list, writes those records again, and
// hands the rest of the list back. A disconnect forgets comparison, imported data and list; the
// next connect also forgets the list, on an open port too. A cable that is pulled while the list is
// handed back loses the target's, too: keep the names until that has succeeded. An empty file may
// stay, and each fetch gives VELK_FAILED until "Z:\@USER\SWCHANGE" is deleted.
#ifndef VELK_NVRAM_CHANGE_H
#define VELK_NVRAM_CHANGE_H

#include "velk/nvram_types.h"
#include "velk/types.h"

// --- Before the change

// For the comparisons to come: the LIDs that the target keeps in two copies, in place of those that
// the database marks, and the bytes of its first system record (512 unless above 0). The array
// isn't copied, and only its names are read.
VELK_API VELK_RESULT VELK_NVRAM_SWC_ImportData(const LID_Info* p_ArrayOfLID, int NumOfLID,
                                               int FirstSystemRecordSize);
VELK_API VELK_RESULT VELK_NVRAM_SWC_ImportData_r(int handle, const LID_Info* p_ArrayOfLID,
                                                 int NumOfLID, int FirstSystemRecordSize);

// Loads the new database as VELK_NVRAM_Init_Ex_Mdtype does for modem 2, compares it with that of
// the first modem, and works out the size of its files. Each count may be null.
// VELK_NVRAM_DB_NOT_LOADED without the old database, VELK_INTERNAL_DB_ERROR when the new one lacks
// the struct of a LID. After a failed load the last comparison still holds.
VELK_API VELK_RESULT VELK_NVRAM_SWC_Database_Compare(const char* db_path, int* p_NumOfNewAddLID,
                                                     int* p_NumOfModifiedLID,
                                                     int* p_NumOfDeletedLID);
VELK_API VELK_RESULT VELK_NVRAM_SWC_Database_Compare_r(int handle, const char* db_path,
                                                       int* p_NumOfNewAddLID,
                                                       int* p_NumOfModifiedLID,
                                                       int* p_NumOfDeletedLID);
VELK_API VELK_RESULT VELK_NVRAM_SWC_Database_Compare_rW(int handle, const wchar_t* db_path,
                                                        int* p_NumOfNewAddLID,
                                                        int* p_NumOfModifiedLID,
                                                        int* p_NumOfDeletedLID);
// The LIDs that are new, have another version, or are gone, by their names. Each array may be null;
// the first that is too small ends the call with VELK_BUFFER_SIZE_MISMATCH.
VELK_API VELK_RESULT VELK_NVRAM_SWC_Get_Database_Compare_Result(
    LID_Info* p_NewAddLID, int NumOfNewAddLID, LID_Info* p_ModifiedLID, int NumOfModifiedLID,
    LID_Info* p_DeletedLID, int NumOfDeletedLID);
VELK_API VELK_RESULT VELK_NVRAM_SWC_Get_Database_Compare_Result_r(
    int handle, LID_Info* p_NewAddLID, int NumOfNewAddLID, LID_Info* p_ModifiedLID,
    int NumOfModifiedLID, LID_Info* p_DeletedLID, int NumOfDeletedLID);

// After a comparison: asks whether the new files will fit. The callback gets the answer on a thread
// of the handle. The token may be null.
VELK_API VELK_RESULT VELK_NVRAM_SWC_Check_FAT_FreeSpace(VELK_NVRAM_DiskInfoCallback callback,
                                                        int16_t* token, void* usrData);
VELK_API VELK_RESULT VELK_NVRAM_SWC_Check_FAT_FreeSpace_r(int handle,
                                                          VELK_NVRAM_DiskInfoCallback callback,
                                                          int16_t* token, void* usrData);

// Write and delete the file that makes the target upgrade its NVRAM in any case. VELK_FILE_ERROR
// when that fails; a file that is missing counts as deleted. After a cancelled call it may be
// there.
VELK_API VELK_RESULT VELK_NVRAM_SWC_Enable_ForceUpgrade(void);
VELK_API VELK_RESULT VELK_NVRAM_SWC_Enable_ForceUpgrade_r(int handle);
VELK_API VELK_RESULT VELK_NVRAM_SWC_Disable_ForceUpgrade(void);
VELK_API VELK_RESULT VELK_NVRAM_SWC_Disable_ForceUpgrade_r(int handle);

// --- After the change

// Fetches the target's list; one that is missing is empty. Without a connection it does nothing.
// VELK_FILE_ERROR when the file can't be read or the target doesn't answer, VELK_FAILED or
// VELK_INTERNAL_DB_ERROR when it is damaged; the handle's list is then as it was. Another modem of
// the target has a list of its own.
VELK_API VELK_RESULT VELK_NVRAM_SWC_RetrieveChangeList(void);
VELK_API VELK_RESULT VELK_NVRAM_SWC_RetrieveChangeList_r(int handle);

// The rest gives VELK_FAILED until a list was fetched. A write that the target confirms with status
// 0 takes its LID off the handle's list.
VELK_API VELK_RESULT VELK_NVRAM_SWC_GetAllChangedLIDCount(int* NofLID);
VELK_API VELK_RESULT VELK_NVRAM_SWC_GetAllChangedLIDCount_r(int handle, int* NofLID);
// In the order of their numbers; one that the database lacks is "UNKNOWN". VELK_INVALID_ARGUMENTS
// when the array is too small.
VELK_API VELK_RESULT VELK_NVRAM_SWC_GetAllChangedLIDName(LID_Info* p_ArrayOfLID, int NofLID);
VELK_API VELK_RESULT VELK_NVRAM_SWC_GetAllChangedLIDName_r(int handle, LID_Info* p_ArrayOfLID,
                                                           int NofLID);
VELK_API VELK_RESULT VELK_NVRAM_SWC_QueryIfLIDChanged(const char* LID, LID_STATUS* result);
VELK_API VELK_RESULT VELK_NVRAM_SWC_QueryIfLIDChanged_r(int handle, const char* LID,
                                                        LID_STATUS* result);
// Writes the handle's list to the target. VELK_FILE_ERROR when that fails.
VELK_API VELK_RESULT VELK_NVRAM_SWC_UpdateChangeList(void);
VELK_API VELK_RESULT VELK_NVRAM_SWC_UpdateChangeList_r(int handle);

#endif
