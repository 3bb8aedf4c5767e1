// The application processor's NVRAM in a change of its software (SWC). velk/nvram_change.h tells
// the arguments and results; only what differs stands here.
#ifndef SP_VELK_NVRAM_CHANGE_H
#define SP_VELK_NVRAM_CHANGE_H

#include "velk/nvram_types.h"
#include "velk/plain_forms.h"

// --- With a handle: the application processor

// A handle keeps one import for both processors.
VELK_API VELK_RESULT SP_VELK_NVRAM_SWC_ImportData_r(int handle, const LID_Info* p_ArrayOfLID,
                                                    int NumOfLID, int FirstSystemRecordSize);
// Compares with the database that this handle loaded. The result outlasts a disconnect.
VELK_API VELK_RESULT SP_VELK_NVRAM_SWC_Database_Compare_r(int handle, const char* db_path,
                                                          int* p_NumOfNewAddLID,
                                                          int* p_NumOfModifiedLID,
                                                          int* p_NumOfDeletedLID);
VELK_API VELK_RESULT SP_VELK_NVRAM_SWC_Database_Compare_rW(int handle, const wchar_t* db_path,
                                                           int* p_NumOfNewAddLID,
                                                           int* p_NumOfModifiedLID,
                                                           int* p_NumOfDeletedLID);
VELK_API VELK_RESULT SP_VELK_NVRAM_SWC_Get_Database_Compare_Result_r(
    int handle, LID_Info* p_NewAddLID, int NumOfNewAddLID, LID_Info* p_ModifiedLID,
    int NumOfModifiedLID, LID_Info* p_DeletedLID, int NumOfDeletedLID);
VELK_API VELK_RESULT SP_VELK_NVRAM_SWC_Check_FAT_FreeSpace_r(int handle,
                                                             VELK_NVRAM_DiskInfoCallback callback,
                                                             int16_t* token, void* usrData);

// This processor keeps no change list and has no forced upgrade: these do nothing, and always give
// VELK_SUCCESS.
VELK_API VELK_RESULT SP_VELK_NVRAM_SWC_RetrieveChangeList_r(int handle);
VELK_API VELK_RESULT SP_VELK_NVRAM_SWC_UpdateChangeList_r(int handle);
VELK_API VELK_RESULT SP_VELK_NVRAM_SWC_Enable_ForceUpgrade_r(int handle);
VELK_API VELK_RESULT SP_VELK_NVRAM_SWC_Disable_ForceUpgrade_r(int handle);
// So these find no list, and give VELK_FAILED.
VELK_API VELK_RESULT SP_VELK_NVRAM_SWC_GetAllChangedLIDCount_r(int handle, int* NofLID);
VELK_API VELK_RESULT SP_VELK_NVRAM_SWC_GetAllChangedLIDName_r(int handle, LID_Info* p_ArrayOfLID,
                                                              int NofLID);
VELK_API VELK_RESULT SP_VELK_NVRAM_SWC_QueryIfLIDChanged_r(int handle, const char* LID,
                                                           LID_STATUS* result);

// --- Without a handle. Beware: these work with the MODEM of the default handle, as the
// VELK_NVRAM_SWC_ functions of their names do.

VELK_API VELK_RESULT SP_VELK_NVRAM_SWC_ImportData(const LID_Info* p_ArrayOfLID, int NumOfLID,
                                                  int FirstSystemRecordSize) VELK_HAND_WRITTEN;
VELK_API VELK_RESULT SP_VELK_NVRAM_SWC_Database_Compare(const char* db_path, int* p_NumOfNewAddLID,
                                                        int* p_NumOfModifiedLID,
                                                        int* p_NumOfDeletedLID) VELK_HAND_WRITTEN;
VELK_API VELK_RESULT SP_VELK_NVRAM_SWC_Get_Database_Compare_Result(
    LID_Info* p_NewAddLID, int NumOfNewAddLID, LID_Info* p_ModifiedLID, int NumOfModifiedLID,
    LID_Info* p_DeletedLID, int NumOfDeletedLID) VELK_HAND_WRITTEN;
VELK_API VELK_RESULT SP_VELK_NVRAM_SWC_Check_FAT_FreeSpace(VELK_NVRAM_DiskInfoCallback callback,
                                                           int16_t* token,
                                                           void* usrData) VELK_HAND_WRITTEN;
VELK_API VELK_RESULT SP_VELK_NVRAM_SWC_GetAllChangedLIDCount(int* NofLID) VELK_HAND_WRITTEN;
VELK_API VELK_RESULT SP_VELK_NVRAM_SWC_GetAllChangedLIDName(LID_Info* p_ArrayOfLID,
                                                            int NofLID) VELK_HAND_WRITTEN;
VELK_API VELK_RESULT SP_VELK_NVRAM_SWC_QueryIfLIDChanged(const char* LID,
                                                         LID_STATUS* result) VELK_HAND_WRITTEN;
VELK_API VELK_RESULT SP_VELK_NVRAM_SWC_RetrieveChangeList(void) VELK_HAND_WRITTEN;
VELK_API VELK_RESULT SP_VELK_NVRAM_SWC_UpdateChangeList(void) VELK_HAND_WRITTEN;
VELK_API VELK_RESULT SP_VELK_NVRAM_SWC_Enable_ForceUpgrade(void) VELK_HAND_WRITTEN;
VELK_API VELK_RESULT SP_VELK_NVRAM_SWC_Disable_ForceUpgrade(void) VELK_HAND_WRITTEN;

#endif
