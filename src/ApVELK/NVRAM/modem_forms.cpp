// Functions of this API that take no handle, and work with the modem, unlike their twins.
#include "sp_velk/nvram.h"
#include "sp_velk/nvram_change.h"
#include "velk/nvram.h"
#include "velk/nvram_change.h"

VELK_RESULT SP_VELK_NVRAM_ResetToFactoryDefault(unsigned ms_timeout) {
  return VELK_NVRAM_ResetToFactoryDefault(ms_timeout);
}

VELK_RESULT SP_VELK_NVRAM_SWC_ImportData(const LID_Info* p_ArrayOfLID, int NumOfLID,
                                         int FirstSystemRecordSize) {
  return VELK_NVRAM_SWC_ImportData(p_ArrayOfLID, NumOfLID, FirstSystemRecordSize);
}

VELK_RESULT SP_VELK_NVRAM_SWC_Database_Compare(const char* db_path, int* p_NumOfNewAddLID,
                                               int* p_NumOfModifiedLID, int* p_NumOfDeletedLID) {
  return VELK_NVRAM_SWC_Database_Compare(db_path, p_NumOfNewAddLID, p_NumOfModifiedLID,
                                         p_NumOfDeletedLID);
}

VELK_RESULT SP_VELK_NVRAM_SWC_Get_Database_Compare_Result(LID_Info* p_NewAddLID, int NumOfNewAddLID,
                                                          LID_Info* p_ModifiedLID,
                                                          int NumOfModifiedLID,
                                                          LID_Info* p_DeletedLID,
                                                          int NumOfDeletedLID) {
  return VELK_NVRAM_SWC_Get_Database_Compare_Result(
      p_NewAddLID, NumOfNewAddLID, p_ModifiedLID, NumOfModifiedLID, p_DeletedLID, NumOfDeletedLID);
}

VELK_RESULT SP_VELK_NVRAM_SWC_Check_FAT_FreeSpace(VELK_NVRAM_DiskInfoCallback callback,
                                                  int16_t* token, void* usrData) {
  return VELK_NVRAM_SWC_Check_FAT_FreeSpace(callback, token, usrData);
}

VELK_RESULT SP_VELK_NVRAM_SWC_GetAllChangedLIDCount(int* NofLID) {
  return VELK_NVRAM_SWC_GetAllChangedLIDCount(NofLID);
}

VELK_RESULT SP_VELK_NVRAM_SWC_GetAllChangedLIDName(LID_Info* p_ArrayOfLID, int NofLID) {
  return VELK_NVRAM_SWC_GetAllChangedLIDName(p_ArrayOfLID, NofLID);
}

VELK_RESULT SP_VELK_NVRAM_SWC_QueryIfLIDChanged(const char* LID, LID_STATUS* result) {
  return VELK_NVRAM_SWC_QueryIfLIDChanged(LID, result);
}

VELK_RESULT SP_VELK_NVRAM_SWC_RetrieveChangeList() { return VELK_NVRAM_SWC_RetrieveChangeList(); }

VELK_RESULT SP_VELK_NVRAM_SWC_UpdateChangeList() { return VELK_NVRAM_SWC_UpdateChangeList(); }

VELK_RESULT SP_VELK_NVRAM_SWC_Enable_ForceUpgrade() { return VELK_NVRAM_SWC_Enable_ForceUpgrade(); }

VELK_RESULT SP_VELK_NVRAM_SWC_Disable_ForceUpgrade() {
  return VELK_NVRAM_SWC_Disable_ForceUpgrade();
}
