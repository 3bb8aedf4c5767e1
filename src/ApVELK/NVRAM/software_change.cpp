// The application processor's NVRAM in a change of its software.
#include "ModemVELK/NVRAM/software_change.h"

#include "ApVELK/NVRAM/ap_nvram.h"
#include "ApVELK/workflow.h"
#include "CommonUtility/Portable/text.h"
#include "sp_velk/nvram_change.h"

namespace {

constexpr Message kDiskInfo =
    ApMessage(ap_id::FT_NVRAM_GET_DISK_INFO_REQ, ap_id::FT_NVRAM_GET_DISK_INFO_CNF);

VELK_RESULT Compare(const CVELKFunLogSentry& call, const std::string& path,
                    const ComparedCounts& counts) {
  if (call.handle() == nullptr) return VELK_INVALID_HANDLE;
  return call.Run([&] {
    VELK_HANDLE& handle = *call.handle();
    const NvramDatabase old_one(handle, call.function(), kOwnApNvram);
    if (const VELK_RESULT result = old_one.CheckLoaded()) return result;
    CVelkDbParser::Pointer loaded;
    if (const VELK_RESULT result = Load_NVRAM_Database_Ex(handle.trace(), path, &loaded)) {
      return result;
    }
    const NvramDatabase new_one(handle, call.function(), "g_apMainNvramDbParser2", loaded);
    return CompareDatabases(NvramSide::kAp, old_one, new_one, path, counts);
  });
}

}  // namespace

VELK_RESULT SP_VELK_NVRAM_SWC_ImportData_r(int handle, const LID_Info* p_ArrayOfLID, int NumOfLID,
                                           int FirstSystemRecordSize) {
  return ImportData({handle, __func__}, p_ArrayOfLID, NumOfLID, FirstSystemRecordSize);
}

VELK_RESULT SP_VELK_NVRAM_SWC_Database_Compare_r(int handle, const char* db_path,
                                                 int* p_NumOfNewAddLID, int* p_NumOfModifiedLID,
                                                 int* p_NumOfDeletedLID) {
  return Compare({handle, __func__}, db_path != nullptr ? db_path : "",
                 {p_NumOfNewAddLID, p_NumOfModifiedLID, p_NumOfDeletedLID});
}

VELK_RESULT SP_VELK_NVRAM_SWC_Database_Compare_rW(int handle, const wchar_t* db_path,
                                                  int* p_NumOfNewAddLID, int* p_NumOfModifiedLID,
                                                  int* p_NumOfDeletedLID) {
  return Compare({handle, __func__}, PortableWideToAnsi(db_path),
                 {p_NumOfNewAddLID, p_NumOfModifiedLID, p_NumOfDeletedLID});
}

VELK_RESULT SP_VELK_NVRAM_SWC_Get_Database_Compare_Result_r(
    int handle, LID_Info* p_NewAddLID, int NumOfNewAddLID, LID_Info* p_ModifiedLID,
    int NumOfModifiedLID, LID_Info* p_DeletedLID, int NumOfDeletedLID) {
  return GetCompareResult({handle, __func__}, NvramSide::kAp, {p_NewAddLID, NumOfNewAddLID},
                          {p_ModifiedLID, NumOfModifiedLID}, {p_DeletedLID, NumOfDeletedLID});
}

VELK_RESULT SP_VELK_NVRAM_SWC_Check_FAT_FreeSpace_r(int handle,
                                                    VELK_NVRAM_DiskInfoCallback callback,
                                                    int16_t* token, void* usrData) {
  return CheckFreeSpace({handle, __func__}, NvramSide::kAp, kDiskInfo, callback, token, usrData);
}

VELK_RESULT SP_VELK_NVRAM_SWC_GetAllChangedLIDCount_r(int handle, int* NofLID) {
  return GetAllChangedLIDCount({handle, __func__}, NvramSide::kAp, NofLID);
}

VELK_RESULT SP_VELK_NVRAM_SWC_GetAllChangedLIDName_r(int handle, LID_Info* p_ArrayOfLID,
                                                     int NofLID) {
  return GetAllChangedLIDName({handle, __func__}, NvramSide::kAp, p_ArrayOfLID, NofLID);
}

VELK_RESULT SP_VELK_NVRAM_SWC_QueryIfLIDChanged_r(int handle, const char* LID, LID_STATUS* result) {
  return QueryIfLIDChanged({handle, __func__}, kApNvram, LID, result);
}

// This processor keeps neither a list nor a marker.
VELK_RESULT SP_VELK_NVRAM_SWC_RetrieveChangeList_r(int /*handle*/) { return VELK_SUCCESS; }
VELK_RESULT SP_VELK_NVRAM_SWC_UpdateChangeList_r(int /*handle*/) { return VELK_SUCCESS; }
VELK_RESULT SP_VELK_NVRAM_SWC_Enable_ForceUpgrade_r(int /*handle*/) { return VELK_SUCCESS; }
VELK_RESULT SP_VELK_NVRAM_SWC_Disable_ForceUpgrade_r(int /*handle*/) { return VELK_SUCCESS; }
