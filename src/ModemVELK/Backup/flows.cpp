// Backup and restore, each in its full and its basic form: four lists of steps.
#include "ModemVELK/Backup/cross_branch.h"
#include "ModemVELK/Backup/file_checks.h"
#include "ModemVELK/Backup/steps.h"
#include "ModemVELK/Files/fat_front.h"
#include "System/folder_tree.h"

namespace {

VELK_RESULT FolderIsTaken(const Procedure& procedure) {
  return procedure.Fail(VELK_FOLDER_EMPTY_CHECK_FAILED, "Backup Folder Empty Checking Fail(%s)!",
                        procedure.folder.c_str());
}

VELK_RESULT CheckArguments(Procedure& procedure) {
  if (procedure.stop == nullptr || procedure.folder.empty() || procedure.settings_path.empty()) {
    return procedure.Fail(VELK_INVALID_ARGUMENTS, "invalid arguments!");
  }
  procedure.folder = sys::FolderByName(procedure.folder);
  const char* const folder = procedure.folder.c_str();
  if (!IsField(folder))
    return procedure.Fail(VELK_INVALID_ARGUMENTS, "no result file can name the folder %s", folder);
  if (!sys::FileExists(procedure.settings_path)) {
    return procedure.Fail(VELK_INVALID_ARGUMENTS, "Ini File (%s) does not exist",
                          procedure.settings_path.c_str());
  }
  if (procedure.is_backup && !CheckIfFolderEmpty(procedure.folder)) return FolderIsTaken(procedure);
  ClearStopWord(procedure.stop);
  procedure.call.HeedStop(procedure.stop);
  return procedure.TakeFiles();
}

VELK_RESULT ParseSettings(Procedure& procedure) {
  using enum SettingType;
  static constexpr SettingType kSections[] = {kBasic,    kNvramLid,   kTargetFile,  kPcFile,
                                              kPcFolder, kPrefixMore, kPrefixDelete};
  const auto wrong =
      LoadSettings(procedure, std::span(kSections).subspan(procedure.is_full ? 2 : 0));
  return wrong ? SectionOf(*wrong).failure : VELK_SUCCESS;
}

VELK_RESULT CheckSettings(Procedure& procedure) {
  const auto wrong = CheckINIFileSettingsVec(procedure);
  if (wrong == SettingType::kPcFolder && procedure.is_backup && procedure.is_full)
    return VELK_INI_SETTINGS_ERROR;
  return wrong ? SectionOf(*wrong).failure : VELK_SUCCESS;
}

VELK_RESULT ReadBackup(Procedure& procedure) {
  return ParseBackupResultFile(procedure.trace, procedure.folder, &procedure.backup,
                               &procedure.BackupResultEntries);
}

VELK_RESULT ReadCrossBranchFile(Procedure& procedure) {
  return ApplyCrossBranchFile(procedure.trace, procedure.folder, &procedure.BackupResultEntries);
}

// Before the first file is touched: a restore that finds it unfinished knows why a file is cut.
VELK_RESULT BeginResultFile(Procedure& procedure) {
  if (procedure.is_backup && !ClaimFolder(procedure.folder, procedure.trace.handle()))
    return FolderIsTaken(procedure);
  const ResultKind kind = procedure.is_backup ? ResultKind::kBackup : ResultKind::kRestore;
  if (procedure.result_file.Begin(kind, procedure.trace.handle(), procedure.Head()))
    return VELK_SUCCESS;
  return procedure.Fail(procedure.is_backup ? VELK_BACKUP_RESULT_WRITE_FAILED : VELK_FAILED,
                        "Error! can not open %s for writing!",
                        procedure.result_file.path().c_str());
}

struct Step {
  VELK_RESULT (*run)(Procedure&);
  const char* passed = nullptr;  // for the trace; null for a part of the next step
};

constexpr Step kArguments{CheckArguments, "Check Basic Arguments"};
constexpr Step kNewLoad{RequireNewLoad, "Check Load New/Old"};
constexpr Step kOldLoad{RequireOldLoad, "Check Load New/Old"};
constexpr Step kAttributes{CheckNvramAttributes, "Check Target NVRAM Attribute Completeness"};
constexpr Step kFolders{QueryNvramFolders, "Get Target NVRAM Folder Base"};
constexpr Step kParseSettings{ParseSettings, "Parse INI settings"};
constexpr Step kCheckSettings{CheckSettings, "Check INI settings"};
constexpr Step kCalibrationList{CollectTargetCalibrationFile, "Collect Target NVRAM Backup List"};
constexpr Step kListFolders{CollectAllTargetNvramFolderFilesForBackupRestore};
constexpr Step kMarkFiles{CheckAllTargetNVRAMFolderHasAllFilesWeWant,
                          "Check NVRAM folder has all files we need to take care"};
constexpr Step kImei{ReadImei, "Get IMEI Value"};
constexpr Step kListBasicFolder{
    CollectEntireFileListOfNVRAMFolder,
    "Collect All NVRAM Files in Target NVRAM folder based on INI settings"};
constexpr Step kCapability{QueryTargetCapability, "Query Target Capability"};
constexpr Step kMarkBasicFiles{CheckININVRAMSecComplete,
                               "Check INI with Internal Super Set and Entire Target NVRAM Files"};
constexpr Step kCountBackup{GetNumberOfNeedBackupFiles, "Calculate Number of Need Backup Files"};
constexpr Step kPlanRestore{VerifyBackupNVRAMResultForRestorePhase,
                            "Verify Backup Result about NVRAM files"};

// clang-format off
constexpr Step kFullBackupSteps[] = {
    kArguments, kNewLoad, kAttributes, kFolders,
    kParseSettings, kCheckSettings,
    kCalibrationList, kListFolders, kMarkFiles,
    kImei,
    kCountBackup, {BeginResultFile}, {VELK_BackupCalibrationData_EX},
};
constexpr Step kBasicBackupSteps[] = {
    kArguments, kOldLoad,
    kParseSettings, kListBasicFolder, kCheckSettings,
    kCapability, kMarkBasicFiles,
    kCountBackup, {BeginResultFile}, {VELK_BackupCalibrationData_EX},
};
constexpr Step kFullRestoreSteps[] = {
    kArguments, kNewLoad,
    {ReadBackup}, {ReadCrossBranchFile, "Parse _velk_backup_res_*.txt"},
    kAttributes, kFolders,
    kParseSettings, kCheckSettings,
    kCalibrationList, kListFolders, kMarkFiles,
    kImei, {CheckSamePhone, "Try to do phone synchronization checking"},
    kPlanRestore, {GetNumberOfNeedRestoreFiles}, {BeginResultFile}, {VELK_RestoreCalibrationData_EX},
};
constexpr Step kBasicRestoreSteps[] = {
    kArguments, kOldLoad,
    {ReadBackup, "Parse _velk_backup_res_*.txt"},
    kParseSettings, kListBasicFolder, kCheckSettings,
    kCapability, kMarkBasicFiles,
    kPlanRestore, {GetNumberOfNeedRestoreFiles}, {BeginResultFile}, {VELK_RestoreCalibrationData_EX},
};
// clang-format on

struct Flow {
  const char* name;
  bool is_backup;
  bool is_full;
  std::span<const Step> steps;
};
constexpr Flow kFullBackup{"VELK_BackupCalibrationData_r", true, true, kFullBackupSteps};
constexpr Flow kBasicBackup{"VELK_BasicBackupCalibrationData_r", true, false, kBasicBackupSteps};
constexpr Flow kFullRestore{"VELK_RestoreCalibrationData_r", false, true, kFullRestoreSteps};
constexpr Flow kBasicRestore{"VELK_BasicRestoreCalibrationData_r", false, false,
                             kBasicRestoreSteps};

VELK_RESULT RunSteps(Procedure& procedure, std::span<const Step> steps) {
  for (const Step& step : steps) {
    // The first one clears the stop word, and asks the target nothing.
    const bool is_first = &step == &steps.front();
    if (!is_first) {
      if (const VELK_RESULT result = procedure.ShouldUserStopCurProcedure()) return result;
    }
    if (const VELK_RESULT result = step.run(procedure))
      return is_first ? result : procedure.Blame(result);
    if (step.passed != nullptr) procedure.Pass(step.passed);
  }
  procedure.Note("//============== Step Final : Display Result File ================//");
  PrintFileContentInVelkLog(procedure.trace, procedure.result_file.path());
  return VELK_SUCCESS;
}

template <class Request>
void TakeRequest(const Request& req, Procedure& procedure) {
  if constexpr (requires { req.restoreRequest; }) {
    TakeRequest(req.restoreRequest, procedure);
    procedure.copy_progress = req.copy_progress;
    procedure.copy_progress_user = req.copy_progress_user;
  } else {
    procedure.settings_path = PathOf(req.m_pIniFilePath);
    procedure.folder = PathOf(req.m_pBackupFolderPath);
    procedure.progress = req.progress;
    procedure.progress_user = req.progress_user;
  }
}

template <class Request>
VELK_RESULT Run(const CVELKFunLogSentry& call, const Flow& flow, const Request* req, int* stop) {
  if (call.handle() == nullptr) return VELK_INVALID_HANDLE;
  return call.Run([&] {
    Procedure procedure(call, flow.name, stop);
    procedure.is_backup = flow.is_backup;
    procedure.is_full = flow.is_full;
    if (req != nullptr) TakeRequest(*req, procedure);
    return procedure.End(RunSteps(procedure, flow.steps));
  });
}

}  // namespace

VELK_RESULT VELK_BackupCalibrationData_r(int handle, const MISC_BACKUP_REQ_T* req, int* stop) {
  return Run({handle, __func__}, kFullBackup, req, stop);
}
VELK_RESULT VELK_BackupCalibrationData_rW(int handle, const MISC_BACKUP_REQ_TW* req, int* stop) {
  return Run({handle, __func__}, kFullBackup, req, stop);
}

VELK_RESULT VELK_BasicBackupCalibrationData_r(int handle, const MISC_BACKUP_REQ_T* req, int* stop) {
  return Run({handle, __func__}, kBasicBackup, req, stop);
}
VELK_RESULT VELK_BasicBackupCalibrationData_rW(int handle, const MISC_BACKUP_REQ_TW* req,
                                               int* stop) {
  return Run({handle, __func__}, kBasicBackup, req, stop);
}

VELK_RESULT VELK_RestoreCalibrationData_r(int handle, const MISC_RESTORE_REQ_T* req, int* stop) {
  return Run({handle, __func__}, kFullRestore, req, stop);
}
VELK_RESULT VELK_RestoreCalibrationData_rW(int handle, const MISC_RESTORE_REQ_TW* req, int* stop) {
  return Run({handle, __func__}, kFullRestore, req, stop);
}

VELK_RESULT VELK_RestoreCalibrationDataEx_r(int handle, const MISC_RESTORE_REQ_EX_T* req,
                                            int* stop) {
  return Run({handle, __func__}, kFullRestore, req, stop);
}
VELK_RESULT VELK_RestoreCalibrationDataEx_rW(int handle, const MISC_RESTORE_REQ_EX_TW* req,
                                             int* stop) {
  return Run({handle, __func__}, kFullRestore, req, stop);
}

VELK_RESULT VELK_BasicRestoreCalibrationData_r(int handle, const MISC_RESTORE_REQ_T* req,
                                               int* stop) {
  return Run({handle, __func__}, kBasicRestore, req, stop);
}
VELK_RESULT VELK_BasicRestoreCalibrationData_rW(int handle, const MISC_RESTORE_REQ_TW* req,
                                                int* stop) {
  return Run({handle, __func__}, kBasicRestore, req, stop);
}
